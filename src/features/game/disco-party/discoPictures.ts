/*
 * Paints the disco's pictures on canvases and returns them as textures: the floor's tiles, the
 * ball's mirrors and the spots on the wall. Each painter passes its drawing to one helper, which
 * makes the canvas, runs the drawing and sets up the texture. They repeat in both directions,
 * which the floor and the wall need, as they show their picture more than once.
 */
import { CanvasTexture, RepeatWrapping, SRGBColorSpace } from 'three';
import { createRandom } from '#rules/random.ts';

function paint(width: number, height: number, draw: (brush: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas');
  // The size comes before any drawing, because setting it clears a canvas.
  Object.assign(canvas, { width, height });
  const brush = canvas.getContext('2d');
  if (!brush) throw new Error('The browser gives no canvas for the disco');
  draw(brush);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.anisotropy = 8;
  return texture;
}

/** Tiles along each side of the floor's picture. */
export const tilesAcross = 8;

/** How brightly the tiles of the floor glow. */
export function paintTiles() {
  const size = 512;
  const tile = size / tilesAcross;
  const random = createRandom(7);
  return paint(size, size, (brush) => {
    brush.fillStyle = '#050505';
    brush.fillRect(0, 0, size, size);
    for (let number = 0; number < tilesAcross ** 2; number += 1) {
      // Counts row by row: tile 9 is in column 1 of row 1, at 64, 64.
      const [x, y] = [(number % tilesAcross) * tile, Math.floor(number / tilesAcross) * tile];
      const center = [x + tile / 2, y + tile / 2] as const;
      const glow = brush.createRadialGradient(...center, 0, ...center, tile * 0.7);
      // Only greys, because the picture serves as an emissive map: the floor's material multiplies
      // it by the current colour.
      const light = [40, 62, 88, 150][Math.floor(random() * 4)] ?? 40;
      glow.addColorStop(0, `rgb(${light} ${light} ${light})`);
      glow.addColorStop(1, `rgb(${light * 0.55} ${light * 0.55} ${light * 0.55})`);
      brush.fillStyle = glow;
      brush.beginPath();
      // The inset of 2.5 on each side leaves a dark joint of 5 pixels between tiles, also where
      // the picture repeats.
      brush.roundRect(x + 2.5, y + 2.5, tile - 5, tile - 5, 7);
      brush.fill();
    }
  });
}

/** The small mirrors around the ball, each with the reflection of another light. */
export function paintMirrors() {
  const [width, height, mirror] = [512, 256, 16];
  const random = createRandom(11);
  return paint(width, height, (brush) => {
    brush.fillStyle = '#0b0716';
    brush.fillRect(0, 0, width, height);
    for (let x = 0; x < width; x += mirror) {
      for (let y = 0; y < height; y += mirror) {
        // About one mirror in six is bright, at a lightness of 94. The others range from 22 to 56,
        // and up to 68 in the lower half.
        const isBright = random() < 0.16;
        const hue = [315, 190, 262, 215][Math.floor(random() * 4)];
        // Its lower half reflects the floor.
        const light = isBright ? 94 : 22 + 34 * random() + (y > height / 2 ? 12 : 0);
        brush.fillStyle = `hsl(${hue} ${isBright ? 60 : 45}% ${light}%)`;
        brush.fillRect(x + 1, y + 1, mirror - 2, mirror - 2);
      }
    }
  });
}

/** Spots of light that a mirror ball throws on the walls. */
export function paintSpots() {
  const [width, height] = [1024, 512];
  const random = createRandom(3);
  const texture = paint(width, height, (brush) => {
    const wall = brush.createLinearGradient(0, 0, 0, height);
    for (const [at, color] of [
      [0, '#05020f'],
      [0.55, '#150830'],
      [0.9, '#3a0f52'],
      [1, '#1a0830'],
    ] as const) {
      wall.addColorStop(at, color);
    }
    brush.fillStyle = wall;
    brush.fillRect(0, 0, width, height);
    const rows = 9;
    for (let row = 0; row < rows; row += 1) {
      const count = 22;
      for (let number = 0; number < count; number += 1) {
        // Odd rows move by half a step, about 23 pixels, so that the spots do not stand in
        // columns.
        const x = ((number + 0.5 * (row % 2) + 0.3 * random()) / count) * width;
        const y = ((row + 0.5 + 0.3 * random()) / rows) * height;
        const hue = [315, 178, 52, 262, 205][Math.floor(random() * 5)];
        const radius = 7 + 5 * random();
        // Spots at the edge appear again at the other one.
        for (const shift of [0, width, -width]) {
          // A spot at 1014 with radius 12 reaches 2 pixels past the right edge; its copy at -10
          // paints those at the left. Without it a seam would show where the picture repeats.
          // Copies outside the canvas draw nothing.
          const glow = brush.createRadialGradient(x + shift, y, 0, x + shift, y, radius);
          const strength = 0.35 + 0.6 * random();
          glow.addColorStop(0, `hsl(${hue} 100% 82% / ${strength})`);
          glow.addColorStop(0.45, `hsl(${hue} 100% 62% / ${strength * 0.8})`);
          glow.addColorStop(1, `hsl(${hue} 100% 50% / 0)`);
          brush.fillStyle = glow;
          // The gradient is transparent at its radius, so the square leaves no visible corners.
          brush.fillRect(x + shift - radius, y - radius, 2 * radius, 2 * radius);
        }
      }
    }
  });
  // Three times around the room the spots are round.
  texture.repeat.x = 3;
  // On the room's wall one repeat is about 16.8 units wide for 1024 pixels and 8.8 high for 512,
  // nearly the same scale in both directions.
  return texture;
}
