/*
 * Draws the tiles as one instanced mesh for each colour in use. Rendering decides which tiles
 * belong to which mesh, and the frame callback then moves them by the numbers in `motion`, without
 * a React render. A tile's position in its group is its instance slot, so groups and meshes must
 * come from the same render.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { Color, type InstancedMesh, Matrix4 } from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorTileCenter, colorFloorTileSize } from '#rules/sharedCharacter.ts';
import { colorFloorPalette, colorFloorTileTextures, type TileKey } from '../palette.ts';
import type { FloorMotion } from './floorMotion.ts';
import { usePictures } from './usePictures.ts';

const keys: readonly TileKey[] = ['red', 'blue', 'yellow', 'green', 'white'];
/**
 * `TileGlow` measures its frame of light from this edge too.
 */
export const tileEdge = colorFloorTileSize - 0.075;
const neutralColor = '#32445b';
const white = new Color('#ffffff');
const warningColor = new Color('#dc1936');

const allTiles = [...Array(64).keys()];
/**
 * Scratch objects for all tiles: `setMatrixAt` and `setColorAt` copy the numbers out, so the next
 * tile may overwrite them.
 */
const matrix = new Matrix4();
const color = new Color();

/** The tiles of each colour; in the survival phase and before the first round all are white. */
function groupTiles(round: ColorFloorRound | null): Record<TileKey, number[]> {
  // A tile that the round's list does not reach counts as white.
  const keyOf = (tile: number): TileKey =>
    round && round.phase !== 'survival' ? (round.tiles[tile] ?? 'white') : 'white';
  const groups: Record<TileKey, number[]> = { red: [], blue: [], yellow: [], green: [], white: [] };
  for (const tile of allTiles) groups[keyOf(tile)].push(tile);
  return groups;
}

interface TileFieldProps {
  round: ColorFloorRound | null;
  motion: FloorMotion;
  hasShadows: boolean;
}

/** The 64 tiles, one instanced mesh for each colour. */
export function TileField({ round, motion, hasShadows }: TileFieldProps) {
  const geometry = useMemo(() => new RoundedBoxGeometry(tileEdge, tileEdge, tileEdge, 2, 0.13), []);
  useEffect(() => () => geometry.dispose(), [geometry]);
  const pictures = usePictures(colorFloorTileTextures);
  const isSurvival = round?.phase === 'survival';
  const tiles = round?.tiles;
  // biome-ignore lint/correctness/useExhaustiveDependencies: of the round only these two matter here
  const groups = useMemo(() => groupTiles(round), [tiles, isSurvival]);
  const meshes = useRef(new Map<TileKey, InstancedMesh>());

  useFrame(() => {
    for (const [key, mesh] of meshes.current) {
      for (const [place, tile] of groups[key].entries()) {
        const { x, z } = colorFloorTileCenter(tile);
        const shake = motion.shake[tile] ?? 0;
        // The box is centred on its origin, so half an edge down puts the top face at 0 when at
        // rest, and at -2 for a sink of 2.
        const y = -(motion.sink[tile] ?? 0) - tileEdge / 2;
        mesh.setMatrixAt(place, matrix.makeTranslation(x + shake, y, z - shake));
        // Only the white mesh has colours for single tiles. They multiply the material's colour,
        // so a heat of 0 changes nothing.
        if (key === 'white') {
          mesh.setColorAt(place, color.lerpColors(white, warningColor, motion.heat[tile] ?? 0));
        }
      }
      mesh.instanceMatrix.needsUpdate = true;
      // There is no colour buffer until the first `setColorAt`.
      if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
    }
  }, frameOrder.environment);

  return keys.map((key) => {
    // A mesh has room for exactly `count` instances. The count is therefore part of its key, and
    // going from 12 red tiles to 13 mounts a new mesh.
    const count = groups[key].length;
    // White tiles show their picture in the survival phase only and are plain otherwise. The
    // material's key changes with the presence of a picture, because a map that comes later needs
    // another shader program.
    const picture = key === 'white' && !isSurvival ? undefined : pictures[key];
    const plainColor =
      key === 'white' ? (isSurvival ? '#ffffff' : neutralColor) : colorFloorPalette[key].floor;
    return (
      count > 0 && (
        <instancedMesh
          key={`${key} ${count}`}
          ref={(mesh: InstancedMesh | null) => {
            // The map holds mounted meshes only, so the frame callback does not write to one that
            // is gone.
            if (mesh) meshes.current.set(key, mesh);
            return () => {
              meshes.current.delete(key);
            };
          }}
          args={[geometry, undefined, count]}
          receiveShadow={hasShadows}
          frustumCulled={false}
        >
          <meshStandardMaterial
            key={picture ? 'picture' : 'plain'}
            map={picture}
            color={picture ? '#ffffff' : plainColor}
            roughness={0.5}
          />
        </instancedMesh>
      )
    );
  });
}
