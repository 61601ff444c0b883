/*
 * Runs the picture pipeline from the command line: each requested name is rendered by Blender,
 * finished into project files and laid out on a contact sheet for viewing. `make` does this for a
 * row of `series`, `makeVectors` draws from code without Blender, and `frames` runs by being
 * imported. Requests are handled one after the other, and an error ends the run, leaving earlier
 * results on disk.
 */
import { mkdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';
import { spriteNames, writeSprites } from '../app/sprites.ts';
import { vectors } from '../app/vectors.ts';
import { blender } from '../studio/blender.ts';
import { finish, write } from '../studio/finish.ts';
import { type Series, series } from './series.ts';

// shell.ts [--finish] [series | series:part ...]: without names everything; --finish uses the renders that are there.
const project = fileURLToPath(new URL('../../', import.meta.url));
const renders = `${project}art/sheets/renders`;
const sheets = `${project}art/sheets`;

/** All finished pictures of a series side by side, large and as small as in the app. */
async function contactSheet(name: string, files: readonly string[]): Promise<void> {
  // A cell is 240 wide and 292 high; the extra 52 hold the small copy. With eight columns, file 9
  // has its corner at (240, 292), its large picture at (244, 296) and its small one at (244, 534).
  const cell = 240;
  const columns = Math.min(8, files.length);
  const rows = Math.ceil(files.length / columns);
  const clear = { r: 0, g: 0, b: 0, alpha: 0 };
  const tiles = files.flatMap((file, i) => {
    const left = (i % columns) * cell;
    const top = Math.floor(i / columns) * (cell + 52);
    return [
      { file, edge: cell - 8, left: left + 4, top: top + 4 },
      { file, edge: 44, left: left + 4, top: top + cell + 2 },
    ];
  });
  const placed = tiles.map(async ({ file, edge, left, top }) => ({
    input: await sharp(file).resize(edge, edge, { fit: 'contain', background: clear }).png().toBuffer(),
    left,
    top,
  }));
  const ground = {
    width: columns * cell,
    height: rows * (cell + 52),
    channels: 3 as const,
    background: '#2b6ca8',
  };
  await sharp({ create: ground })
    .composite(await Promise.all(placed))
    .png()
    .toFile(`${sheets}/${name}.png`);
}

async function make(
  name: string,
  { script, parts }: Series,
  only: string | undefined,
  rendered: boolean,
): Promise<void> {
  const words = Object.keys(parts).filter((word) => !only || word === only);
  const sprites = name === 'icons' ? spriteNames.filter((sprite) => !only || sprite === only) : [];
  // A name can be both a part and a sprite; the set keeps the script from receiving it twice.
  const wanted = [...new Set([...words, ...sprites])];
  // Checked before Blender starts, so a mistyped part costs no rendering and writes nothing.
  if (!wanted.length) throw new Error(`${name} has no part ${only}`);
  if (!rendered) blender(script, renders, ...wanted);
  const made: string[] = [];
  for (const word of words) {
    const part = parts[word];
    for (const [file, how] of Object.entries(part?.files ?? {})) {
      const bytes = await finish(`${renders}/${part?.render}`, project + file, how);
      console.log(`${file}  ${(bytes / 1024).toFixed(0)} kB`);
      made.push(project + file);
    }
  }
  // The sheet is written as a whole: `writeSprites` is not told which sprite was chosen, only how
  // to find an icon's render.
  if (sprites.length) {
    const sheet = `${project}src/assets/kit/ui-sprites.webp`;
    await writeSprites((icon) => `${renders}/icon-${icon}.png`, sheet);
    made.push(sheet);
  }
  // A single part gets its own sheet, such as `icons-hand.png`, so it does not replace the sheet
  // of the whole series.
  await contactSheet(only ? `${name}-${only}` : name, made);
}

async function makeVectors(): Promise<void> {
  for (const [file, drawing] of Object.entries(vectors))
    await write(sharp(Buffer.from(drawing)), project + file, 88);
  await contactSheet(
    'vectors',
    Object.keys(vectors).map((file) => project + file),
  );
}

const words = process.argv.slice(2);
const rendered = words.includes('--finish');
const names = words.filter((word) => word !== '--finish');
// The render folder lies inside the sheets folder, so this also creates the place where
// `contactSheet` writes.
await mkdir(renders, { recursive: true });
for (const wanted of names.length ? names : [...Object.keys(series), 'vectors', 'frames']) {
  // `icons:hand` gives `icons` and `hand`; plain `icons` leaves `part` undefined, which selects
  // everything. `vectors` and `frames` ignore a part.
  const [name = '', part] = wanted.split(':');
  const row = series[name];
  if (name === 'vectors') await makeVectors();
  else if (name === 'frames') await import('../avatars/frames.ts');
  else if (row) await make(name, row, part, rendered);
  else
    throw new Error(
      `No pictures are called ${name}; there are ${Object.keys(series).join(', ')}, vectors, frames`,
    );
}
