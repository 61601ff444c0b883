/**
 * Generates the pictures of the built-in effects, which are embedded in the code as data URLs, the splash model and the
 * burst behind a goal.
 *
 *   npx tsx art/effects/pictures.ts
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { type Picture, paintSheet } from './canvas.ts';
import { explosionPictures, muzzlePictures } from './explosion.ts';
import { goalBurst } from './goalBurst.ts';
import { writeSplash } from './splash.ts';

const root = resolve(import.meta.dirname, '../..');
const drafts = join(root, 'art/sheets/effects');
const goalPictures = join(root, 'src/features/game/football/download/images/FX-effect-Goals');
await mkdir(drafts, { recursive: true });
await mkdir(goalPictures, { recursive: true });

const pictureOf = (dataUrl: string) => Buffer.from(dataUrl.split(',')[1] ?? '', 'base64');

async function paintAll(pictures: Record<string, Picture>): Promise<string> {
  const lines: string[] = [];
  for (const [name, picture] of Object.entries(pictures)) {
    const url = await paintSheet(picture);
    await writeFile(join(drafts, `${name}.png`), pictureOf(url));
    console.log(`${name}  ${Math.round(url.length / 1024)} kB`);
    lines.push(`  '${name}': '${url}',`);
  }
  return `{\n${lines.join('\n')}\n}`;
}

const source = `// Written by art/effects/pictures.ts.
export const explosionPictures = ${await paintAll(explosionPictures)};
export const muzzlePictures = ${await paintAll(muzzlePictures)};
`;
await writeFile(join(root, 'src/runtime/effects/effectPictures.generated.ts'), source);
await writeSplash();
await writeFile(join(goalPictures, 'goal-explosion.png'), pictureOf(await paintSheet(goalBurst)));
