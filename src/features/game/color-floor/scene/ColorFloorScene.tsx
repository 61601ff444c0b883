/*
 * Builds the 3D surroundings of the arena: fog, lights, the palace and the tiles. One
 * `FloorMotion` is stepped each frame from the latest round, and both the tiles and their glow
 * receive that same object, so they stay in step without a React render per frame.
 */
import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { playTileSound } from '../tileSounds.ts';
import { FloorMotion } from './floorMotion.ts';
import { Palace } from './Palace.tsx';
import { TileField } from './TileField.tsx';
import { TileGlow } from './TileGlow.tsx';

interface ColorFloorSceneProps {
  round: ColorFloorRound | null;
  /** `performance.now()` when the round's snapshot arrived. */
  receivedAt: number;
  paused: boolean;
  shadows: boolean;
  shadowMapSize: number;
}

/** The tiles over a deep shaft. */
export function ColorFloorScene({ round, receivedAt, paused, shadows, shadowMapSize }: ColorFloorSceneProps) {
  // Created once and kept for the life of the scene; it is given the function that plays the tile
  // sounds.
  const [motion] = useState(() => new FloorMotion(playTileSound));
  // `performance.now()` is the clock `receivedAt` was read from, so the two can be compared. The
  // step is also called while paused, with the flag passed along.
  useFrame(() => motion.step(round, receivedAt, performance.now(), paused), frameOrder.scene);
  return (
    <>
      <fog attach="fog" args={['#0b1226', 22, 56]} />
      <hemisphereLight args={['#c4d4ff', '#ff5a3c', 1.5]} />
      <directionalLight position={[8, 12, 10]} intensity={1} color="#ffd9b0" />
      <directionalLight
        position={[-7, 14, -6]}
        intensity={2}
        castShadow={shadows}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
        shadow-normalBias={0.016}
      >
        <orthographicCamera attach="shadow-camera" args={[-12, 12, 12, -12, 0.5, 40]} />
      </directionalLight>
      <Palace />
      <TileField round={round} motion={motion} hasShadows={shadows} />
      <TileGlow round={round} motion={motion} />
    </>
  );
}
