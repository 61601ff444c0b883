/*
 * Makes pictures and a sound in memory and stores them by two routes: the pictures as chat uploads
 * under the ids of ordinary users, the sample files straight into `files` below the data folder.
 * The users should be in the store beforehand, and that folder must exist, since writing a file
 * does not create it.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import type { ServerContext } from '../context.ts';

const uploadedPictures = 120;

export const drawPicture = (hue: number): Promise<Buffer> => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800">
    <rect width="600" height="800" fill="hsl(${hue} 70% 60%)"/>
    <circle cx="${150 + hue}" cy="360" r="170" fill="hsl(${hue + 50} 90% 75%)"/></svg>`;
  return sharp(Buffer.from(svg)).png().toBuffer();
};

/** A second of a falling tone: 8 bits, 8000 samples a second. */
function soundFile(): Buffer {
  // Unsigned bytes around the silent middle of 128, from 68 to 188. The divisor grows from 3 to
  // almost 5 within the second, which stretches the waves and lowers the tone.
  const samples = Buffer.from(
    Array.from({ length: 8000 }, (_, index) => 128 + 60 * Math.sin(index / (3 + index / 4000))),
  );
  const head = Buffer.alloc(44);
  head.write('RIFF');
  // RIFF counts what follows its first 8 bytes: the other 36 of the 44-byte header, and the
  // samples.
  head.writeUInt32LE(36 + samples.length, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16);
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(8000, 24);
  // Bytes a second equal samples a second, because one channel of 8 bits takes one byte a sample.
  head.writeUInt32LE(8000, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36);
  head.writeUInt32LE(samples.length, 40);
  return Buffer.concat([head, samples]);
}

/** Pictures of conversations, and files of every kind in the folder that staff share. */
export async function addCrowdFiles({ options, store, uploads }: ServerContext) {
  const people = store.users.find('role', 'normal');
  const pictures = await Promise.all(
    Array.from({ length: uploadedPictures }, (_, index) => drawPicture(index * 3)),
  );
  for (const [index, picture] of pictures.entries()) {
    await uploads.save(picture, 'image', 'chat', people[index]?.id ?? '');
  }
  const folder = join(options.dataFolder, 'files');
  const files: [string, string | Buffer][] = [
    ['poster.png', pictures[40] ?? ''],
    ['notes.txt', 'یادداشت کارکنان\nفردا ساعت ۱۰ جلسه داریم.\n'],
    ['prices.csv', 'product,toman\ngems_80,89000\n'],
    ['bell.wav', soundFile()],
    ['page.html', '<script>document.body.textContent = "This must never run."</script>'],
  ];
  for (const [name, content] of files) writeFileSync(join(folder, name), content);
}
