/*
 * Leaves a short trail of fading dots behind the ball while it flies at the speed of a smash. The
 * dots are a ring of fixed length: `next` points at the oldest one, which is moved to the ball
 * when the next dot is due. Places and sizes live in one mutable object outside React's rendering,
 * and each frame writes them to a single instanced mesh.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import { type InstancedMesh, Object3D, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { volleyballBody } from '#rules/volleyball/court.ts';

/**
 * A dot shrinks from 0.75 to nothing in about 0.29 seconds, roughly the time in which nine dots
 * are laid, so that one is nearly gone when its turn comes again.
 */
const dotCount = 9;
const secondsBetweenDots = 0.03;
/** Only a smashed ball is this fast, in units a second. */
const leastSpeed = 6.2;

/** White dots behind a smashed ball. */
export function BallTrail({ playback }: { playback: SnapshotBuffer }) {
  const mesh = useRef<InstancedMesh>(null);
  const [trail] = useState(() => ({
    dots: Array.from({ length: dotCount }, () => ({ at: new Vector3(), size: 0 })),
    next: 0,
    seconds: 0,
    last: new Vector3(),
    place: new Object3D(),
  }));
  useEffect(() => {
    const { current } = mesh;
    return () => void current?.dispose();
  }, []);

  useFrame((_, seconds) => {
    const ball = playback.sampleBall();
    // A frame without duration would divide by zero in the speed below.
    if (!mesh.current || !ball || seconds === 0) return;
    const { dots, last, place } = trail;
    const speed = Math.hypot(ball.x - last.x, ball.y - last.y, ball.z - last.z) / seconds;
    last.set(ball.x, ball.y, ball.z);
    trail.seconds += seconds;
    const dot = dots[trail.next];
    if (dot && trail.seconds >= secondsBetweenDots) {
      trail.seconds = 0;
      trail.next = (trail.next + 1) % dotCount;
      // Dots are laid at slow speed too, but with size 0, so that old places drop out of the ring.
      dot.at.copy(last);
      // A faster ball was put elsewhere.
      dot.size = speed > leastSpeed && speed < 5 * leastSpeed ? 0.75 : 0;
    }
    for (const [index, { at, size }] of dots.entries()) {
      place.position.copy(at);
      place.scale.setScalar(size * volleyballBody.ballRadius);
      place.updateMatrix();
      mesh.current.setMatrixAt(index, place.matrix);
    }
    // Comes after the matrices are written, so that a new dot is drawn once at full size.
    for (const dot of dots) dot.size = Math.max(0, dot.size - seconds * 2.6);
    mesh.current.instanceMatrix.needsUpdate = true;
  }, frameOrder.environment);

  return (
    <instancedMesh ref={mesh} args={[undefined, undefined, dotCount]} frustumCulled={false}>
      <icosahedronGeometry args={[1, 1]} />
      <meshBasicMaterial color="#ffffff" transparent opacity={0.4} depthWrite={false} />
    </instancedMesh>
  );
}
