import { useFrame } from '@react-three/fiber';
import { useRef } from 'react';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import { loadHealingHpClip } from '#board-kit/effects/healing.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import { tableSeatPosition } from './seats.ts';

export interface Healing {
  key: string;
  seat: TableArenaSeat;
  /** On the clock of `performance.now()`. */
  startedAt: number;
}

interface HealingEffectProps {
  healing: Healing;
  onEnd: (key: string) => void;
}

/** Light that rises around a player who has gained a life. */
export function HealingEffect({ healing, onEnd }: HealingEffectProps) {
  const clip = loadHealingHpClip();
  const { x, z } = tableSeatPosition(healing.seat);
  const time = () => performance.now() - healing.startedAt;
  const hasEnded = useRef(false);
  useFrame(() => {
    if (hasEnded.current || time() < clip.durationMs) return;
    hasEnded.current = true;
    onEnd(healing.key);
  });
  return (
    <group position={[x, 0, z]}>
      <EffectClipRenderer clip={clip} time={time} />
    </group>
  );
}
