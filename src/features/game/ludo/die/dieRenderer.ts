import {
  createMatrix,
  type Matrix,
  multiplyMat3,
  setAxisAngleMat3,
  setLudoDiceFaceMatrix,
} from './matrix.ts';

/** Pixels of the picture's side. It is shown smaller, which smooths its edges. */
export const ludoDiceCanvasSize = 144;
/** Half of what the picture shows, where the die reaches from -1 to 1. */
const ludoDiceViewExtent = 1.55;
/** Radius of the die's edges. */
const edge = 0.3;
const flatHalf = 1 - edge;
const light = [-0.3522, 0.5535, 0.7547] as const;
const ambient = 0.58;
const diffuse = 0.52;

interface Texture {
  pixels: Uint8ClampedArray;
  width: number;
  height: number;
}

/** Where a ray meets the die, in the die's own space: the point, then the direction in which the surface looks. */
const hit = new Float32Array(6);

/** How far a point lies outside the rounded die. */
function distanceToDie(x: number, y: number, z: number): number {
  const outX = Math.max(Math.abs(x) - flatHalf, 0);
  const outY = Math.max(Math.abs(y) - flatHalf, 0);
  const outZ = Math.max(Math.abs(z) - flatHalf, 0);
  return Math.sqrt(outX * outX + outY * outY + outZ * outZ) - edge;
}

/** Cuts a ray with the die; answers false when it passes by. */
function castRay(o: readonly number[], d: readonly number[]): boolean {
  let near = -Infinity;
  let far = Infinity;
  for (let axis = 0; axis < 3; axis += 1) {
    const direction = d[axis]!;
    const origin = o[axis]!;
    if (Math.abs(direction) < 1e-12) {
      if (Math.abs(origin) > 1) return false;
      continue;
    }
    const first = (-Math.sign(direction) - origin) / direction;
    near = Math.max(near, first);
    far = Math.min(far, first + 2 / Math.abs(direction));
  }
  // From the sharp cube on to the round edge, in ever smaller steps.
  for (let along = near; along <= far; ) {
    const x = o[0]! + along * d[0]!;
    const y = o[1]! + along * d[1]!;
    const z = o[2]! + along * d[2]!;
    const distance = distanceToDie(x, y, z);
    if (distance < 0.004) {
      hit[0] = x;
      hit[1] = y;
      hit[2] = z;
      for (let axis = 0; axis < 3; axis += 1) {
        const place = hit[axis]!;
        hit[3 + axis] = (Math.sign(place) * Math.max(Math.abs(place) - flatHalf, 0)) / edge;
      }
      return true;
    }
    along += distance;
  }
  return false;
}

/** The place on the row of faces that belongs to the hit, as parts of its width and height. */
function findTexel({ width, height }: Texture): number {
  const [x = 0, y = 0, z = 0, lookX = 0, lookY = 0, lookZ = 0] = hit;
  const [sizeX, sizeY, sizeZ] = [Math.abs(lookX), Math.abs(lookY), Math.abs(lookZ)];
  let face = lookZ > 0 ? 1 : 6;
  let u = lookZ > 0 ? x : -x;
  let v = y;
  if (sizeX > sizeY && sizeX > sizeZ) {
    face = lookX > 0 ? 3 : 4;
    u = lookX > 0 ? z : -z;
  } else if (sizeY > sizeZ) {
    face = lookY > 0 ? 2 : 5;
    u = x;
    v = lookY > 0 ? z : -z;
  }
  const faceWidth = Math.floor(width / 6);
  const column = (face - 1) * faceWidth + Math.floor(Math.min((u + 1) / 2, 0.9999) * faceWidth);
  const row = Math.floor(Math.min((1 - v) / 2, 0.9999) * height);
  return 4 * (Math.max(row, 0) * width + Math.max(column, 0));
}

/** A die with round edges, drawn pixel by pixel. */
export class LudoDieRenderer {
  readonly canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D;
  readonly #picture: ImageData;
  readonly #rotation = createMatrix();
  readonly #target = createMatrix();
  readonly #turn = createMatrix();
  readonly #before = createMatrix();
  #texture: Texture | null = null;

  constructor(canvas: HTMLCanvasElement) {
    const context = canvas.getContext('2d');
    if (!context) throw new Error('2d context unavailable for ludo dice');
    canvas.width = ludoDiceCanvasSize;
    canvas.height = ludoDiceCanvasSize;
    this.canvas = canvas;
    this.#context = context;
    this.#picture = context.createImageData(ludoDiceCanvasSize, ludoDiceCanvasSize);
  }

  /** A row of the faces 1 to 6. */
  setAtlasTexture(atlas: HTMLCanvasElement) {
    const { height, width } = atlas;
    const pixels = atlas.getContext('2d')?.getImageData(0, 0, width, height).data;
    if (pixels) this.#texture = { pixels, width, height };
  }

  setFace(face: number) {
    setLudoDiceFaceMatrix(face, this.#rotation);
  }

  /** Turns on about an axis of the view. */
  accumulateTumble([x, y, z]: readonly [number, number, number], angle: number) {
    setAxisAngleMat3(x, y, z, angle, this.#turn);
    this.#applyTurn();
  }

  /** Goes this part of the way that is left to a face. */
  blendTowardFace(face: number, part: number) {
    setLudoDiceFaceMatrix(face, this.#target);
    const r = this.#rotation;
    const back: Matrix = this.#before;
    back.set([r[0]!, r[3]!, r[6]!, r[1]!, r[4]!, r[7]!, r[2]!, r[5]!, r[8]!]);
    multiplyMat3(this.#target, back, this.#turn);
    const m = this.#turn;
    const angle = Math.acos(Math.min(1, Math.max(-1, (m[0]! + m[4]! + m[8]! - 1) / 2)));
    const axis = [m[7]! - m[5]!, m[2]! - m[6]!, m[3]! - m[1]!] as const;
    // Half a turn has no such axis: any one that lies in the view's plane leads there.
    const isHalfTurn = Math.hypot(...axis) < 1e-4;
    if (angle < 1e-4) r.set(this.#target);
    else this.accumulateTumble(isHalfTurn ? [1, 0, 0] : axis, angle * part);
  }

  #applyTurn() {
    this.#before.set(this.#rotation);
    multiplyMat3(this.#turn, this.#before, this.#rotation);
  }

  redraw() {
    const texture = this.#texture;
    if (!texture) return;
    const r = this.#rotation;
    const { data } = this.#picture;
    const size = ludoDiceCanvasSize;
    const direction = [-r[6]!, -r[7]!, -r[8]!];
    const origin = [0, 0, 0];
    for (let pixel = 0; pixel < size * size; pixel += 1) {
      const x = ludoDiceViewExtent * ((((pixel % size) + 0.5) / size) * 2 - 1);
      const y = ludoDiceViewExtent * (1 - ((Math.floor(pixel / size) + 0.5) / size) * 2);
      for (let axis = 0; axis < 3; axis += 1) {
        origin[axis] = r[axis]! * x + r[3 + axis]! * y + r[6 + axis]! * 2.5;
      }
      const at = 4 * pixel;
      if (!castRay(origin, direction)) {
        data[at + 3] = 0;
        continue;
      }
      let brightness = 0;
      for (let row = 0; row < 3; row += 1) {
        const look = r[3 * row]! * hit[3]! + r[3 * row + 1]! * hit[4]! + r[3 * row + 2]! * hit[5]!;
        brightness += look * light[row]!;
      }
      const shade = ambient + diffuse * Math.max(0, brightness);
      const texel = findTexel(texture);
      data[at] = texture.pixels[texel]! * shade;
      data[at + 1] = texture.pixels[texel + 1]! * shade;
      data[at + 2] = texture.pixels[texel + 2]! * shade;
      data[at + 3] = 255;
    }
    this.#context.putImageData(this.#picture, 0, 0);
  }
}
