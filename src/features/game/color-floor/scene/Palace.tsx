/*
 * Builds the still surroundings of the floor around the origin: outer facades, a flat ring, and
 * the shaft below with its railing and glowing bottom. A textured mesh appears only once its
 * picture is there, while the bottom and the railing do not wait. `shaftWall` ties the parts
 * together, so changing it moves the ring's inner edge, the shaft and the railing at once.
 */
import { useEffect, useMemo } from 'react';
import type { BufferGeometry } from 'three';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { GlowingDeep } from './GlowingDeep.tsx';
import { Railing } from './Railing.tsx';
import { usePictures } from './usePictures.ts';
import { createRing, createWalls } from './walls.ts';

/**
 * `usePictures` loads again when this object is another one, so it must not be made in the render.
 */
const palacePictures = {
  facade: gameMediaUrl('src/features/game/color-floor/download/images/facade.webp'),
  shaft: gameMediaUrl('src/features/game/color-floor/download/images/shaft.jpg'),
  paving: gameMediaUrl('src/features/game/color-floor/download/images/paving.jpg'),
};

/** Tiles that have dropped 14 units are under the glow. */
const shaftDepth = 13.8;
/** From the floor's centre. */
const shaftWall = 9.26;
const courtyardWall = 18;

/**
 * `create` runs on the first render only, so it must not depend on props.
 */
function useGeometry(create: () => BufferGeometry): BufferGeometry {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the measures are constants
  const geometry = useMemo(create, []);
  useEffect(() => () => geometry.dispose(), [geometry]);
  return geometry;
}

/** A palace's courtyard at night, and the shaft under the floor. Its light is in the pictures. */
export function Palace() {
  const { facade, paving, shaft } = usePictures(palacePictures);
  const facades = useGeometry(() =>
    createWalls({ distance: courtyardWall, width: 2 * courtyardWall, bottom: 0, top: 12, repeats: 4 }),
  );
  // The walls are 0.3 wider than the shaft, 18.82 instead of 18.52, so each passes the corners by
  // 0.15 and no slit opens there.
  const shaftWalls = useGeometry(() =>
    createWalls({ distance: shaftWall, width: 2 * shaftWall + 0.3, bottom: -shaftDepth, top: 0, repeats: 2 }),
  );
  const terrace = useGeometry(() => createRing(shaftWall, courtyardWall, 3));
  return (
    <>
      {facade && (
        <mesh geometry={facades}>
          <meshBasicMaterial map={facade} alphaTest={0.5} color="#b4b4cc" />
        </mesh>
      )}
      {shaft && (
        <mesh geometry={shaftWalls}>
          <meshBasicMaterial map={shaft} />
        </mesh>
      )}
      {paving && (
        <mesh geometry={terrace} position-y={-0.02}>
          <meshBasicMaterial map={paving} color="#8f9ad8" />
        </mesh>
      )}
      <GlowingDeep width={2 * shaftWall} y={-shaftDepth} />
      <Railing distance={shaftWall} />
    </>
  );
}
