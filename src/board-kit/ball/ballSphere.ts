import { clamp } from '#rules/plane.ts';

/** Row by row. x points right, y up, z towards the viewer. */
type Rotation = readonly [number, number, number, number, number, number, number, number, number];

const darkest = 0.58;
/** Towards the light: from below left. */
const lightLength = Math.hypot(0.4, 0.55, 0.75);
const lightX = -0.4 / lightLength;
const lightY = -0.55 / lightLength;
const lightZ = 0.75 / lightLength;

/**
 * Every pixel of a ball, five numbers each: index of its first byte, the direction x, y, z of the surface there, and its
 * light. Calculated once for each size, as many balls roll at the same time.
 */
const ballPixels = new Map<number, Float64Array>();

function listBallPixels(size: number): Float64Array {
  const known = ballPixels.get(size);
  if (known) return known;
  const pixels: number[] = [];
  for (let row = 0; row < size; row += 1) {
    const y = 1 - ((row + 0.5) / size) * 2;
    for (let column = 0; column < size; column += 1) {
      const x = ((column + 0.5) / size) * 2 - 1;
      if (x * x + y * y > 1) continue;
      const z = Math.sqrt(1 - x * x - y * y);
      const light = darkest + (1 - darkest) * Math.max(0, x * lightX + y * lightY + z * lightZ);
      pixels.push((row * size + column) * 4, x, y, z, light);
    }
  }
  const listed = Float64Array.from(pixels);
  ballPixels.set(size, listed);
  return listed;
}

const angleSteps = 2048;
/** Arc sine of -1 to 1 and arc tangent of 0 to 1 as shares of a full turn: exact functions take most of a frame. */
const sineTurns = Float64Array.from({ length: angleSteps + 2 }, (_, step) => {
  return Math.asin(Math.min(1, (2 * step) / angleSteps - 1)) / (2 * Math.PI);
});
const tangentTurns = Float64Array.from({ length: angleSteps + 1 }, (_, step) => {
  return Math.atan(step / angleSteps) / (2 * Math.PI);
});

/** `Math.atan2` as a share of a full turn, -0.5 to 0.5. */
function turnOf(y: number, x: number): number {
  const high = Math.abs(y);
  const wide = Math.abs(x);
  if (high + wide === 0) return 0;
  const acute =
    high <= wide
      ? tangentTurns[((high / wide) * angleSteps) | 0]!
      : 0.25 - tangentTurns[((wide / high) * angleSteps) | 0]!;
  const turn = x < 0 ? 0.5 - acute : acute;
  return y < 0 ? -turn : turn;
}

/** Rotation by `angle` about a unit axis in the plane of the screen. */
function rotationAbout(axisX: number, axisY: number, angle: number): Rotation {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  const rest = 1 - cos;
  return [
    rest * axisX * axisX + cos,
    rest * axisX * axisY,
    sin * axisY,
    rest * axisX * axisY,
    rest * axisY * axisY + cos,
    -sin * axisX,
    -sin * axisY,
    sin * axisX,
    cos,
  ];
}

function multiply(a: Rotation, b: Rotation): Rotation {
  const cell = (row: 0 | 3 | 6, column: 0 | 1 | 2) =>
    a[row] * b[column] +
    a[(row + 1) as 1 | 4 | 7] * b[(column + 3) as 3 | 4 | 5] +
    a[(row + 2) as 2 | 5 | 8] * b[(column + 6) as 6 | 7 | 8];
  return [
    cell(0, 0),
    cell(0, 1),
    cell(0, 2),
    cell(3, 0),
    cell(3, 1),
    cell(3, 2),
    cell(6, 0),
    cell(6, 1),
    cell(6, 2),
  ];
}

/**
 * Renders a rolling ball into its own square `canvas`. The texture is equirectangular; at first its upper edge faces the
 * viewer, and a quarter turn downwards, `accumulateRoll(0, Math.PI / 2, 1)`, shows its centre upside down.
 */
export class BallSphereRenderer {
  readonly canvas = document.createElement('canvas');
  private readonly context: CanvasRenderingContext2D;
  private readonly pixels: ImageData;
  private rotation: Rotation = [1, 0, 0, 0, 1, 0, 0, 0, 1];
  private texture: ImageData | null = null;
  private isDirty = true;

  constructor(size = 96) {
    this.canvas.width = size;
    this.canvas.height = size;
    const context = this.canvas.getContext('2d', { willReadFrequently: true });
    if (!context) throw new Error('2d context unavailable for football ball');
    this.context = context;
    this.pixels = context.createImageData(size, size);
  }

  setEquirectTexture(image: HTMLImageElement | HTMLCanvasElement): void {
    const width = ('naturalWidth' in image && image.naturalWidth) || image.width;
    const height = ('naturalHeight' in image && image.naturalHeight) || image.height;
    if (!width || !height) return;
    const scratch = document.createElement('canvas');
    scratch.width = width;
    scratch.height = height;
    const context = scratch.getContext('2d', { willReadFrequently: true });
    if (!context) return;
    context.drawImage(image, 0, 0, width, height);
    this.texture = context.getImageData(0, 0, width, height);
    this.isDirty = true;
  }

  /** Rolls the ball without slipping by a movement on the screen, where y points down. */
  accumulateRoll(dx: number, dy: number, radius: number): void {
    const distance = Math.hypot(dx, dy);
    if (distance < 1e-8 || radius < 1e-8) return;
    const roll = rotationAbout(dy / distance, dx / distance, distance / radius);
    this.rotation = multiply(roll, this.rotation);
    this.isDirty = true;
  }

  /** Returns whether the picture was rendered again, after a roll or with a new texture. */
  redraw(): boolean {
    if (!this.isDirty || !this.texture) return false;
    this.shade(this.texture);
    this.context.putImageData(this.pixels, 0, 0);
    this.isDirty = false;
    return true;
  }

  private shade({ data: texels, width, height }: ImageData): void {
    const { data } = this.pixels;
    const [xx, xy, xz, yx, yy, yz, zx, zy, zz] = this.rotation;
    const pixels = listBallPixels(this.pixels.width);
    for (let index = 0; index < pixels.length; index += 5) {
      const target = pixels[index]!;
      const x = pixels[index + 1]!;
      const y = pixels[index + 2]!;
      const z = pixels[index + 3]!;
      const light = pixels[index + 4]!;
      // The direction in the texture's own frame: the inverse rotation.
      const textureX = xx * x + yx * y + zx * z;
      const textureY = xy * x + yy * y + zy * z;
      const textureZ = clamp(xz * x + yz * y + zz * z, -1, 1);
      const across = 0.5 + turnOf(-textureX, textureY);
      const down = 0.5 - 2 * sineTurns[((textureZ + 1) * 0.5 * angleSteps) | 0]!;
      const column = Math.min(width - 1, (across * width) | 0);
      const row = Math.min(height - 1, (down * height) | 0);
      const source = (row * width + column) * 4;
      data[target] = Math.floor(texels[source]! * light);
      data[target + 1] = Math.floor(texels[source + 1]! * light);
      data[target + 2] = Math.floor(texels[source + 2]! * light);
      data[target + 3] = 255;
    }
  }
}
