export interface TargetRect {
  top: number;
  left: number;
  right: number;
  bottom: number;
  width: number;
  height: number;
}

export interface Size {
  width: number;
  height: number;
}

/** Pixels between the target and the edge of the spotlight. */
const tutorialTargetPadding = 10;
/** Pixels between the spotlight and its tip. */
const tutorialTipGap = 14;
const edgeGap = 12;
const widestTip = 352;
/** Height of a tip with one line, the minimum. */
const lowestTip = 72;
/** 7.5rem, the picture's width. */
const handWidth = 120;

/** The part of the element that is not clipped by scrolling ancestors or the page's edges. */
function visiblePart(element: HTMLElement, root: HTMLElement) {
  const page = root.getBoundingClientRect();
  const part = { top: 0, left: 0, right: root.clientWidth, bottom: root.clientHeight };
  for (let parent = element.parentElement; parent && parent !== root; parent = parent.parentElement) {
    if (getComputedStyle(parent).overflowY === 'visible') continue;
    const edge = parent.getBoundingClientRect();
    part.top = Math.max(part.top, edge.top - page.top);
    part.left = Math.max(part.left, edge.left - page.left);
    part.right = Math.min(part.right, edge.right - page.left);
    part.bottom = Math.min(part.bottom, edge.bottom - page.top);
  }
  return { page, part };
}

/** The spotlight's area for an element, in page coordinates; null when the element is not visible. */
export function tutorialTargetRect(element: HTMLElement | null): TargetRect | null {
  const root = document.getElementById('root');
  if (!element || !root) return null;
  const target = element.getBoundingClientRect();
  if (target.width < 2 || target.height < 2) return null;
  const { page, part } = visiblePart(element, root);
  const top = Math.max(part.top, target.top - page.top - tutorialTargetPadding);
  const left = Math.max(part.left, target.left - page.left - tutorialTargetPadding);
  const right = Math.min(part.right, target.right - page.left + tutorialTargetPadding);
  const bottom = Math.min(part.bottom, target.bottom - page.top + tutorialTargetPadding);
  return { top, left, right, bottom, width: Math.max(0, right - left), height: Math.max(0, bottom - top) };
}

interface TipPlace {
  width: number;
  left: number;
  isAbove: boolean;
  /** Either `top` or `bottom` is set; the other edge follows from the tip's height. */
  top?: number;
  bottom?: number;
}

export function placeTip(hole: TargetRect, page: Size, tipHeight: number, lift: number): TipPlace {
  const width = Math.min(page.width - 2 * edgeGap, widestTip);
  const wanted = (hole.left + hole.right) / 2 - width / 2;
  const left = Math.max(edgeGap, Math.min(wanted, page.width - width - edgeGap));
  const isAbove = hole.top - tutorialTipGap >= Math.max(tipHeight, lowestTip);
  return isAbove
    ? { width, left, isAbove, bottom: page.height - hole.top + tutorialTipGap + lift }
    : { width, left, isAbove, top: hole.bottom + tutorialTipGap };
}

/** The finger points at the upper right corner of the spotlight, or at the upper left one when mirrored. */
export const placeHand = (hole: TargetRect, page: Size, isFlipped: boolean) =>
  isFlipped
    ? { left: Math.max(8, hole.left - 92), top: Math.max(8, hole.top - 88) }
    : { left: Math.min(page.width - handWidth - 8, hole.right - 20), top: Math.max(8, hole.top - 96) };

/** Clip path of the page without the spotlight's area, which lets touches through. */
export function clipOutHole({ top, left, right, bottom }: TargetRect, page: Size): string {
  const radius = Math.max(0, Math.min(22, (right - left) / 2, (bottom - top) / 2));
  const corner = (x: number, y: number) => `A${radius} ${radius} 0 0 1 ${x} ${y}`;
  const hole = [
    `M${left + radius} ${top}H${right - radius}${corner(right, top + radius)}`,
    `V${bottom - radius}${corner(right - radius, bottom)}`,
    `H${left + radius}${corner(left, bottom - radius)}`,
    `V${top + radius}${corner(left + radius, top)}Z`,
  ].join('');
  return `path(evenodd, "M0 0H${page.width}V${page.height}H0Z${hole}")`;
}
