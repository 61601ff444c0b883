/*
 * Renders a bubble whose position comes from measuring the anchor and the bubble itself in the
 * browser. An open bubble is first drawn hidden, then a layout effect measures it and stores the
 * computed place in state, which makes it visible. Resizing, scrolling and changed content or
 * options repeat the measurement.
 */
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '#ui/joinClasses.ts';
import { type Layer, layerIndex } from '#ui/layers.ts';
import { defaultTooltipSides, placeTooltip, type TooltipPlace, type TooltipSide } from './tooltipPlace.ts';
import './seats.css';

/** Minimum size of a bubble, used while its text is being laid out. */
const smallestBubble = { width: 48, height: 36 };

interface AnchoredTooltipProps {
  open: boolean;
  content: ReactNode;
  /** The element that the bubble points at, unless `anchorRef` is set. */
  children?: ReactNode;
  /**
   * Takes precedence over `children`, which are then not rendered at all.
   */
  anchorRef?: RefObject<HTMLElement | null>;
  sides?: readonly TooltipSide[];
  preferredSide?: TooltipSide;
  offset?: number;
  viewportPadding?: number;
  layer?: Layer;
  className?: string;
  contentClassName?: string;
  /** False renders the bubble beside its anchor instead of in the body. */
  usePortal?: boolean;
}

function TooltipArrow({ side }: { side: TooltipSide }) {
  return <span aria-hidden className={`tooltip-arrow is-${side}`} />;
}

/** Speech bubble that follows its anchor and is placed on a side with enough space. */
export function AnchoredTooltip({
  open,
  content,
  children,
  anchorRef,
  sides = defaultTooltipSides,
  preferredSide,
  offset = 14,
  viewportPadding = 8,
  layer = 'upperDialog',
  className,
  contentClassName,
  usePortal = true,
}: AnchoredTooltipProps) {
  const wrapper = useRef<HTMLSpanElement>(null);
  const bubble = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<TooltipPlace | null>(null);
  const anchor = anchorRef ?? wrapper;
  // Callers may pass a new array on each render; the joined text changes only with the sides
  // themselves, so the effect does not rerun needlessly.
  const sideList = sides.join();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another content is another size.
  useLayoutEffect(() => {
    // Forgetting the old place makes the next opening start hidden instead of flashing where the
    // bubble last stood.
    if (!open) return setPlace(null);
    const measure = () => {
      if (!anchor.current || !bubble.current) return;
      // A bubble measured at 30 by 20 counts as 48 by 36.
      const size = {
        width: Math.max(bubble.current.offsetWidth, smallestBubble.width),
        height: Math.max(bubble.current.offsetHeight, smallestBubble.height),
      };
      const viewport = { width: window.innerWidth, height: window.innerHeight };
      const wishes = { sides, preferredSide, offset, viewportPadding };
      setPlace(placeTooltip(anchor.current.getBoundingClientRect(), size, viewport, wishes));
    };
    measure();
    // The first measurement happens before painting; the second catches layout that settles by the
    // next frame.
    const frame = requestAnimationFrame(measure);
    const end = new AbortController();
    window.addEventListener('resize', measure, { signal: end.signal });
    // Scroll events of inner elements do not bubble, so only a capturing listener on the window
    // notices them.
    window.addEventListener('scroll', measure, { capture: true, signal: end.signal });
    return () => {
      cancelAnimationFrame(frame);
      end.abort();
    };
  }, [open, anchor, content, sideList, preferredSide, offset, viewportPadding]);

  const side = place?.side ?? preferredSide ?? sides[0] ?? 'top';
  // Hidden rather than left out until it has a place, because the measurement needs its size.
  const drawn = open && (
    <div
      ref={bubble}
      role="tooltip"
      className={joinClasses('tooltip', className)}
      style={{
        zIndex: layerIndex(layer),
        top: place?.top ?? 0,
        left: place?.left ?? 0,
        visibility: place ? undefined : 'hidden',
      }}
    >
      <div className={joinClasses('tooltip-box', contentClassName)}>{content}</div>
      <TooltipArrow side={side} />
    </div>
  );
  // While closed, `document` is not touched, so rendering also works where there is none.
  const placed = drawn && usePortal ? createPortal(drawn, document.body) : drawn;
  if (anchorRef || !children) return placed;
  return (
    <>
      <span ref={wrapper} className="inline-flex">
        {children}
      </span>
      {placed}
    </>
  );
}
