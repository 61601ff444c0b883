/*
 * Checks the finished goal burst on disk, which `pictures.ts` writes, against the frame size and
 * count of the game's configuration. It reads only opacity, so changes of colour pass.
 */
import { resolve } from 'node:path';
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { goalExplosionSpriteConfig } from '#board-kit/effects/goalExplosion.ts';

const file = resolve(
  import.meta.dirname,
  '../../src/features/game/football/download/images/FX-effect-Goals/goal-explosion.png',
);

it('has a goal burst whose cells are cut where the game cuts them', async () => {
  const { frameSize, frameCount } = goalExplosionSpriteConfig;
  // Leaves one byte per pixel, so the index below needs no factor for channels.
  const { data, info } = await sharp(file)
    .extractChannel('alpha')
    .raw()
    .toBuffer({ resolveWithObject: true });
  const columns = info.width / frameSize;
  expect(columns * (info.height / frameSize)).toBe(frameCount);

  const last = frameSize - 1;
  const visible = Array.from({ length: frameCount }, (_, frame) => {
    const [left, top] = [(frame % columns) * frameSize, Math.floor(frame / columns) * frameSize];
    const alpha = (x: number, y: number) => data[(top + y) * info.width + left + x]!;
    let count = 0;
    for (let y = 0; y < frameSize; y += 1) {
      // A burst that touches the edge looks cut off, and shows in the neighbouring cell.
      const edge = Math.max(alpha(0, y), alpha(last, y), alpha(y, 0), alpha(y, last));
      expect(edge, `edge of frame ${frame}`).toBeLessThan(8);
      for (let x = 0; x < frameSize; x += 1) count += alpha(x, y) > 128 ? 1 : 0;
    }
    return count / frameSize ** 2;
  });
  // Shares of pixels more than half opaque: the burst must be visible from the first frame, cover
  // over a quarter of the cell at its peak and be nearly gone at the end.
  expect(visible[0]).toBeGreaterThan(0.02);
  expect(Math.max(...visible)).toBeGreaterThan(0.25);
  expect(visible.at(-1)).toBeLessThan(0.03);
});
