/**
 * Builds the dancer of the disco party, with his dance:
 *
 *   npx tsx art/character/dancer.ts
 */
import { copyFile, mkdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { blender } from '../studio/blender.ts';

const root = resolve(import.meta.dirname, '../..');
const drafts = join(root, 'art/sheets/dancer');
const models = join(root, 'src/features/game/disco-party/download/3d-models');
const name = 'hip-hop-dancing';

blender('character/build.py', drafts, name);
await mkdir(models, { recursive: true });
await copyFile(join(drafts, `${name}.glb`), join(models, `${name}.glb`));
