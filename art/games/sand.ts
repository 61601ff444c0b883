/**
 * Beach sand that tiles without a seam.
 *
 *   npx tsx art/games/sand.ts
 */
import { resolve } from 'node:path';
import sharp from 'sharp';
import { createRandom } from '#rules/random.ts';
import { write } from '../studio/finish.ts';

const target = resolve(import.meta.dirname, '../../src/features/game/volleyball/download/images/sand.jpg');
const size = 512;
const random = createRandom(7);

const smooth = (part: number) => part * part * (3 - 2 * part);
const mix = (from: number, to: number, part: number) => from + (to - from) * part;

/** Smooth noise from -1 to 1 that repeats after the picture's size; `cells` is how many bumps fit into it. */
function noise(cells: number, cellsDown = cells) {
  const values = Array.from({ length: cells * cellsDown }, () => random() * 2 - 1);
  const valueAt = (column: number, row: number) => values[(row % cellsDown) * cells + (column % cells)] ?? 0;
  return (x: number, y: number) => {
    const [across, down] = [(x / size) * cells, (y / size) * cellsDown];
    const [column, row] = [Math.floor(across), Math.floor(down)];
    const [right, below] = [smooth(across - column), smooth(down - row)];
    return mix(
      mix(valueAt(column, row), valueAt(column + 1, row), right),
      mix(valueAt(column, row + 1), valueAt(column + 1, row + 1), right),
      below,
    );
  };
}

// The beach stretches the picture by 1.6 across.
const dunes = noise(6, 4);
const dents = noise(17, 11);
const bumps = noise(45, 28);
const drift = noise(6, 4);

/** Wind ripples that bend, over trodden sand. */
function heightAt(x: number, y: number) {
  const ripples = Math.sin(((x / size) * 13 + 0.5 * drift(x, y)) * 2 * Math.PI);
  return 7 * dunes(x, y) + 5 * dents(x, y) + 1.6 * bumps(x, y) + 1.5 * ripples * (0.6 + 0.4 * dunes(x, y));
}

const sand = [242, 204, 138];
const shade = [178, 128, 92];
const glint = [255, 243, 212];

const pixels = Buffer.alloc(size * size * 3);
for (let y = 0; y < size; y += 1) {
  for (let x = 0; x < size; x += 1) {
    // Lit from the top left.
    const slope = heightAt(x, y) - heightAt(x + 2, y + 2);
    const grain = (random() - 0.5) * 0.16 + (random() < 0.012 ? 0.35 : 0) - (random() < 0.02 ? 0.3 : 0);
    const light = Math.max(-1, Math.min(1, -slope * 0.32 + grain));
    for (let channel = 0; channel < 3; channel += 1) {
      const plain = sand[channel] ?? 0;
      const goal = (light < 0 ? shade : glint)[channel] ?? 0;
      pixels[(y * size + x) * 3 + channel] = Math.round(mix(plain, goal, Math.abs(light) * 0.75));
    }
  }
}

const bytes = await write(sharp(pixels, { raw: { width: size, height: size, channels: 3 } }), target, 82);
console.log(`${target}  ${Math.round(bytes / 1024)} kB`);
