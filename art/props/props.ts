/**
 * Builds the models of things on the games' tables and around their characters.
 *
 *   npx tsx art/props/props.ts
 */
import { resolve } from 'node:path';
import { blender } from '../studio/blender.ts';

const root = resolve(import.meta.dirname, '../..');

const tableModels = resolve(root, 'src/features/game/table-arena/download/3d-models');
for (const script of ['revolver', 'table_items', 'tea_house']) blender(`props/${script}.py`, tableModels);
blender('props/arena_scenery.py', resolve(root, 'src/features/game/arena-3d/download/3d-models'));
blender('props/hot_potato.py', resolve(root, 'src/features/game/hot-potato/download/3d-models'));
