/*
 * Flies a set of icons over the whole page and reports when they are done. An empty span at the
 * miner marks the start, while the icons sit in a portal on the body, so no ancestor clips them.
 * After mounting, the layout effect measures the span, starts one animation per icon and sets the
 * timer for `onComplete`.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { flightMs, particleCount, particleDelayMs, particleKeyframes } from './burstPath.ts';
import type { MinerType } from './castleImages.ts';

interface CollectBurstProps {
  type: MinerType;
  onComplete: () => void;
  /** Positions the invisible element from which the icons fly. */
  className?: string;
}

/** Animates some gems or stars from a miner to their counter in the header. */
export function CollectBurst({ type, onComplete, className }: CollectBurstProps) {
  const anchor = useRef<HTMLSpanElement>(null);
  const layer = useRef<HTMLDivElement>(null);
  // Drawn once and kept in state: the effect depends on this array, so a new one on each render
  // would restart the flight. Sizes run from 38 to just under 46 px.
  const [sizes] = useState(() => Array.from({ length: particleCount }, () => 38 + Math.random() * 8));
  // Holds the newest callback. CastleMiner passes a new function on each render, which as a
  // dependency would restart the animation.
  const complete = useRef(onComplete);
  useEffect(() => {
    complete.current = onComplete;
  });

  // Runs before the browser paints, so the icons are never seen at the layer's top left corner,
  // where they are laid out.
  useLayoutEffect(() => {
    const start = anchor.current;
    if (!start || !layer.current) return;
    const flights = [...layer.current.children].map((particle, index) =>
      particle.animate(particleKeyframes(index, sizes[index] ?? 38, start, type), {
        duration: flightMs,
        delay: index * particleDelayMs,
        fill: 'both',
      }),
    );
    // 1030 + 7 x 40 = 1310 ms. The last icon starts at 240 ms and lands at 1270 ms, so none is cut
    // off.
    const end = setTimeout(() => complete.current(), flightMs + particleCount * particleDelayMs);
    return () => {
      clearTimeout(end);
      for (const flight of flights) flight.cancel();
    };
  }, [sizes, type]);

  return (
    <>
      <span ref={anchor} className={joinClasses('pointer-events-none size-0', className)} />
      {createPortal(
        <div
          ref={layer}
          className="pointer-events-none fixed inset-0 overflow-clip"
          style={{ zIndex: layerIndex('held') }}
          aria-hidden="true"
        >
          {sizes.map((size) => (
            <span key={size} className="absolute top-0 left-0">
              <SpriteIcon name={type === 'gem' ? 'gem' : 'level'} size={size} className="block!" />
            </span>
          ))}
        </div>,
        document.body,
      )}
    </>
  );
}
