/**
 * Builds the models of the things that lie on the games' tables.
 *
 *   npx tsx art/props/props.ts
 */
import { resolve } from 'node:path';
import { blender } from '../studio/blender.ts';

const root = resolve(import.meta.dirname, '../..');

blender('props/revolver.py', resolve(root, 'src/features/game/table-arena/download/3d-models'));
