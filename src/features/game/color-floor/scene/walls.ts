import { BufferGeometry, Float32BufferAttribute } from 'three';

/** One of four equal walls around the floor's centre, facing it. */
interface Wall {
  /** From the centre. */
  distance: number;
  width: number;
  bottom: number;
  top: number;
  /** How often the picture repeats over the width. */
  repeats: number;
}

const corners = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 0],
  [1, 1],
  [0, 1],
] as const;

/** Four walls in one geometry. */
export function createWalls({ distance, width, bottom, top, repeats }: Wall): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  for (let side = 0; side < 4; side += 1) {
    const [cos, sin] = [
      Math.round(Math.cos((side * Math.PI) / 2)),
      Math.round(Math.sin((side * Math.PI) / 2)),
    ];
    for (const [u, v] of corners) {
      const [x, z] = [(u - 0.5) * width, -distance];
      positions.push(x * cos - z * sin, bottom + v * (top - bottom), x * sin + z * cos);
      uvs.push(u * repeats, v);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  return geometry;
}

/** A flat square ring on the ground; the picture covers a square of `pictureSize`. */
export function createRing(inner: number, outer: number, pictureSize: number): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  for (let side = 0; side < 4; side += 1) {
    const [cos, sin] = [
      Math.round(Math.cos((side * Math.PI) / 2)),
      Math.round(Math.sin((side * Math.PI) / 2)),
    ];
    for (const [u, v] of corners) {
      const away = outer + v * (inner - outer);
      const [x, z] = [(2 * u - 1) * away, away];
      const [worldX, worldZ] = [x * cos - z * sin, x * sin + z * cos];
      positions.push(worldX, 0, worldZ);
      uvs.push(worldX / pictureSize, worldZ / pictureSize);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  return geometry;
}
