/*
 * Builds the platform as thin layers: paving, a medallion and a border on top, with the rim and
 * two smaller blocks below. The painters supply pictures in scene units, and the functions here
 * set how often each one repeats, so sizes in both places must agree. The border and rim
 * geometries are made by hand, because their texture coordinates must follow real lengths.
 */
import { useEffect, useMemo } from 'react';
import { BoxGeometry, BufferGeometry, Float32BufferAttribute } from 'three';
import { usePaintedTexture } from '#board-kit/realtime/arena/usePaintedTexture.ts';
import { arenaWorldHeight, arenaWorldWidth } from '#rules/sharedCharacter.ts';
import { paintBorder, paintMedallion, paintPaving } from './floorPictures.ts';

const thickness = 0.7;
/**
 * Used for both the strips and their picture, so the pattern keeps its proportions when this
 * changes.
 */
const borderWidth = 0.9;
const medallionRadius = 4.77;

/** Four strips along the edges, mitred at the corners; one repetition of the picture covers two units. */
function borderGeometry() {
  const [halfWidth, halfHeight] = [arenaWorldWidth / 2, arenaWorldHeight / 2];
  const positions: number[] = [];
  const uvs: number[] = [];
  const corners = [
    [-halfWidth, -halfHeight],
    [halfWidth, -halfHeight],
    [halfWidth, halfHeight],
    [-halfWidth, halfHeight],
  ] as const;
  // Moves a corner towards the centre along both axes, which gives the 45 degree mitre.
  const inwards = ([x, z]: readonly [number, number]) =>
    [x - Math.sign(x) * borderWidth, z - Math.sign(z) * borderWidth] as const;
  for (const [side, start] of corners.entries()) {
    const end = corners[(side + 1) % 4] ?? start;
    const length = Math.hypot(end[0] - start[0], end[1] - start[1]);
    // The inner corner lies 0.9 units further along the side, which is 0.45 of a two-unit picture.
    // Starting the inner edge at that coordinate keeps the pattern straight up to the mitre.
    const inset = borderWidth / 2;
    const [outerStart, innerStart, innerEnd, outerEnd] = [
      { at: start, uv: [0, 1] },
      { at: inwards(start), uv: [inset, 0] },
      { at: inwards(end), uv: [length / 2 - inset, 0] },
      { at: end, uv: [length / 2, 1] },
    ] as const;
    // Two triangles a side. This order of corners makes them face upwards; reversed, they would be
    // culled from above.
    for (const { at, uv } of [outerStart, innerStart, innerEnd, outerStart, innerEnd, outerEnd]) {
      positions.push(at[0], 0, at[1]);
      uvs.push(...uv);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  geometry.computeVertexNormals();
  return geometry;
}

/** The platform's body, whose sides continue the border's pattern. */
function rimGeometry() {
  const geometry = new BoxGeometry(arenaWorldWidth, thickness, arenaWorldHeight);
  const normals = geometry.getAttribute('normal');
  const uvs = geometry.getAttribute('uv');
  for (let corner = 0; corner < uvs.count; corner += 1) {
    // Faces that look along x run along the platform's z side, so they take its height as their
    // length. A side of 20 units gets coordinates up to 10, thus ten repetitions.
    const length = normals.getX(corner) === 0 ? arenaWorldWidth : arenaWorldHeight;
    uvs.setX(corner, (uvs.getX(corner) * length) / 2);
  }
  return geometry;
}

const paintPavingToScale = () => {
  const texture = paintPaving();
  texture.repeat.set(arenaWorldWidth / 4, arenaWorldHeight / 4);
  // A star stands in the middle of the platform.
  texture.offset.set(0.5, 0.5);
  return texture;
};
/**
 * The picture holds one quarter with the centre in its upper left corner. Doubling and shifting
 * puts the disc's middle at (2, 1), where the mirrored wrapping unfolds that corner into four
 * quarters.
 */
const paintWholeMedallion = () => {
  const texture = paintMedallion(medallionRadius);
  texture.repeat.set(2, 2);
  texture.offset.set(1, 0);
  return texture;
};
const paintBorderToScale = () => paintBorder(borderWidth);

/** The platform itself; its top is at height 0. */
export function Floor() {
  const paving = usePaintedTexture(paintPavingToScale);
  const medallion = usePaintedTexture(paintWholeMedallion);
  const border = usePaintedTexture(paintBorderToScale);
  const frame = useMemo(borderGeometry, []);
  const rim = useMemo(rimGeometry, []);
  // These geometries are created by hand rather than as elements, so their GPU buffers are
  // released here.
  useEffect(
    () => () => {
      frame.dispose();
      rim.dispose();
    },
    [frame, rim],
  );
  // The medallion and the border lie 0.004 above the paving, and the rim's top 0.01 below it,
  // since surfaces at equal height would flicker. The border strips already lie flat and need no
  // rotation.
  return (
    <>
      <mesh rotation-x={-Math.PI / 2} receiveShadow>
        <planeGeometry args={[arenaWorldWidth, arenaWorldHeight]} />
        <meshStandardMaterial map={paving} roughness={0.75} />
      </mesh>
      <mesh position-y={0.004} rotation-x={-Math.PI / 2} receiveShadow>
        <circleGeometry args={[medallionRadius, 96]} />
        <meshStandardMaterial map={medallion} roughness={0.45} />
      </mesh>
      <mesh position-y={0.004} geometry={frame} receiveShadow>
        <meshStandardMaterial map={border} roughness={0.45} />
      </mesh>
      <mesh position-y={-thickness / 2 - 0.01} geometry={rim}>
        <meshStandardMaterial map={border} roughness={0.45} />
      </mesh>
      <mesh position-y={-thickness - 0.6}>
        <boxGeometry args={[arenaWorldWidth - 1.4, 1.2, arenaWorldHeight - 1.4]} />
        <meshStandardMaterial color="#b87462" />
      </mesh>
      <mesh position-y={-thickness - 2}>
        <boxGeometry args={[arenaWorldWidth - 6, 1.8, arenaWorldHeight - 6]} />
        <meshStandardMaterial color="#8f5860" />
      </mesh>
    </>
  );
}
