/*
 * Checks the pixels of the rolling ball without a browser. A fake canvas context hands the
 * renderer a two-coloured texture and catches the image it puts out, which `pixel` then reads.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { BallSphereRenderer } from './ballSphere.ts';

/** Upper half of the texture red, lower half green. */
const texture = { width: 8, height: 4, data: new Uint8ClampedArray(8 * 4 * 4) };
// The first 16 of 32 pixels are the two upper rows; they get red, the others green.
for (let pixel = 0; pixel < 32; pixel += 1) texture.data[pixel * 4 + (pixel < 16 ? 0 : 1)] = 200;

let shown: ImageData | null = null;

beforeEach(() => {
  shown = null;
  const context = {
    createImageData: (width: number, height: number) => ({
      width,
      height,
      data: new Uint8ClampedArray(width * height * 4),
    }),
    drawImage: () => {},
    getImageData: () => texture,
    putImageData: (pixels: ImageData) => {
      shown = pixels;
    },
  };
  // Has to be in place before a renderer is made, as it gets its canvases from `document`.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) });
});

const size = 32;
const pixel = (column: number, row: number) => {
  const at = (row * size + column) * 4;
  return [...shown!.data.slice(at, at + 4)] as [number, number, number, number];
};

/**
 * Nothing is drawn before the texture is set, so `shown` is filled from here on.
 */
function ball() {
  const made = new BallSphereRenderer(size);
  expect(made.redraw()).toBe(false);
  made.setEquirectTexture(texture as unknown as HTMLCanvasElement);
  expect(made.redraw()).toBe(true);
  return made;
}

it('shows the upper pole first and the other one after half a turn', () => {
  const rolling = ball();
  const [red, green] = pixel(16, 16);
  expect(red).toBeGreaterThan(100);
  expect(green).toBe(0);
  rolling.accumulateRoll(3, 0, 0);
  rolling.accumulateRoll(0, 0, 9);
  expect(rolling.redraw()).toBe(false);
  // A way of 9π at radius 9 is a turn by π, half a turn.
  rolling.accumulateRoll(0, 9 * Math.PI, 9);
  expect(rolling.redraw()).toBe(true);
  expect(pixel(16, 16)[0]).toBe(0);
  expect(pixel(16, 16)[1]).toBeGreaterThan(100);
});

it.each([
  ['right', 1, 0],
  ['down', 0, 1],
])('moves what faces the viewer along with a roll to the %s', (_way, dx, dy) => {
  const rolling = ball();
  // This turns the ball by 1.4 radians, about 80 degrees, so the red pole comes close to the edge
  // on that side.
  rolling.accumulateRoll(dx * 9 * 1.4, dy * 9 * 1.4, 9);
  rolling.redraw();
  const [ahead] = pixel(16 + dx * 12, 16 + dy * 12);
  const [behind] = pixel(16 - dx * 12, 16 - dy * 12);
  expect(ahead).toBeGreaterThan(0);
  expect(behind).toBe(0);
});

it('is round and lightest at the lower left', () => {
  ball();
  expect(pixel(1, 1)[3]).toBe(0);
  expect(pixel(16, 1)[3]).toBe(255);
  // Both points are red and lie opposite each other, so only the shading differs.
  expect(pixel(9, 23)[0]).toBeGreaterThan(pixel(23, 9)[0]);
});
