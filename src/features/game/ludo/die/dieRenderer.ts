import { castRay, findTexture, hit, texture } from './cube.ts';
import {
  createMatrix,
  type Matrix,
  multiplyMat3,
  setAxisAngleMat3,
  setLudoDiceFaceMatrix,
} from './matrix.ts';

/** Canvas width and height in pixels. It is displayed smaller, which smooths the edges. */
export const ludoDiceCanvasSize = 144;
/** Half the width of the visible area; the die extends from -1 to 1. */
const ludoDiceViewExtent = 1.55;
const light = [-0.3522, 0.5535, 0.7547] as const;
const ambient = 0.58;
const diffuse = 0.52;

interface Atlas {
  pixels: Uint8ClampedArray;
  width: number;
  height: number;
}

/** Byte offset of the last hit's colour in the atlas. */
function findTexel({ height, width }: Atlas): number {
  findTexture();
  const { face, u, v } = texture;
  const faceWidth = Math.floor(width / 6);
  const column = (face - 1) * faceWidth + Math.min(faceWidth - 1, Math.max(0, Math.floor(u * faceWidth)));
  const row = Math.min(height - 1, Math.max(0, Math.floor((1 - v) * height)));
  return 4 * (row * width + column);
}

/** Ray-traces a die with rounded edges into a 2D canvas. */
export class LudoDieRenderer {
  readonly #context: CanvasRenderingContext2D;
  readonly #picture: ImageData;
  readonly #rotation = createMatrix();
  readonly #target = createMatrix();
  readonly #turn = createMatrix();
  readonly #before = createMatrix();
  #atlas: Atlas | null = null;

  constructor(canvas: HTMLCanvasElement) {
    const context = canvas.getContext('2d');
    if (!context) throw new Error('2d context unavailable for ludo dice');
    canvas.width = ludoDiceCanvasSize;
    canvas.height = ludoDiceCanvasSize;
    this.#context = context;
    this.#picture = context.createImageData(ludoDiceCanvasSize, ludoDiceCanvasSize);
  }

  /** The atlas has the faces 1 to 6 in one row. */
  setAtlasTexture(atlas: HTMLCanvasElement) {
    const { height, width } = atlas;
    const pixels = atlas.getContext('2d')?.getImageData(0, 0, width, height).data;
    if (pixels) this.#atlas = { pixels, width, height };
  }

  setFace(face: number) {
    setLudoDiceFaceMatrix(face, this.#rotation);
  }

  /** Rotates the die further about an axis in view space. */
  accumulateTumble([x, y, z]: readonly [number, number, number], angle: number) {
    setAxisAngleMat3(x, y, z, angle, this.#turn);
    this.#applyTurn();
  }

  /** Rotates by this fraction of the remaining angle to a face. */
  blendTowardFace(face: number, part: number) {
    setLudoDiceFaceMatrix(face, this.#target);
    const r = this.#rotation;
    const back: Matrix = this.#before;
    back.set([r[0]!, r[3]!, r[6]!, r[1]!, r[4]!, r[7]!, r[2]!, r[5]!, r[8]!]);
    multiplyMat3(this.#target, back, this.#turn);
    const m = this.#turn;
    const angle = Math.acos(Math.min(1, Math.max(-1, (m[0]! + m[4]! + m[8]! - 1) / 2)));
    const axis = [m[7]! - m[5]!, m[2]! - m[6]!, m[3]! - m[1]!] as const;
    // The axis of a 180 degree rotation is undefined here. A step about any axis makes the next one defined.
    const isHalfTurn = Math.hypot(...axis) < 1e-4;
    if (angle < 1e-4) r.set(this.#target);
    else this.accumulateTumble(isHalfTurn ? [1, 0, 0] : axis, angle * part);
  }

  #applyTurn() {
    this.#before.set(this.#rotation);
    multiplyMat3(this.#turn, this.#before, this.#rotation);
  }

  redraw() {
    const atlas = this.#atlas;
    if (!atlas) return;
    const r = this.#rotation;
    const { data } = this.#picture;
    const size = ludoDiceCanvasSize;
    const direction = new Float32Array([-r[6]!, -r[7]!, -r[8]!]);
    const origin = new Float32Array(3);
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
        const look =
          r[3 * row]! * hit.normal[0]! + r[3 * row + 1]! * hit.normal[1]! + r[3 * row + 2]! * hit.normal[2]!;
        brightness += look * light[row]!;
      }
      const shade = ambient + diffuse * Math.max(0, brightness);
      const texel = findTexel(atlas);
      data[at] = atlas.pixels[texel]! * shade;
      data[at + 1] = atlas.pixels[texel + 1]! * shade;
      data[at + 2] = atlas.pixels[texel + 2]! * shade;
      data[at + 3] = 255;
    }
    this.#context.putImageData(this.#picture, 0, 0);
  }
}
