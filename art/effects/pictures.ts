/**
 * Generates the pictures of the built-in effects, which are embedded in the code as data URLs, the splash model and the
 * burst behind a goal.
 *
 *   npx tsx art/effects/pictures.ts
 */
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { type Picture, paintSheet } from './canvas.ts';
import { explosionPictures, muzzlePictures } from './explosion.ts';
import { goalBurst } from './goalBurst.ts';
import { writeSplash } from './splash.ts';

const root = resolve(import.meta.dirname, '../..');
const effects = join(root, 'src/board-kit/effects');
const drafts = join(root, 'art/sheets/effects');
const goalPictures = join(root, 'src/features/game/football/download/images/FX-effect-Goals');
await mkdir(drafts, { recursive: true });
await mkdir(goalPictures, { recursive: true });

const pictureOf = (dataUrl: string) => Buffer.from(dataUrl.split(',')[1] ?? '', 'base64');

async function paintAll(pictures: Record<string, Picture>): Promise<Record<string, string>> {
  const urls: Record<string, string> = {};
  for (const [name, picture] of Object.entries(pictures)) {
    const url = await paintSheet(picture);
    await writeFile(join(drafts, `${name}.png`), pictureOf(url));
    console.log(`${name}  ${Math.round(url.length / 1024)} kB`);
    urls[name] = url;
  }
  return urls;
}

const source = `// Written by art/effects/pictures.ts.
export const muzzlePictures = ${JSON.stringify(await paintAll(muzzlePictures), null, 2)};
`;
await writeFile(join(effects, 'effectPictures.generated.ts'), source);

// Only the pictures: the layers are changed in the effect editor.
const explosionFile = join(effects, 'documents/bomb-explosion.json');
const explosion = JSON.parse(await readFile(explosionFile, 'utf8'));
Object.assign(explosion.images, await paintAll(explosionPictures));
await writeFile(explosionFile, `${JSON.stringify(explosion, null, 2)}\n`);

await writeSplash();
await writeFile(join(goalPictures, 'goal-explosion.png'), pictureOf(await paintSheet(goalBurst)));
