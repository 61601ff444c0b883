import { useFrame } from '@react-three/fiber';
import { useRef } from 'react';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import { loadHealingHpClip } from '#board-kit/effects/healing.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import { surfaceHeight } from './Furniture.tsx';
import { tableArenaSeatPositions } from './seats.ts';

export interface Healing {
  key: string;
  seat: TableArenaSeat;
  /** On the clock of `performance.now()`. */
  startedAt: number;
}

/** Above the table's edge, around the body of somebody who sits there. */
const aroundBody = { distance: 1.02, scale: 0.62 };
/** On the table before the user, who sees little of his own body. */
const beforeUser = { distance: 0.42, scale: 0.34 };

interface HealingEffectProps {
  healing: Healing;
  /** The user looks out of the healed player's eyes. */
  isOwn: boolean;
  onEnd: (key: string) => void;
}

/** Light that rises around a player who has gained a life. */
export function HealingEffect({ healing, isOwn, onEnd }: HealingEffectProps) {
  const clip = loadHealingHpClip();
  const { x, z } = tableArenaSeatPositions[healing.seat];
  const { distance, scale } = isOwn ? beforeUser : aroundBody;
  const time = () => performance.now() - healing.startedAt;
  const hasEnded = useRef(false);
  useFrame(() => {
    if (hasEnded.current || time() < clip.durationMs) return;
    hasEnded.current = true;
    onEnd(healing.key);
  });
  return (
    <group position={[x * distance, surfaceHeight, z * distance]} scale={scale}>
      <EffectClipRenderer clip={clip} time={time} />
    </group>
  );
}
