// Runs in the processes that `pictureProcess.ts` starts.
import { readFile, rename, writeFile } from 'node:fs/promises';
import sharp from 'sharp';
import { countFrames } from './frames.ts';
import { erasePicturePosition } from './picturePosition.ts';

const mostPixels = 40_000_000;
/** Minutes of animation. */
const mostFrames = 10_000;

interface Previews {
  /** Path of the uploaded picture. */
  original: string;
  /** From the smallest to the largest. */
  targets: { path: string; side: number; quality: number }[];
}

export interface PictureOrders {
  preview: Previews;
  /** Path of the picture. */
  measure: string;
}

export interface PictureAnswers {
  /** "failed": a disk error, so another attempt may succeed. */
  preview: 'done' | 'unreadable' | 'failed';
  /** Also "fits" for a picture that the image library cannot read. */
  measure: 'fits' | 'too large';
}

sharp.cache(false);
sharp.concurrency(1);
// The library chooses the decoder itself. Drawings and documents, which can take any amount of work, get none.
sharp.block({ operation: ['VipsForeignLoad'] });
sharp.unblock({
  operation: [
    'VipsForeignLoadJpeg',
    'VipsForeignLoadPng',
    'VipsForeignLoadWebp',
    'VipsForeignLoadNsgif',
    'VipsForeignLoadHeif',
  ],
});

async function draw({ original, targets }: Previews): Promise<Buffer[]> {
  const shape = (side: number) =>
    ({ width: side, height: side, fit: 'inside', withoutEnlargement: true }) as const;
  const largest = Math.max(...targets.map(({ side }) => side));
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

async function makePreviews(order: Previews): Promise<PictureAnswers['preview']> {
  const pictures = await draw(order).catch(() => null);
  if (!pictures) return 'unreadable';
  try {
    for (const [index, { path }] of order.targets.entries()) {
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

/** Also overwrites where the picture was taken. */
async function measure(path: string): Promise<PictureAnswers['measure']> {
  const picture = await readFile(path);
  if (erasePicturePosition(picture)) await writeFile(path, picture, { flag: 'r+' });
  try {
    if (countFrames(picture) > mostFrames) return 'too large';
    const { height = 0, width = 0 } = await sharp(picture, { limitInputPixels: false }).metadata();
    return height * width > mostPixels ? 'too large' : 'fits';
  } catch {
    return 'fits';
  }
}

type Message = {
  [Task in keyof PictureOrders]: { task: Task; order: PictureOrders[Task] };
}[keyof PictureOrders];

/** Without a server that hears it, the process has nothing left to do. */
function tell(text: PictureAnswers[keyof PictureAnswers] | 'ready') {
  process.send?.(text, undefined, undefined, (error) => error && process.exit());
}

process.on('message', async (message: Message) => {
  const answer =
    message.task === 'preview' ? await makePreviews(message.order) : await measure(message.order);
  tell(answer);
});
process.on('disconnect', () => process.exit());
tell('ready');
