/**
 * Builds the models of the people and their shop pictures.
 *
 *   npx tsx art/character/people.ts                   everybody (about ten minutes)
 *   npx tsx art/character/people.ts fireman player    some of them
 *   npx tsx art/character/people.ts --pictures        only the pictures, from the existing models
 */
import { copyFile, cp, mkdir, readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { blender } from '../studio/blender.ts';
import { finish } from '../studio/finish.ts';

const root = resolve(import.meta.dirname, '../..');
const drafts = join(root, 'art/sheets/people');
const models = join(root, 'src/features/game/table-arena/download/3d-models');
const shop = join(root, 'src/assets/shop');

/** The default person's picture is also used for an empty skin slot. */
function pictureNames(person: string): string[] {
  if (person === 'player') return ['default', 'slot-default'];
  const skin = person.replace(/_rigged$/, '');
  return [skin === 'pahlavan' ? 'further' : skin.replaceAll('_', '-')];
}

const args = process.argv.slice(2);
const wanted = args
  .filter((arg) => !arg.startsWith('--'))
  .map((name) => (name === 'player' ? name : `${name}_rigged`));
const isWanted = (file: string) => wanted.length === 0 || wanted.includes(file.replace(/\.\w+$/, ''));

await mkdir(join(models, 'skins'), { recursive: true });
if (args.includes('--pictures')) {
  await cp(join(models, 'skins'), drafts, { recursive: true });
  await copyFile(join(models, 'player.glb'), join(drafts, 'player.glb'));
} else blender('character/build.py', drafts, ...wanted);
const built = (await readdir(drafts)).filter((file) => file.endsWith('.glb'));
for (const file of built.filter(isWanted)) {
  await copyFile(join(drafts, file), join(models, file === 'player.glb' ? file : `skins/${file}`));
}

// The poses of all pictures come from the player's model.
await copyFile(join(models, 'player.glb'), join(drafts, 'player.glb'));
blender('character/portrait.py', drafts, drafts, ...wanted);
for (const file of built.filter(isWanted)) {
  const person = file.replace('.glb', '');
  const render = join(drafts, `${person}.png`);
  for (const name of pictureNames(person)) {
    const size = await finish(render, join(shop, `table-arena/${name}.png`), { quality: 88 });
    console.log(`${name}.png  ${Math.round(size / 1024)} kB`);
    // Everybody has the default person, so it is never shown as a new item.
    if (person === 'player') continue;
    const whole = join(drafts, `${person}-whole.png`);
    const largeSize = await finish(whole, join(shop, `large/table-arena/${name}.webp`), { quality: 80 });
    console.log(`large ${name}.webp  ${Math.round(largeSize / 1024)} kB`);
  }
}
