/*
 * Lays a glowing square over each tile that is heating up or has the announced colour. The texture
 * is painted once in grey, and each instance tints it. Every frame goes through all tiles and
 * either hides the instance or places and colours it, following the heat and sink in `motion`. The
 * instance slot is the tile's index, unlike in `TileField`.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import {
  Color,
  CustomBlending,
  DataTexture,
  type InstancedMesh,
  LinearFilter,
  Matrix4,
  OneFactor,
  OneMinusSrcAlphaFactor,
  PlaneGeometry,
} from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorTileCenter } from '#rules/sharedCharacter.ts';
import { colorFloorPalette } from '../palette.ts';
import type { FloorMotion } from './floorMotion.ts';
import { tileEdge } from './TileField.tsx';

const tileCount = 64;
const glowWidth = 3.1;
const warning = new Color('#ff0f2e');
const matrix = new Matrix4();
const color = new Color();
/**
 * A scale of 0 shrinks an instance to a point, so nothing of it is drawn.
 */
const hidden = new Matrix4().makeScale(0, 0, 0);

/** Light along the edges of a tile, fading to both sides, and a little over its whole face. */
function paintFrame(): DataTexture {
  const size = 64;
  const pixels = new Uint8Array(4 * size * size);
  for (let index = 0; index < size * size; index += 1) {
    // Distance of the pixel's centre from the middle of the plane, in units. Pixel 0 gives 0.492 *
    // 3.1 = 1.53. The sign is dropped because the four quarters are alike.
    const [x, y] = [index % size, Math.floor(index / size)].map(
      (place) => Math.abs((place + 0.5) / size - 0.5) * glowWidth,
    );
    const fromEdge = roundedSquareDistance(x ?? 0, y ?? 0);
    const width = fromEdge < 0 ? 0.16 : 0.13;
    // Full light on the edge itself, which gives 255. At 0.13 outside it is 1/e, or 94, and deep
    // inside only the 0.25 remains, or 64.
    const light = Math.exp(-((fromEdge / width) ** 2)) + (fromEdge < 0 ? 0.25 : 0);
    const value = Math.round(255 * Math.min(1, light));
    // The colour already holds its strength, as `OneFactor` adds it unweighted. Alpha only says
    // how much of the ground is taken away: 255 gives 191, which leaves a quarter of it.
    pixels.fill(value, 4 * index, 4 * index + 3);
    // Light is added, but covers most of what is below: otherwise red light on a white tile would be invisible.
    pixels[4 * index + 3] = 0.75 * value;
  }
  const texture = new DataTexture(pixels, size, size);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  // A data texture is not uploaded until this is set.
  texture.needsUpdate = true;
  return texture;
}

/** Negative inside the tile's face. */
function roundedSquareDistance(x: number, y: number): number {
  const corner = 0.25;
  // Measured from the centre of the rounded corner. In the middle of the tile both are 0.25 -
  // tileEdge / 2, and the result is -tileEdge / 2; halfway along a side the result is 0.
  const [outX, outY] = [x - tileEdge / 2 + corner, y - tileEdge / 2 + corner];
  return Math.hypot(Math.max(outX, 0), Math.max(outY, 0)) + Math.min(Math.max(outX, outY), 0) - corner;
}

interface TileGlowProps {
  round: ColorFloorRound | null;
  motion: FloorMotion;
}

/** Tiles that are about to drop glow red, and those of the announced colour in their own. */
export function TileGlow({ round, motion }: TileGlowProps) {
  const mesh = useRef<InstancedMesh>(null);
  const { frame, plane } = useMemo(
    () => ({ frame: paintFrame(), plane: new PlaneGeometry(glowWidth, glowWidth).rotateX(-Math.PI / 2) }),
    [],
  );
  useEffect(
    () => () => {
      frame.dispose();
      plane.dispose();
    },
    [frame, plane],
  );

  useFrame(() => {
    const glow = mesh.current;
    if (!glow) return;
    const now = performance.now();
    const isAnnounced = round?.phase === 'move' || round?.phase === 'drop';
    // Swings between 0.75 and 1.05 about every 0.8 seconds; the flicker goes from 0.75 to 1.25 in
    // under 0.3.
    const pulse = 0.9 + 0.15 * Math.sin(now / 130);
    const flicker = 1 + 0.25 * Math.sin(now / 45);
    for (let tile = 0; tile < tileCount; tile += 1) {
      const heat = motion.heat[tile] ?? 0;
      const isTarget = isAnnounced && round.tiles[tile] === round.target;
      const sink = motion.sink[tile] ?? 0;
      // The slot has to be written even for a dark tile, or it would keep the glow of an earlier
      // frame.
      if (heat === 0 && !isTarget) {
        glow.setMatrixAt(tile, hidden);
        continue;
      }
      const { x, z } = colorFloorTileCenter(tile);
      // A little above the tile's top face, and sinking with it: a sink of 2 gives -1.97.
      glow.setMatrixAt(tile, matrix.makeTranslation(x, 0.03 - sink, z));
      if (isTarget) color.set(colorFloorPalette[round.target].swatch).multiplyScalar(pulse);
      else color.copy(warning).multiplyScalar(flicker);
      glow.setColorAt(tile, color);
    }
    glow.instanceMatrix.needsUpdate = true;
    if (glow.instanceColor) glow.instanceColor.needsUpdate = true;
  }, frameOrder.environment);

  return (
    <instancedMesh ref={mesh} args={[plane, undefined, tileCount]} frustumCulled={false}>
      <meshBasicMaterial
        map={frame}
        transparent
        depthWrite={false}
        blending={CustomBlending}
        blendSrc={OneFactor}
        blendDst={OneMinusSrcAlphaFactor}
        fog={false}
      />
    </instancedMesh>
  );
}
