/*
 * Draws one token as a button at its place on the board, and lets its body hop for each step or
 * capture. The button carries the position and the click, while the hop moves only the body inside
 * it, so the shadow and the ring stay on the ground.
 */
import { useLayoutEffect, useRef } from 'react';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { ludoCaptureFlashMs, ludoStepHopMs } from '#rules/ludo/timing.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';
import type { LudoPoint } from './geometry.ts';
import { placeAt } from './place.ts';
import type { LudoMotion } from './walk.ts';

/**
 * In the order of the colour indexes; an index without a picture falls back to the first.
 */
const tokenPictures = [
  gameMediaUrl('src/features/game/ludo/download/images/token-red.png'),
  gameMediaUrl('src/features/game/ludo/download/images/token-blue.png'),
  gameMediaUrl('src/features/game/ludo/download/images/token-yellow.png'),
  gameMediaUrl('src/features/game/ludo/download/images/token-green.png'),
] as const;

/**
 * Durations come from the rules' timing, so that a hop lasts as long as the step or capture it
 * accompanies.
 */
const hops = {
  step: { keyframes: { translate: ['0', '0 -34%', '0'] }, duration: ludoStepHopMs },
  capture: {
    keyframes: { translate: ['0', '0 -90%', '0'], rotate: ['0deg', '360deg'] },
    duration: ludoCaptureFlashMs,
  },
};

interface LudoTokenProps {
  colorIndex: number;
  label: string;
  /** Its position in the state. */
  point: LudoPoint;
  motion: LudoMotion;
  /** Null when the viewer can't move the token now. */
  onSelect: (() => void) | null;
  isCelebrating: boolean;
}

export function LudoToken({ colorIndex, label, point, motion, onSelect, isCelebrating }: LudoTokenProps) {
  const body = useRef<HTMLSpanElement>(null);
  // During a walk the motion's point takes precedence over the state, which may already hold the
  // destination. It also sets the stacking: y = -300 gives 700 and y = 200 gives 1200, so tokens
  // lower on the board cover those above.
  const place = motion.point ?? point;
  const { kind } = motion;

  // biome-ignore lint/correctness/useExhaustiveDependencies: every place of the way is a hop of its own
  useLayoutEffect(() => {
    if (kind !== 'step' && kind !== 'capture') return;
    const { keyframes, duration } = hops[kind];
    const hop = body.current?.animate(keyframes, { duration, easing: 'ease-in-out' });
    // Runs before the next hop and on unmount, so two hops do not overlap on one body.
    return () => hop?.cancel();
  }, [kind, place.x, place.y]);

  return (
    <button
      type="button"
      className={joinClasses('ludo-token', isCelebrating && 'is-celebrating')}
      style={{ ...placeAt(place), zIndex: Math.round(place.y) + 1000 }}
      data-motion={kind}
      data-movable={onSelect ? '' : undefined}
      disabled={!onSelect}
      aria-label={label}
      onClick={() => onSelect?.()}
    >
      {onSelect && (
        <>
          <span className="ludo-token-ring" />
          <span className="ludo-token-arrow" />
        </>
      )}
      <span className="ludo-token-shadow" />
      <span ref={body} className="ludo-token-body">
        <AssetCanvasImage assetKey={tokenPictures[colorIndex] ?? tokenPictures[0]} className="size-full" />
      </span>
    </button>
  );
}
