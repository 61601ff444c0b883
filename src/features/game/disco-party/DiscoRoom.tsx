/*
 * Hangs a mirror ball on a rod inside a round wall painted with spots of light. All three are in
 * one group, so turning it moves the spots along with the ball.
 */
import { useFrame } from '@react-three/fiber';
import { useRef } from 'react';
import { BackSide, type Group } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { usePaintedTexture } from '#board-kit/realtime/arena/usePaintedTexture.ts';
import { paintMirrors, paintSpots } from './discoPictures.ts';

/** A mirror ball and its light on the wall around the floor. */
export function DiscoRoom() {
  const spots = usePaintedTexture(paintSpots);
  const mirrors = usePaintedTexture(paintMirrors);
  const turning = useRef<Group>(null);
  useFrame((_, seconds) => {
    // Scaled by the frame's length, so a full turn takes about 52 seconds at any frame rate.
    if (turning.current) turning.current.rotation.y += 0.12 * seconds;
  }, frameOrder.environment);

  // The wall is an open cylinder seen from inside, hence its back side is drawn.
  return (
    <group ref={turning}>
      <mesh position-y={3.55}>
        <sphereGeometry args={[0.42, 32, 20]} />
        <meshBasicMaterial map={mirrors} fog={false} />
      </mesh>
      <mesh position-y={6}>
        <cylinderGeometry args={[0.012, 0.012, 4.2, 6]} />
        <meshBasicMaterial color="#4a3f70" />
      </mesh>
      <mesh position-y={4.4}>
        <cylinderGeometry args={[8.5, 7.5, 8.8, 32, 1, true]} />
        <meshBasicMaterial map={spots} side={BackSide} fog={false} />
      </mesh>
    </group>
  );
}
