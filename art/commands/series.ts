/*
 * Holds a plain table of data: which Blender script renders which pictures, and which project
 * files are made from each render. `shell.ts` looks up a row by name, passes the keys of its
 * `parts` to the script, then finishes every listed file from its render. Each key thus serves as
 * script argument and as the name after the colon on the command line. Rows with regular names are
 * built by `parts`, and irregular ones are spread in beside them.
 */
import type { Finish } from '../studio/finish.ts';

/** One Blender script makes all pictures of a series; `parts` are the arguments that it accepts. */
export interface Series {
  /**
   * Handed to `blender` along with the render folder and the chosen keys of `parts`; with
   * `--finish` it is not run at all.
   */
  script: string;
  /** By argument of the script: its render, and the files that are made from it. */
  parts: Record<string, { render: string; files: Record<string, Finish> }>;
}

/**
 * These folders have no leading slash, because `shell.ts` appends the paths directly to a project
 * root that ends in one.
 */
const kit = 'src/assets/kit';
const rooms = 'src/assets/rooms';
const castle = 'src/assets/castle';
const shop = 'src/assets/shop';

/**
 * The order counts: files are numbered by position, so `greeting` becomes `mascot-1.png` and
 * `proud` becomes `mascot-8.png`. A mood inserted in the middle would renumber all files after it;
 * add new ones at the end.
 */
const mascots = ['greeting', 'cheering', 'worried', 'calling', 'pointing', 'sad', 'inviting', 'proud'];
/**
 * Three miners with three stages give nine names, such as `xp-miner-1-empty`; `gem-miner-2` has no
 * stages and brings the list to ten.
 */
const miners = [
  ...['xp-miner-1', 'xp-miner-2', 'gem-miner-1'].flatMap((miner) =>
    ['empty', 'half', 'full'].map((stage) => `${miner}-${stage}`),
  ),
  'gem-miner-2',
];

/**
 * `render` gives a file name inside the render folder, whereas the keys from `files` are paths
 * from the project root. Both receive the index from zero.
 */
function parts(
  names: readonly string[],
  render: (name: string, index: number) => string,
  files: (name: string, index: number) => Record<string, Finish>,
): Series['parts'] {
  // A repeated name would silently replace the earlier entry. Keys that are whole numbers, such as
  // the castle levels, are enumerated first and in ascending order, so `base` comes after `4` on
  // the contact sheet although it is written before them.
  return Object.fromEntries(
    names.map((name, i) => [name, { render: render(name, i), files: files(name, i) }]),
  );
}

const roomIcons = ['back', 'friends', 'items', 'settings'];

/**
 * A run without names follows the order of these keys. `vectors` and `frames` cannot be used as
 * keys, since `shell.ts` tests for those words first, and `icons` is the one key for which it also
 * makes the sprite sheet.
 */
export const series: Record<string, Series> = {
  brand: {
    script: 'app/brand.py',
    parts: {
      logo: { render: 'logo.png', files: { 'public/logo.png': { quality: 95 } } },
      emblem: {
        render: 'emblem.png',
        files: {
          'public/icons/icon-512.png': { width: 512, quality: 90 },
          'public/icons/icon-192.png': { width: 192, quality: 95 },
          'public/icons/apple-touch-icon.png': { width: 180, quality: 95 },
          'public/favicon.png': { width: 64, quality: 95 },
        },
      },
    },
  },
  arena: {
    script: 'app/arena_word.py',
    parts: {
      logo: { render: 'arena-logo.png', files: { 'src/assets/shop/arena-logo.webp': { quality: 90 } } },
    },
  },
  splash: {
    script: 'app/splash.py',
    parts: {
      splash: { render: 'splash.png', files: { 'public/splash/background-splash.webp': { quality: 82 } } },
    },
  },
  mascot: {
    script: 'app/mascot.py',
    parts: {
      ...parts(
        mascots,
        (mood) => `mascot-${mood}.png`,
        (_, i) => ({ [`${kit}/mascot-${i + 1}.png`]: { quality: 90 } }),
      ),
      'guide-pointing': {
        render: 'guide-pointing.png',
        files: { [`${kit}/tutorial-guide.png`]: { quality: 90 } },
      },
      'guide-inviting': {
        render: 'guide-inviting.png',
        files: { [`${kit}/tutorial-guide-2.png`]: { quality: 90 } },
      },
    },
  },
  icons: {
    script: 'app/icons.py',
    parts: {
      ...parts(
        roomIcons,
        (name) => `icon-${name}.png`,
        (name) => ({
          [`${rooms}/${name}.png`]: { width: 112, fill: true, quality: 95 },
        }),
      ),
      hand: { render: 'icon-hand.png', files: { [`${kit}/tutorial-hand.png`]: { width: 360, quality: 90 } } },
    },
  },
  castle: {
    script: 'castle/levels.py',
    parts: {
      base: { render: 'castle-base.webp', files: { [`${castle}/base.png`]: { quality: 90 } } },
      ...parts(
        ['1', '2', '3', '4'],
        (level) => `castle-${level}.webp`,
        (level) => ({
          [`${castle}/level-${level}.webp`]: { quality: 86 },
        }),
      ),
    },
  },
  miners: {
    script: 'castle/miners.py',
    parts: parts(
      miners,
      (name) => `${name}.png`,
      (name) => ({ [`${castle}/${name}.png`]: { quality: 90 } }),
    ),
  },
  shop: {
    script: 'shop/pictures.py',
    parts: {
      ...parts(
        ['gems-1', 'gems-2', 'gems-3', 'gems-4', 'gems-5', 'gems-6', 'gift'],
        (name) => `shop-${name}.png`,
        (name) => ({ [`${shop}/${name}.webp`]: { width: 256, quality: 86 } }),
      ),
      shine: { render: 'shop-shine.png', files: { [`${shop}/shine.webp`]: { width: 512, quality: 72 } } },
      banner: { render: 'shop-banner.png', files: { [`${shop}/subscription.webp`]: { quality: 82 } } },
      stage: { render: 'shop-stage.png', files: { [`${shop}/stage.webp`]: { quality: 80 } } },
    },
  },
  land: {
    script: 'castle/landscape.py',
    parts: {
      land: { render: 'home-background.webp', files: { [`${kit}/app-background.webp`]: { quality: 80 } } },
    },
  },
  hall: {
    script: 'app/hall.py',
    parts: {
      lobby: { render: 'hall-lobby.png', files: { [`${rooms}/lobby-background.webp`]: { quality: 78 } } },
      header: { render: 'hall-header.png', files: { [`${rooms}/header.webp`]: { quality: 80 } } },
    },
  },
  faces: {
    script: 'avatars/faces.py',
    parts: {
      ...parts(
        Array.from({ length: 40 }, (_, i) => String(i + 1)),
        (name) => `face-${name}.png`,
        (name) => ({ [`server/seed/faces/face-${name.padStart(2, '0')}.jpg`]: { quality: 80 } }),
      ),
      support: { render: 'face-support.png', files: { 'server/seed/faces/support.jpg': { quality: 80 } } },
      default: {
        render: 'face-default.png',
        files: { 'src/assets/avatars/default.png': { width: 256, quality: 90 } },
      },
    },
  },
};
