/*
 * Plays the effect chosen in the view, in a loop or frozen at one moment. `Effect` picks the
 * place, and `Splash` and `Clip` join a renderer with a time function from `useEffectTime`. The
 * renderers receive that function rather than a number, so time can advance without a React
 * render.
 */
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import type { Group } from 'three';
import { bloodSplashConfig } from '#board-kit/effects/bloodSplash.ts';
import { bombExplosionEffectJson } from '#board-kit/effects/bombExplosion.ts';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import { loadHealingHpClip } from '#board-kit/effects/healing.ts';
import { muzzleFlashEffect } from '#board-kit/effects/muzzleFlash.ts';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import { BloodSplash } from '#features/game/table-arena/scene/BloodSplash.tsx';
import type { CharacterView } from './view.ts';

interface EffectProps {
  view: CharacterView;
  muzzle: RefObject<Group | null>;
}

/** Milliseconds since the start of a looping effect, or the selected moment of it. */
function useEffectTime(durationMs: number, moment: number | null): () => number {
  // Kept from the first render, so later renders don't restart the loop.
  const start = useRef(performance.now());
  // A loop lasts 400 ms longer than the effect: with 1000 ms, an elapsed 1500 gives 1500 % 1400 =
  // 100. A selected moment is a fraction, so 0.5 gives 500.
  return () =>
    moment === null ? (performance.now() - start.current) % (durationMs + 400) : moment * durationMs;
}

function Splash({ moment }: { moment: number | null }) {
  const group = useRef<Group>(null);
  // Places the splash through its ref after mounting. `void` drops the vector that `set` returns,
  // which React would otherwise take for a cleanup.
  useEffect(() => void group.current?.position.set(0, 1.1, -0.6), []);
  return <BloodSplash ref={group} time={useEffectTime(bloodSplashConfig.durationMs, moment)} />;
}

function Clip({ name, moment }: { name: 'bomb' | 'muzzle' | 'healing'; moment: number | null }) {
  // Memoised by name, so the bomb's document isn't parsed on each render.
  const clip = useMemo(() => {
    if (name === 'healing') return loadHealingHpClip();
    return name === 'muzzle' ? muzzleFlashEffect : parseEffectDocument(bombExplosionEffectJson);
  }, [name]);
  const time = useEffectTime(clip.durationMs, moment);
  // The key gives another clip a fresh renderer instead of reusing the old one.
  return <EffectClipRenderer key={name} clip={clip} time={time} />;
}

/** An effect at the position where the games show it. */
export function Effect({ view: { effect, moment }, muzzle }: EffectProps) {
  // The muzzle group is mounted whatever the effect, so the ref is filled even when nothing
  // flashes.
  return (
    <>
      <group ref={muzzle}>{effect === 'muzzle' && <Clip name={effect} moment={moment} />}</group>
      {effect === 'bomb' && (
        <group position-y={1.15}>
          <Clip name={effect} moment={moment} />
        </group>
      )}
      {effect === 'healing' && <Clip name={effect} moment={moment} />}
      {effect === 'blood' && <Splash moment={moment} />}
    </>
  );
}
