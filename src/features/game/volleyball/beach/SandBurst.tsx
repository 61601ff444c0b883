/*
 * Throws up a burst of sand grains at the ball's place when a point begins to show. The grains get
 * random speeds once and keep them for every burst; only the place and the clock in `burst` start
 * anew. Each frame works out the flight from the time since the start, not from the frame before,
 * and writes it to one instanced mesh.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import { type InstancedMesh, Object3D } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { isShowingPoint } from '../volleyballGame.ts';

const grainCount = 26;
const burstSeconds = 1.3;
const gravity = 5;

interface Grain {
  /** Units a second. */
  speed: { x: number; y: number; z: number };
  size: number;
}

const createGrains = (): Grain[] =>
  Array.from({ length: grainCount }, (_, index) => {
    // Even steps around the circle, each shifted by up to one radian, so that grains go all ways
    // without a visible pattern.
    const angle = (index / grainCount) * 2 * Math.PI + Math.random();
    const spread = 0.5 + Math.random() * 1.4;
    return {
      speed: { x: Math.cos(angle) * spread, y: 1.4 + Math.random() * 2.2, z: Math.sin(angle) * spread },
      size: 0.05 + Math.random() * 0.09,
    };
  });

/** Sand that flies up where the ball has landed. */
export function SandBurst({ playback }: { playback: SnapshotBuffer }) {
  const mesh = useRef<InstancedMesh>(null);
  const [grains] = useState(createGrains);
  // Starts as a burst that is already over, so that nothing shows before the first point.
  const [burst] = useState(() => ({ at: { x: 0, z: 0 }, seconds: burstSeconds, wasShowing: false }));
  const [place] = useState(() => new Object3D());
  useEffect(() => {
    const { current } = mesh;
    return () => void current?.dispose();
  }, []);

  useFrame((_, seconds) => {
    if (!mesh.current) return;
    // The oldest buffered frame, not the latest, decides when the burst starts.
    const [displayed] = playback.frames;
    const isShowing = displayed?.gameSlug === 'volleyball' && displayed.data.scoringSide !== null;
    const ball = playback.sampleBall();
    // Only the change to showing starts a burst; otherwise it would begin again in each frame
    // until the next serve.
    if (isShowing && !burst.wasShowing && ball) {
      burst.at = ball;
      burst.seconds = 0;
    }
    burst.wasShowing = isShowing;
    mesh.current.visible = burst.seconds < burstSeconds;
    if (!mesh.current.visible) return;
    burst.seconds += seconds * (isShowingPoint(playback) ? 0.7 : 1);
    const time = burst.seconds;
    for (const [index, { size, speed }] of grains.entries()) {
      // A grain thrown up at 2.5 units a second is highest after 0.5 seconds, at 0.625, and back
      // down after 1. From then on it slides along the sand at 0.02.
      const y = speed.y * time - (gravity * time ** 2) / 2;
      place.position.set(burst.at.x + speed.x * time, Math.max(0.02, y), burst.at.z + speed.z * time);
      // Reaches 0 just as the burst ends, so that the grains do not vanish at a visible size.
      place.scale.setScalar(size * Math.max(0, 1 - time / burstSeconds));
      place.updateMatrix();
      mesh.current.setMatrixAt(index, place.matrix);
    }
    mesh.current.instanceMatrix.needsUpdate = true;
  }, frameOrder.environment);

  return (
    <instancedMesh ref={mesh} args={[undefined, undefined, grainCount]} frustumCulled={false} visible={false}>
      <icosahedronGeometry args={[1, 1]} />
      <meshLambertMaterial color="#f3d79c" />
    </instancedMesh>
  );
}
