import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { loadImageCanvas } from '#media/assetManager.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { LudoState } from '#rules/ludo/ludo.ts';
import { ludoDiceRollMs } from '#rules/ludo/timing.ts';
import { playLudoSound } from '../sounds.ts';
import { LudoDieRenderer } from './dieRenderer.ts';

const ludoDiceAtlasUrl = gameMediaUrl('src/features/game/ludo/download/images/dice-texture.png');
const ludoDiceFrameMs = 1000 / 24;
/** Part of the roll's duration with free tumbling; afterwards the die turns to its face. */
const tumblingPart = 0.72;
const longestFrameSeconds = 0.12;

/** Tumbles the die about a random axis and ends on the face. Returns a function that stops the animation. */
function animateRoll(die: LudoDieRenderer, face: number, onEnd: () => void): () => void {
  const axis = [Math.random() + 0.2, Math.random() + 0.2, 0.6 * Math.random() + 0.15] as const;
  const startedAt = performance.now();
  let drawnAt = startedAt;
  const draw = () => {
    const now = performance.now();
    const seconds = Math.min(longestFrameSeconds, (now - drawnAt) / 1000);
    const progress = (now - startedAt) / ludoDiceRollMs;
    drawnAt = now;
    if (progress >= 1) {
      clearInterval(timer);
      die.setFace(face);
      onEnd();
    } else if (progress < tumblingPart) {
      die.accumulateTumble(axis, seconds * (18 * (1 - progress / tumblingPart) + 4));
    } else {
      die.blendTowardFace(face, 0.18 + (0.55 * (progress - tumblingPart)) / (1 - tumblingPart));
    }
    die.redraw();
  };
  const timer = setInterval(draw, ludoDiceFrameMs);
  return () => clearInterval(timer);
}

/** Draws the die and animates every roll after the first state. Returns true during an animation. */
export function useDieRoll(
  canvas: RefObject<HTMLCanvasElement | null>,
  { lastRoll, rollSequence }: LudoState,
): boolean {
  const die = useRef<LudoDieRenderer>(null);
  const [settledRoll, setSettledRoll] = useState(rollSequence);
  const isRolling = lastRoll !== null && settledRoll !== rollSequence;

  const setUp = useEffectEvent(() => {
    if (!canvas.current) return null;
    const renderer = new LudoDieRenderer(canvas.current);
    renderer.setFace(lastRoll?.value ?? 1);
    return renderer;
  });
  useEffect(() => {
    const renderer = setUp();
    die.current = renderer;
    loadImageCanvas(ludoDiceAtlasUrl)
      .then((atlas) => {
        renderer?.setAtlasTexture(atlas);
        renderer?.redraw();
      })
      // If the texture fails to load, the die stays invisible, but its button works.
      .catch(() => {});
    return () => {
      die.current = null;
    };
  }, []);

  const roll = useEffectEvent(() => {
    if (!die.current || !lastRoll) return;
    const { value, wasted } = lastRoll;
    playLudoSound('diceRoll');
    return animateRoll(die.current, value, () => {
      setSettledRoll(rollSequence);
      if (value === 6 && !wasted) playLudoSound('diceSix');
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: every roll is rolled once
  useEffect(() => (isRolling ? roll() : undefined), [isRolling, rollSequence]);

  return isRolling;
}
