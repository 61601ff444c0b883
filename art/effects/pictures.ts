/**
 * Generates the pictures of the built-in effects, which are embedded in the code as data URLs, and the splash model.
 *
 *   npx tsx art/effects/pictures.ts
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { type Picture, paintSheet } from './canvas.ts';
import { explosionPictures, muzzlePictures } from './explosion.ts';
import { writeSplash } from './splash.ts';

const root = resolve(import.meta.dirname, '../..');
const drafts = join(root, 'art/sheets/effects');
await mkdir(drafts, { recursive: true });

async function paintAll(pictures: Record<string, Picture>): Promise<string> {
  const lines: string[] = [];
  for (const [name, picture] of Object.entries(pictures)) {
    const url = await paintSheet(picture);
    await writeFile(join(drafts, `${name}.png`), Buffer.from(url.split(',')[1] ?? '', 'base64'));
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
