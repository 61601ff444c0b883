/*
 * Draws the ball and a flat round shadow under it, both moved in the frame loop straight from the
 * snapshot buffer, without rendering React again. The mesh itself remembers the last place of the
 * ball, from which the roll is worked out.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { type Mesh, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { volleyballBody } from '#rules/volleyball/court.ts';
import { createBall } from './ballGeometry.ts';

const { ballRadius } = volleyballBody;
const axis = new Vector3();

/** The ball and its shadow, which falls straight down, so that it shows where the ball is. */
export function Ball({ playback }: { playback: SnapshotBuffer }) {
  const ball = useRef<Mesh>(null);
  const shadow = useRef<Mesh>(null);
  const geometry = useMemo(createBall, []);
  useEffect(() => () => geometry.dispose(), [geometry]);

  useFrame(() => {
    const place = playback.sampleBall();
    if (!place || !ball.current || !shadow.current) return;
    const { position } = ball.current;
    // Must be read before `position` is set below, as it is the way since the last frame.
    const [x, z] = [place.x - position.x, place.z - position.z];
    const way = Math.hypot(x, z);
    // It rolls through the air; a long way is a serve from another place.
    if (way > 0.001 && way < 1) ball.current.rotateOnWorldAxis(axis.set(z / way, 0, -x / way), way * 0.9);
    position.set(place.x, place.y, place.z);
    shadow.current.position.set(place.x, 0.03, place.z);
    // Shrinks with height: 0.775 of full size at a height of 5, and never under half.
    shadow.current.scale.setScalar(Math.max(0.5, 1 - 0.045 * place.y));
  }, frameOrder.environment);

  return (
    <>
      <mesh ref={ball} position={[-4, 5, 0]} geometry={geometry}>
        <meshStandardMaterial vertexColors roughness={0.45} />
      </mesh>
      <mesh ref={shadow} position={[-4, 0.03, 0]} rotation-x={-Math.PI / 2}>
        <circleGeometry args={[ballRadius, 24]} />
        <meshBasicMaterial color="#65411f" transparent opacity={0.36} depthWrite={false} />
      </mesh>
    </>
  );
}
