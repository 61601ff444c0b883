/*
 * Darkens the area of `#root` except for a hole around one element, and places a tip and a
 * pointing hand beside it. While open, `useScene` measures the page and the target on each
 * animation frame and hands the component a new `Scene` when something has moved. The component
 * leaves the geometry to spotlightPlace.ts and renders into the body. The tip's height is known
 * only after rendering, so it is measured then and fed into the next placement.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { mediaUrl } from '#media/mediaUrl.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { type Layer, layerIndex } from '#ui/layers.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { clipOutHole, placeHand, placeTip, type TargetRect, tutorialTargetRect } from './spotlightPlace.ts';
import './tutorial.css';

const tutorialHandImageUrl = mediaUrl('src/assets/kit/tutorial-hand.png');
const tutorialBackdropColor = 'rgba(0, 0, 0, 0.55)';

interface SpotlightOverlayProps {
  open: boolean;
  target?: HTMLElement | null;
  /** Used when there is no `target`. */
  targetRef?: RefObject<HTMLElement | null>;
  description?: string;
  /** Additional distance in pixels between the target and a tip above it. */
  tipLift?: number;
  showHand?: boolean;
  handFlip?: boolean;
  /** Also called for clicks on the target, unless `captureTargetClick` is set. */
  onBackdropClick?: () => void;
  /** Clicks on the target call `onTargetClick` instead of reaching it. */
  captureTargetClick?: boolean;
  onTargetClick?: () => void;
  layer?: Layer;
  className?: string;
}

/**
 * `page` is in viewport coordinates, while `hole` counts from the page's upper left corner,
 * because the overlay itself is placed at `page`. `hole` is null when there is no target or it is
 * smaller than 2 pixels; the whole page is dark then.
 */
interface Scene {
  page: { top: number; left: number; width: number; height: number };
  hole: TargetRect | null;
}

function readScene(target: HTMLElement | null): Scene | null {
  const root = document.getElementById('root');
  if (!root) return null;
  const { top, left } = root.getBoundingClientRect();
  return {
    page: { top, left, width: root.clientWidth, height: root.clientHeight },
    hole: tutorialTargetRect(target),
  };
}

/** Tracks the target's position through scrolling, animations and layout changes. */
function useScene(open: boolean, findTarget: () => HTMLElement | null): Scene | null {
  const [scene, setScene] = useState<Scene | null>(null);
  // The loop below starts only when `open` changes, so it would go on calling the first render's
  // `findTarget` and miss a new target. The ref gives it the latest one. This effect has to stand
  // before the loop's effect, whose first reading already uses it.
  const find = useRef(findTarget);
  useLayoutEffect(() => {
    find.current = findTarget;
  });

  useLayoutEffect(() => {
    if (!open) return;
    // The last scene as text. `readScene` builds a new object on each call, so setting it without
    // this comparison would render the overlay again on every frame.
    let shown = '';
    let frame = 0;
    const follow = () => {
      // Requested before the early return below, so that the loop goes on while nothing moves.
      // `frame` thus holds the latest request, which is the one the cleanup cancels.
      frame = requestAnimationFrame(follow);
      const next = readScene(find.current());
      const place = JSON.stringify(next);
      if (place === shown) return;
      shown = place;
      setScene(next);
    };
    // The first reading runs within the layout effect, so the overlay is there before the browser
    // paints.
    follow();
    return () => cancelAnimationFrame(frame);
  }, [open]);

  // The state keeps the last scene after closing, so it is hidden here.
  return open ? scene : null;
}

/** Dims the page except for one control and shows a tip about it. */
export function SpotlightOverlay({
  open,
  target = null,
  targetRef,
  description,
  tipLift = 0,
  showHand = true,
  handFlip = false,
  onBackdropClick,
  captureTargetClick = false,
  onTargetClick,
  layer = 'guide',
  className,
}: SpotlightOverlayProps) {
  const scene = useScene(open, () => target ?? targetRef?.current ?? null);
  const tip = useRef<HTMLDivElement>(null);
  const [tipHeight, setTipHeight] = useState(0);
  const hole = scene?.hole;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another text or place may break into other lines
  useEffect(() => {
    // The height is 0 until this first runs, and a tip may change sides afterwards. With a hole at
    // top 100 there are 86 pixels above the gap: enough for the assumed minimum of 72, but a
    // measured height of 90 sends the tip below.
    if (tip.current) setTipHeight(tip.current.offsetHeight);
  }, [description, hole?.top, hole?.left]);

  if (!scene) return null;
  const { page } = scene;
  // The hole counts as covered when it has to handle clicks itself. `captureTargetClick` takes
  // precedence: clicks on the hole then go to `onTargetClick` and not to `onBackdropClick`.
  const isCovered = captureTargetClick || onBackdropClick !== undefined;
  const tipPlace = hole && placeTip(hole, page, tipHeight, tipLift);
  return createPortal(
    <div
      lang="fa"
      aria-hidden={!description}
      className={joinClasses('tutorial-layer', className)}
      style={{ ...page, zIndex: layerIndex(layer) }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the darkness takes touches; keys reach the page below. */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above. */}
      <div
        className={joinClasses('tutorial-darkness', !hole && 'has-no-target')}
        style={{ background: tutorialBackdropColor, clipPath: hole ? clipOutHole(hole, page) : undefined }}
        onClick={onBackdropClick}
      />
      {hole && (
        // biome-ignore lint/a11y/noStaticElementInteractions: see above.
        // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
        <div
          className={joinClasses('tutorial-hole', isCovered && 'is-covered')}
          style={{ top: hole.top, left: hole.left, width: hole.width, height: hole.height }}
          onClick={captureTargetClick ? onTargetClick : onBackdropClick}
        />
      )}
      {description && tipPlace && (
        <div
          className={tipPlace.isAbove ? 'tutorial-tip-banner--above' : 'tutorial-tip-banner--below'}
          style={{ width: tipPlace.width, left: tipPlace.left, top: tipPlace.top, bottom: tipPlace.bottom }}
        >
          <div
            ref={tip}
            dir="rtl"
            role="status"
            className={joinClasses(
              'tutorial-tip-banner',
              showHand && !handFlip && tipPlace.isAbove && 'has-hand',
            )}
          >
            {description}
          </div>
        </div>
      )}
      {showHand && hole && (
        <div
          className={handFlip ? 'tutorial-hand-nudge-flipped' : 'tutorial-hand-nudge'}
          style={placeHand(hole, page, handFlip)}
        >
          <AssetImage src={tutorialHandImageUrl} draggable={false} className="w-full" />
        </div>
      )}
    </div>,
    document.body,
  );
}
