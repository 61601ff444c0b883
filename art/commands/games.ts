/**
 * Pictures of the games: covers, shop items, chess skins, wall game.
 *
 *   npx tsx art/commands/games.ts covers                every cover
 *   npx tsx art/commands/games.ts covers chess ludo     two of them
 *   npx tsx art/commands/games.ts                       everything (about an hour)
 *
 * Rendered pictures stay in art/sheets/<group>; `--keep` only writes them out again.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { blender } from '../studio/blender.ts';
import { type Finish, finish } from '../studio/finish.ts';

interface Group {
  script: string;
  /** First argument of the script, before the names. */
  mode?: string;
  /** Path of a finished picture; null does not write it. */
  target: (name: string) => string | null;
  how?: Finish;
}

const games = 'src/features/game';
const shop = 'src/assets/shop';

export const groups: Record<string, Group> = {
  covers: {
    script: 'covers/covers.py',
    target: (name) => `src/assets/covers/${name === 'default.png' ? 'default.jpg' : name}`,
    how: { quality: 88 },
  },
  chess: {
    script: 'games/chess_atlas.py',
    mode: 'atlas',
    target: (name) => `${games}/chess/download/${name}`,
  },
  'chess-shop': {
    script: 'games/chess_atlas.py',
    mode: 'shop',
    target: (name) => `${shop}/chess/${name}`,
    how: { quality: 85 },
  },
  discs: { script: 'games/discs.py', target: (name) => `${shop}/football/${name}`, how: { quality: 85 } },
  pitches: { script: 'games/pitches.py', target: (name) => `${shop}/football/${name}`, how: { quality: 80 } },
  decks: { script: 'games/decks.py', target: (name) => `${shop}/hokm-pasoor/${name}`, how: { quality: 85 } },
  backdrop: {
    script: 'games/forest_backdrop.py',
    target: () => `${games}/board-game/download/forest-board.jpg`,
    how: { quality: 82 },
  },
  quoridor: {
    script: 'games/quoridor.py',
    target: (name) =>
      /^wall_(horizontal|vertical)\.png$/.test(name) ? null : `${games}/quoridor/download/images/${name}`,
    // A smaller palette would be visible as stripes where the game stretches a wall.
    how: { quality: 100 },
  },
  ludo: {
    script: 'games/ludo.py',
    target: (name) => `${games}/ludo/download/images/${name}`,
    how: { quality: 90 },
  },
};

const root = resolve(import.meta.dirname, '../..');

async function deliver(group: Group, folder: string, names: string[]) {
  for (const file of readdirSync(folder).sort()) {
    const wanted =
      names.length === 0 || names.some((name) => file.startsWith(name) || file.includes(`-${name}.`));
    const target = wanted ? group.target(file) : null;
    if (!target) continue;
    const size = await finish(join(folder, file), join(root, target), group.how);
    console.log(`${target}  ${Math.round(size / 1024)} kB`);
  }
}

const [wanted, ...rest] = process.argv.slice(2);
const keep = rest.includes('--keep');
const names = rest.filter((name) => name !== '--keep');
for (const [name, group] of Object.entries(groups)) {
  if (wanted && wanted !== name) continue;
  const folder = join(root, 'art/sheets', name);
  if (!keep || !existsSync(folder)) {
    const mode = group.mode ? [group.mode] : [];
    blender(group.script, folder, ...mode, ...names);
  }
  await deliver(group, folder, names);
}
