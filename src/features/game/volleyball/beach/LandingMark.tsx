import { useFrame } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import { type Group, type Mesh, MeshBasicMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import type { OwnRunner } from '../ownRunner.ts';
import { markColors } from '../volleyballGame.ts';
import { useLanding } from './useLanding.ts';

interface LandingMarkProps {
  playback: SnapshotBuffer;
  own: OwnRunner;
}

/**
 * A ring on the sand where the ball comes down; a second one closes around it until then. Over a slow line it closes
 * earlier than the ball is seen to land, as the user's player, too, is drawn ahead of it.
 */
export function LandingMark({ playback, own }: LandingMarkProps) {
  const mark = useRef<Group>(null);
  const closing = useRef<Mesh>(null);
  const expected = useLanding(playback);
  const [ring] = useState(() => new MeshBasicMaterial({ transparent: true, depthWrite: false }));
  const [closingRing] = useState(() => new MeshBasicMaterial({ transparent: true, depthWrite: false }));
  useEffect(
    () => () => {
      ring.dispose();
      closingRing.dispose();
    },
    [ring, closingRing],
  );
  useFrame(() => {
    if (!mark.current || !closing.current) return;
    const landing = expected.current;
    mark.current.visible = landing !== null;
    if (!landing) return;
    mark.current.position.set(landing.x, 0.035, landing.z);
    const seconds = Math.max(0, landing.seconds - own.aheadMs / 1000);
    closing.current.scale.setScalar(1 + 0.8 * Math.min(2, seconds));
    const color = markColors[landing.x < 0 ? 0 : 1];
    ring.color.set(color);
    closingRing.color.set(color);
    closingRing.opacity = Math.max(0.2, 0.9 - 0.3 * seconds);
  }, frameOrder.environment);
  return (
    <group ref={mark} visible={false} rotation-x={-Math.PI / 2}>
      <mesh material={ring}>
        <ringGeometry args={[0.38, 0.54, 36]} />
      </mesh>
      <mesh ref={closing} material={closingRing}>
        <ringGeometry args={[0.52, 0.59, 36]} />
      </mesh>
    </group>
  );
}
