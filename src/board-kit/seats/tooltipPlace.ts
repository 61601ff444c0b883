/**
 * Chooses the side of an anchor on which a bubble stands and computes its top left corner, from
 * measured boxes alone and without touching the page. The space left on each allowed side decides
 * between the preferred side and the roomiest; the bubble is then centred along that side and
 * moved inside the viewport's padding.
 */
export type TooltipSide = 'top' | 'bottom' | 'left' | 'right';

export const defaultTooltipSides: readonly TooltipSide[] = ['top', 'bottom'];

/** A side with less space is used only when no other has more. */
const minTooltipSideSpacePx = 48;

type Box = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>;

interface Size {
  width: number;
  height: number;
}

/** Position in pixels of the viewport. */
export interface TooltipPlace {
  side: TooltipSide;
  top: number;
  left: number;
}

interface TooltipOptions {
  sides: readonly TooltipSide[];
  preferredSide?: TooltipSide;
  /** Distance between anchor and bubble. */
  offset: number;
  /** Minimum distance from the edges of the viewport. */
  viewportPadding: number;
}

/**
 * Pixels left over on a side once the bubble stands there, before offset and padding; negative
 * when it does not fit.
 */
const free: Record<TooltipSide, (anchor: Box, bubble: Size, viewport: Size) => number> = {
  top: (anchor, bubble) => anchor.top - bubble.height,
  bottom: (anchor, bubble, viewport) => viewport.height - anchor.bottom - bubble.height,
  left: (anchor, bubble) => anchor.left - bubble.width,
  right: (anchor, bubble, viewport) => viewport.width - anchor.right - bubble.width,
};

/**
 * The upper limit is never below the padding, so a bubble too long for the viewport starts at the
 * padding and runs over the far edge: 500 px in 390 gives 8, not -118.
 */
const clamp = (start: number, length: number, viewportLength: number, padding: number) =>
  Math.min(Math.max(start, padding), Math.max(padding, viewportLength - length - padding));

export function placeTooltip(
  anchor: Box,
  bubble: Size,
  viewport: Size,
  { sides, preferredSide, offset, viewportPadding }: TooltipOptions,
): TooltipPlace {
  // The fallback also keeps the `reduce` below from getting an empty list, on which it would
  // throw.
  const allowed = sides.length > 0 ? sides : defaultTooltipSides;
  const preferred = preferredSide && allowed.includes(preferredSide) ? preferredSide : null;
  const spaceAt = (side: TooltipSide) => free[side](anchor, bubble, viewport) - offset - viewportPadding;
  // Only a strictly larger space wins, so on a tie the preferred side stays, or else the earlier
  // one in the list.
  const roomiest = (preferred ? [preferred, ...allowed] : allowed).reduce((best, side) =>
    spaceAt(side) > spaceAt(best) ? side : best,
  );
  // A preferred side with 50 px to spare is kept even if another has 600; with 40 px it loses to
  // any roomier side.
  const side = preferred && spaceAt(preferred) >= minTooltipSideSpacePx ? preferred : roomiest;

  const centre = {
    top: (anchor.top + anchor.bottom - bubble.height) / 2,
    left: (anchor.left + anchor.right - bubble.width) / 2,
  };
  const start = {
    top: { ...centre, top: anchor.top - offset - bubble.height },
    bottom: { ...centre, top: anchor.bottom + offset },
    left: { ...centre, left: anchor.left - offset - bubble.width },
    right: { ...centre, left: anchor.right + offset },
  }[side];
  return {
    side,
    top: clamp(start.top, bubble.height, viewport.height, viewportPadding),
    left: clamp(start.left, bubble.width, viewport.width, viewportPadding),
  };
}
