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

type Point = readonly [x: number, y: number, z: number];

/**
 * The same rectangle on each of the four sides, in one geometry. `u` and `v` go from 0 to 1 over it; `placeOf` returns the
 * corner's place on the first side, `pictureAt` the part of the picture there.
 */
function createSides(
  placeOf: (u: number, v: number) => Point,
  pictureAt: (u: number, v: number, place: Point) => readonly [number, number],
): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  for (let side = 0; side < 4; side += 1) {
    const cos = Math.round(Math.cos((side * Math.PI) / 2));
    const sin = Math.round(Math.sin((side * Math.PI) / 2));
    for (const [u, v] of corners) {
      const [x, y, z] = placeOf(u, v);
      const place = [x * cos - z * sin, y, x * sin + z * cos] as const;
      positions.push(...place);
      uvs.push(...pictureAt(u, v, place));
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  return geometry;
}

export const createWalls = ({ distance, width, bottom, top, repeats }: Wall): BufferGeometry =>
  createSides(
    (u, v) => [(u - 0.5) * width, bottom + v * (top - bottom), -distance],
    (u, v) => [u * repeats, v],
  );

/** A flat square ring on the ground; the picture covers a square of `pictureSize`. */
export const createRing = (inner: number, outer: number, pictureSize: number): BufferGeometry =>
  createSides(
    (u, v) => {
      const away = outer + v * (inner - outer);
      return [(2 * u - 1) * away, 0, away];
    },
    (_u, _v, [x, , z]) => [x / pictureSize, z / pictureSize],
  );
