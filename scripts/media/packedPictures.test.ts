/*
 * Runs the real encoder on pictures of the project, then the cache around it in a temporary
 * folder. The first tests decode the PNG and its packed form to raw RGBA and compare size,
 * transparency and visible colours. The last one calls the packing twice on one cache folder and
 * reads the file times to tell reuse from new encoding.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { expect, it, onTestFinished } from 'vitest';
import { projectRoot } from './mediaSources.ts';
import { encodePicture, packPictures } from './packedPictures.ts';

const cover = 'src/assets/covers/chess.png';
const cards = 'src/features/game/hokm-pasoor/download/images/cards-1.png';
const icon = 'src/assets/rooms/menu.png';

const pixelsOf = (picture: Buffer) => sharp(picture).ensureAlpha().raw().toBuffer();
const alphaOf = (picture: Buffer) => sharp(picture).ensureAlpha().extractChannel('alpha').raw().toBuffer();

// The numbers are the largest allowed share of the PNG's size and the largest mean difference per
// channel value, on a scale of 0 to 255. A difference of 0 demands the lossless variant.
it.each([
  ['a painted cover loses little', cover, 0.4, 3],
  ['the castle keeps its edge', 'src/assets/castle/base.png', 0.7, 3],
  ['cards stay exact', cards, 0.8, 0],
  ['an icon stays exact', icon, 0.8, 0],
])('%s', async (_, source, share, allowedDifference) => {
  const png = readFileSync(projectRoot + source);
  const packed = await encodePicture(png);
  expect((await sharp(packed).metadata()).format).toBe('webp');
  expect(packed.length).toBeLessThan(share * png.length);
  // Transparency must survive exactly even where the colours were encoded with loss.
  expect((await alphaOf(packed)).equals(await alphaOf(png))).toBe(true);
  const [before, after] = [await pixelsOf(png), await pixelsOf(packed)];
  // Colours below full transparency are never seen.
  let sum = 0;
  // Four bytes make a pixel, and `i | 3` is the index of its alpha byte: for i = 5, the green of
  // the second pixel, it is 7.
  for (let i = 0; i < before.length; i += 1) {
    if (before[i | 3]) sum += Math.abs(before[i]! - after[i]!);
  }
  expect(sum / before.length).toBeLessThanOrEqual(allowedDifference);
});

it('encodes a picture once and forgets those that are gone', async () => {
  const cache = `${mkdtempSync(join(tmpdir(), 'pictures-'))}/`;
  onTestFinished(() => rmSync(cache, { recursive: true }));
  const first = await packPictures(projectRoot, [cover, icon, 'src/assets/kit/mute.svg'], cache);
  expect([...first.keys()]).toEqual([cover, icon]);
  // With the times set to 0, a file written again by the second call would show a recent time.
  for (const name of readdirSync(cache)) utimesSync(cache + name, 0, 0);

  const second = await packPictures(projectRoot, [cover], cache);
  expect(second.get(cover)).toEqual(first.get(cover));
  // One entry is left: the icon's file was removed as no longer needed, and the cover's still has
  // time 0, so it was read and not encoded again.
  expect(readdirSync(cache).map((name) => statSync(cache + name).mtimeMs)).toEqual([0]);
});
