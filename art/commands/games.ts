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

/**
 * One destination for rendered files: `target` turns a file name into a path relative to the
 * repository root, and `how` goes to `finish` unchanged.
 */
interface Output {
  /** Path of a finished picture; null does not write it. */
  target: (name: string) => string | null;
  how?: Finish;
}

/**
 * A group is itself its first output, so `deliver` can handle it and the entries of `also` in the
 * same loop.
 */
interface Group extends Output {
  script: string;
  /** First argument of the script, before the names. */
  mode?: string;
  /** The same pictures in other sizes. */
  also?: Output[];
}

const games = 'src/features/game';
const shop = 'src/assets/shop';
const football = `${games}/football/download/images`;

/** Rendered pictures by their name in the disc football. */
const footballNames: Record<string, string> = {
  'disc-blue.png': 'DISC-blue.png',
  'disc-red.png': 'DISC-red.png',
  'disc-star-yellow.png': 'DISC-001.png',
  'disc-pixel-galaxy.png': 'DISC-002.png',
  'disc-red-shadow-rook.png': 'DISC-003.png',
  'disc-blue-hexagon.png': 'DISC-004.png',
  'disc-blue-capsule.png': 'DISC-005.png',
  'disc-blue-star.png': 'DISC-006.png',
  'disc-blue-lines.png': 'DISC-007.png',
  'disc-neon-kitten.png': 'DISC-008.png',
  'disc-brown-eye.png': 'DISC-009.png',
  'pitch-default.png': 'background.png',
  'pitch-urban-asphalt.png': 'PITCH-001.png',
  'pitch-frost-ice.png': 'PITCH-002.png',
  'pitch-glass-over-city.png': 'PITCH-003.png',
  'pitch-sandy-beach.png': 'PITCH-004.png',
};
/**
 * A name without an entry in the table stays as it is, so a new picture needs one only if the game
 * expects another name.
 */
const footballPicture = (name: string) => `${football}/${footballNames[name] ?? name}`;

/** The shop shows the own default disc, which is blue. */
const shopDisc = (name: string) =>
  name === 'disc-red.png' ? null : `${shop}/football/${name.replace('disc-blue.png', 'disc-default.png')}`;

/** Large pictures of the items that players can get. */
const large = (folder: string) => (name: string) =>
  /^(default|pitch-default|disc-blue|disc-red)\.png/.test(name)
    ? null
    : `${shop}/large/${folder}/${name.replace('.png', '.webp')}`;

/**
 * Each key is both the group's name on the command line and its folder under art/sheets. Renaming
 * one therefore makes `--keep` miss the pictures rendered before.
 */
export const groups: Record<string, Group> = {
  covers: {
    script: 'covers/covers.py',
    // Only the default cover changes its extension; the game covers keep the name of the rendered
    // file.
    target: (name) => `src/assets/covers/${name === 'default.png' ? 'default.jpg' : name}`,
    how: { quality: 88 },
    also: [
      {
        // A tiny copy for each cover: 'chess.png' becomes 'blurred/chess.webp' at 64 by 64.
        target: (name) => `src/assets/covers/blurred/${name.replace('.png', '.webp')}`,
        how: { width: 64, height: 64, blur: 4, brightness: 0.6, quality: 100 },
      },
    ],
  },
  chess: {
    script: 'games/chess_atlas.py',
    mode: 'atlas',
    // Without `how`, `finish` receives no options for the atlas.
    target: (name) => `${games}/chess/download/${name}`,
  },
  'chess-shop': {
    script: 'games/chess_atlas.py',
    mode: 'shop',
    target: (name) => `${shop}/chess/${name}`,
    how: { width: 256, quality: 85 },
    also: [{ target: large('chess'), how: { quality: 80 } }],
  },
  discs: {
    script: 'games/discs.py',
    target: footballPicture,
    how: { width: 200, height: 222, quality: 95 },
    also: [
      { target: shopDisc, how: { width: 256, height: 256, fill: true, quality: 85 } },
      { target: large('football'), how: { width: 640, height: 640, fill: true, quality: 80 } },
    ],
  },
  pitches: {
    script: 'games/pitches.py',
    target: footballPicture,
    how: { quality: 90, dither: 0.5 },
    also: [
      { target: (name) => `${shop}/football/${name}`, how: { width: 300, height: 667, quality: 80 } },
      { target: large('football'), how: { width: 540, height: 1200, quality: 80 } },
    ],
  },
  goals: { script: 'games/goals.py', target: footballPicture, how: { quality: 95 } },
  decks: {
    script: 'games/decks.py',
    target: (name) => `${shop}/hokm-pasoor/${name}`,
    how: { width: 256, quality: 85 },
    also: [{ target: large('hokm-pasoor'), how: { quality: 80 } }],
  },
  backdrop: {
    script: 'games/forest_backdrop.py',
    // Ignores the name, so every delivered file goes to this one path. With several pictures in
    // the folder, the last in sorted order would remain.
    target: () => `${games}/board-game/download/forest-board.jpg`,
    how: { quality: 82 },
  },
  quoridor: {
    script: 'games/quoridor.py',
    // The two plain walls get no target and stay in the sheets folder. The pattern covers the
    // whole name, so a longer name such as 'wall_vertical_2.png' would still be written.
    target: (name) =>
      /^wall_(horizontal|vertical)\.png$/.test(name) ? null : `${games}/quoridor/download/images/${name}`,
    // A smaller palette would be visible as stripes where the game stretches a wall.
    how: { quality: 100 },
  },
  billiards: {
    script: 'games/billiards.py',
    target: (name) => `${games}/billiards/download/${name}`,
    how: { quality: 88 },
  },
  ludo: {
    script: 'games/ludo.py',
    target: (name) => `${games}/ludo/download/images/${name}`,
    how: { quality: 90 },
  },
  'floor-tiles': {
    script: 'games/floor_tiles.py',
    // 'red.png' becomes 'tile-red.jpg'.
    target: (name) => `${games}/color-floor/download/images/tile-${name.replace('.png', '.jpg')}`,
    how: { quality: 82 },
  },
  'night-palace': {
    script: 'games/night_palace.py',
    // The facade becomes WebP, all other pictures of the palace JPEG names: 'floor.png' gives
    // 'floor.jpg'.
    target: (name) =>
      `${games}/color-floor/download/images/${name === 'facade.png' ? 'facade.webp' : name.replace('.png', '.jpg')}`,
    how: { quality: 82 },
  },
};

/**
 * Derived from the place of this module, so the command works from any directory.
 */
const root = resolve(import.meta.dirname, '../..');

/**
 * Writes the rendered files of a folder to all outputs of their group, one after the other. The
 * folder can hold pictures from earlier runs, so `names` filters here again and not only in the
 * script.
 */
async function deliver(group: Group, folder: string, names: string[]) {
  for (const file of readdirSync(folder).sort()) {
    // A name matches the start of a file or its last part after a hyphen. 'star' finds
    // 'disc-blue-star.png' but not 'disc-star-yellow.png', while 'disc-blue' also finds
    // 'disc-blue-star.png'. No names mean every file.
    const wanted =
      names.length === 0 || names.some((name) => file.startsWith(name) || file.includes(`-${name}.`));
    if (!wanted) continue;
    for (const { target, how } of [group, ...(group.also ?? [])]) {
      const path = target(file);
      // A null target skips this output only; the others still get the file.
      if (!path) continue;
      const size = await finish(join(folder, file), join(root, path), how);
      console.log(`${path}  ${Math.round(size / 1024)} kB`);
    }
  }
}

/**
 * The first argument is taken as the group, so `--keep` and picture names have to follow one.
 */
const [wanted, ...rest] = process.argv.slice(2);
const keep = rest.includes('--keep');
const names = rest.filter((name) => name !== '--keep');
for (const [name, group] of Object.entries(groups)) {
  // Without a group all of them run in the order of the table; an unknown name matches none and
  // nothing is written.
  if (wanted && wanted !== name) continue;
  const folder = join(root, 'art/sheets', name);
  // `--keep` still renders a group whose folder does not exist yet, as there is nothing to write
  // out again.
  if (!keep || !existsSync(folder)) {
    const mode = group.mode ? [group.mode] : [];
    // The mode has to come before the names, because the script takes it as its first argument.
    // `deliver` lists the folder straight afterwards, so the pictures must be there when this call
    // returns.
    blender(group.script, folder, ...mode, ...names);
  }
  await deliver(group, folder, names);
}
