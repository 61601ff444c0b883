/*
 * Makes WebP copies of a picture on orders from a parent process. Each message is drawn completely
 * in memory, then written target by target, and answered with a single outcome. The process ends
 * when its parent disconnects.
 */
import { rename, writeFile } from 'node:fs/promises';
import sharp from 'sharp';

export interface PreviewOrder {
  /** Path of the uploaded picture. */
  original: string;
  /** From the smallest to the largest. */
  targets: { path: string; side: number; quality: number }[];
}

/** "failed": a disk error, so another attempt may succeed. */
export type PreviewOutcome = 'done' | 'unreadable' | 'failed';

sharp.cache(false);
sharp.concurrency(1);

async function draw({ original, targets }: PreviewOrder): Promise<Buffer[]> {
  const shape = (side: number) =>
    ({ width: side, height: side, fit: 'inside', withoutEnlargement: true }) as const;
  const largest = Math.max(...targets.map(({ side }) => side));
  // The original is decoded once, at the largest side, and all copies are scaled from these
  // pixels. `rotate` must apply the EXIF orientation here, as raw pixels carry no metadata.
  const { data, info } = await sharp(original)
    .rotate()
    .resize(shape(largest))
    .raw()
    .toBuffer({ resolveWithObject: true });
  return Promise.all(
    targets.map(({ quality, side }) =>
      sharp(data, { raw: info }).resize(shape(side)).webp({ quality }).toBuffer(),
    ),
  );
}

async function fulfil(order: PreviewOrder): Promise<PreviewOutcome> {
  const pictures = await draw(order).catch(() => null);
  if (!pictures) return 'unreadable';
  try {
    for (const [index, { path }] of order.targets.entries()) {
      // Renaming puts a finished file in place at once, so a reader never finds a half-written
      // copy under `path`.
      const draft = `${path}.draft`;
      await writeFile(draft, pictures[index] ?? '');
      await rename(draft, path);
    }
    return 'done';
  } catch (error) {
    console.error('[previews] could not be written:', error);
    return 'failed';
  }
}

process.on('message', async (order: PreviewOrder) => process.send?.(await fulfil(order)));
process.on('disconnect', () => process.exit());
