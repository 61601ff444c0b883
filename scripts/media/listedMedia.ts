// Pictures and sounds of a required size, transparency or length, checked by media.test.ts; other media are free.
// `{a,b}` in a path stands for one file each.

interface Size {
  /**
   * In pixels: the required width when `exact` is true, otherwise the largest one allowed.
   */
  width: number;
  height: number;
  /** True when code relies on these pixel sizes; otherwise the picture may be up to a third smaller. */
  exact: boolean;
}
/**
 * With one number the picture is square: `exactly(192)` asks for 192 by 192.
 */
const exactly = (width: number, height = width): Size => ({ width, height, exact: true });
/**
 * The sizes are upper limits. `upTo(320)` accepts widths from 214 to 320, and the height must
 * follow in the same proportion, within one pixel.
 */
const upTo = (width: number, height = width): Size => ({ width, height, exact: false });

/**
 * `clear` needs at least one fully transparent pixel and one that is nearly solid, `opaque` needs
 * full alpha in the whole picture, and `any` skips the look at transparency.
 */
type Ground = 'clear' | 'opaque' | 'any';
/**
 * The test receives the entries of a row as its arguments, so their order here must match its
 * parameters. Without `kilobytes` the file size has no limit of its own, though a file that
 * belongs to a media group still counts towards that group's budget.
 */
type PictureRow = [files: string, size: Size, ground: Ground, kilobytes?: number];

/**
 * One alternative for each picture in the table arena's shop folder. The template string below
 * puts the list into the path before `expand` sees it, so the braces here are the ones that get
 * expanded.
 */
const figures =
  '{default,slot-default,further,hmycm,hmost,sbmyri,fireman,bmodk,bfori,vbmybox,cwmyhb1,cwmyhb2,dwmolc2,ice-mummy,lava-mummy,aqua-wave,aqua-wave-uv}';

/**
 * Each row becomes one test, and all files of a row share its limits. A path that does not exist
 * fails the test, because the file is read from disk. To add a picture with other limits, give it
 * a row of its own rather than another name in the braces.
 */
export const listedPictures: PictureRow[] = [
  // Files of `public/`
  ['public/splash/background-splash.webp', upTo(1080, 2400), 'opaque'],
  ['public/logo.png', upTo(690, 460), 'clear'],
  ['public/icons/icon-192.png', exactly(192), 'any'],
  ['public/icons/icon-512.png', exactly(512), 'any'],
  ['public/icons/apple-touch-icon.png', exactly(180), 'opaque'],
  ['public/favicon.png', upTo(64), 'any'],

  // User interface
  ['src/assets/kit/ui-sprites.webp', exactly(504, 1210), 'clear'],
  ['src/assets/kit/mascot-{1,2,3,4,5,6,7,8}.png', upTo(512), 'clear'],
  ['src/assets/kit/{close,plus,mute,mic,friend-add,gift,flag}.svg', exactly(24), 'clear'],
  ['src/assets/kit/sheet-top.svg', exactly(480, 88), 'clear'],
  ['src/assets/kit/sheet-background.png', upTo(960, 1440), 'opaque'],
  ['src/assets/kit/tutorial-hand.png', upTo(360), 'clear'],
  ['src/assets/kit/tutorial-guide{,-2}.png', upTo(600, 900), 'clear'],
  ['src/assets/kit/app-background.webp', upTo(1600), 'opaque'],
  ['src/assets/kit/ribbon.svg', exactly(440, 64), 'clear'],

  // Avatars and castle
  ['src/assets/avatars/default.png', upTo(256), 'opaque'],
  ['src/assets/avatars/deleted.jpg', upTo(512), 'opaque', 30],
  ['src/assets/castle/level-{1,2,3,4}.webp', upTo(768), 'clear'],
  ['src/assets/castle/base.png', upTo(768), 'clear'],
  ['src/assets/castle/xp-miner-{1,2}-{empty,half,full}.png', upTo(256), 'clear'],
  ['src/assets/castle/gem-miner-{1-empty,1-half,1-full,2}.png', upTo(320), 'clear'],

  // Games and their items
  [
    'src/assets/covers/{tic-tac-toe,chess,hokm-pasoor,quoridor,mafia,football,billiards,ludo}.png',
    upTo(400),
    'any',
  ],
  [
    'src/assets/covers/{hot-potato,disco-party,color-floor,volleyball,laser-runner,arena-3d,table-arena,tools}.png',
    upTo(400),
    'any',
  ],
  ['src/assets/covers/default.jpg', upTo(400), 'opaque'],
  [
    'src/assets/shop/football/disc-{star-yellow,pixel-galaxy,red-shadow-rook,blue-hexagon,blue-capsule}.png',
    upTo(320),
    'clear',
  ],
  [
    'src/assets/shop/football/disc-{blue-star,blue-lines,neon-kitten,brown-eye,default}.png',
    upTo(320),
    'clear',
  ],
  [
    'src/assets/shop/football/pitch-{urban-asphalt,frost-ice,glass-over-city,sandy-beach,default}.png',
    upTo(360, 800),
    'any',
  ],
  ['src/assets/shop/hokm-pasoor/cards-{royal,midnight,default}.png', upTo(320), 'clear'],
  ['src/assets/shop/chess/{default,marble,grass,pixel,red-stone}.png', upTo(320), 'clear'],
  ['src/assets/shop/avatar-frame/{ice,lava}.webp', upTo(320), 'clear'],
  [`src/assets/shop/table-arena/${figures}.png`, upTo(320), 'clear'],

  // Rooms
  ['src/assets/rooms/menu.png', upTo(96), 'clear'],
  ['src/assets/rooms/{back,friends,items,settings}.png', upTo(112), 'clear'],
  ['src/assets/rooms/card-back.webp', upTo(660), 'opaque'],
  ['src/assets/rooms/card-frame.webp', upTo(660), 'clear'],
  ['src/assets/rooms/players-badge.png', upTo(192, 96), 'clear'],
  ['src/assets/rooms/header.webp', upTo(1080, 420), 'opaque'],
  ['src/assets/rooms/lobby-background.webp', upTo(1080, 1920), 'opaque'],

  // Boards
  ['src/features/game/board-game/download/forest-board.jpg', upTo(1080, 1920), 'opaque'],
  [
    'src/features/game/chess/download/{textured,marble,grass,pixel,red-stone,classic}-atlas.webp',
    exactly(1024, 1344),
    'clear',
  ],
  [
    'src/features/game/football/download/images/{background,PITCH-001,PITCH-002,PITCH-003,PITCH-004}.png',
    exactly(1080, 2400),
    'opaque',
    1000,
  ],
  [
    'src/features/game/football/download/images/DISC-{blue,red,001,002,003,004,005,006,007,008,009}.png',
    exactly(200, 222),
    'clear',
    30,
  ],
  ['src/features/game/football/download/images/goal-{top,bottom}2.png', exactly(394, 120), 'clear'],
  ['src/features/game/football/download/images/ball-texture.png', exactly(512, 256), 'opaque'],
  [
    'src/features/game/football/download/images/FX-effect-Goals/goal-explosion.png',
    exactly(1600, 640),
    'clear',
    250,
  ],
  ['src/features/game/hokm-pasoor/download/images/cards-{1,2,3}.png', exactly(1476, 1344), 'clear'],
  ['src/features/game/ludo/download/images/wood-board-background.webp', upTo(1376), 'clear'],
  ['src/features/game/ludo/download/images/dice-texture.png', exactly(768, 128), 'opaque'],
  ['src/features/game/ludo/download/images/token-{red,blue,yellow,green}.png', upTo(128, 160), 'clear'],
  ['src/features/game/quoridor/download/images/disk-{blue,red}.png', upTo(200, 220), 'clear'],
  [
    'src/features/game/quoridor/download/images/wall_horizontal_{left,center,right}.png',
    upTo(100, 200),
    'clear',
  ],
  ['src/features/game/quoridor/download/images/wall_vertical_{top,bottom}.png', upTo(60, 200), 'clear'],
  ['src/features/game/quoridor/download/images/wall_vertical_center.png', upTo(60, 100), 'any'],
  ['src/features/game/quoridor/download/images/wall_vertical_right.png', exactly(1), 'any'],
];

/**
 * Describes files that share the same limits. The ending of `files` and the `music` flag together
 * decide which of three tests a row goes to: WAV effects, other effects or music.
 */
export interface Sound {
  /**
   * May hold braces like the picture paths. The format is judged by the end of this unexpanded
   * text, so one row must not mix WAV and MP3 files.
   */
  files: string;
  /** Shortest and longest allowed duration. */
  seconds: [number, number];
  /** Allowed range of the loudest sample, in dB relative to full scale; `effectPeak` when missing. */
  peak?: [number, number];
  /**
   * Moves the row to the music test, which checks sample rate, stereo, duration and file size.
   * That test does not look at `peak`, and it reads the file as MP3.
   */
  music?: boolean;
}

/** A range, because a long, full tone sounds louder than a knock of the same peak. */
export const effectPeak: [number, number] = [-6.5, -2.9];

/**
 * Each row is one test. The durations include both ends, and so do the peaks: -6 dB is about half
 * of full scale, so the click must peak close to that.
 */
export const listedSounds: Sound[] = [
  { files: 'src/assets/sound/click.wav', seconds: [0.06, 0.09], peak: [-6.5, -5.5] },
  // Played during a running match.
  { files: 'src/assets/sound/player-left.mp3', seconds: [0.4, 0.6], peak: [-12, -6] },
  { files: 'src/assets/sound/castle-upgrade.mp3', seconds: [1, 2] },
  { files: 'src/assets/sound/app-theme.mp3', seconds: [60, 120], music: true },
  { files: 'src/features/game/chess/download/audio/chess-move.wav', seconds: [0.1, 0.25] },
  { files: 'src/features/game/chess/download/audio/chess-capture.wav', seconds: [0.2, 0.4] },
  // The checkmate animation lasts 1.65 s.
  { files: 'src/features/game/chess/download/audio/chess-checkmate.wav', seconds: [1.2, 1.65] },
  {
    files: 'src/features/game/quoridor/download/audio/{pawn-step-a,pawn-step-b,wall-pickup}.wav',
    seconds: [0.1, 0.25],
  },
  {
    files: 'src/features/game/quoridor/download/audio/{pawn-jump,wall-placement,invalid-action}.wav',
    seconds: [0.2, 0.4],
  },
  { files: 'src/features/game/quoridor/download/audio/your-turn.wav', seconds: [0.4, 0.6] },
  // As long as the die rolls.
  { files: 'src/features/game/ludo/download/audio/dice-roll.wav', seconds: [0.6, 0.75] },
  { files: 'src/features/game/ludo/download/audio/token-step-{a,b}.wav', seconds: [0.08, 0.13] },
  {
    files: 'src/features/game/ludo/download/audio/{dice-six,token-entry,token-capture,token-home}.wav',
    seconds: [0.2, 0.8],
  },
  // Heard in the three seconds before the result.
  { files: 'src/features/game/ludo/download/audio/match-{win,loss}.wav', seconds: [1.2, 2.2] },
  { files: 'src/features/game/ludo/download/audio/sweet-serene.mp3', seconds: [60, 90], music: true },
  {
    files: 'src/features/game/{chess,quoridor}/download/audio/forgotten-memories.mp3',
    seconds: [60, 90],
    music: true,
  },
];

/** Replaces `{a,b}` by each alternative: one path a file. */
export function expand(files: string): string[] {
  // Finds the first pair of braces only; later pairs stay in `after` for the next call. The name
  // list ends at the first closing brace, so braces cannot be nested.
  const choice = files.match(/^(.*?)\{(.*?)\}(.*)$/);
  // Ends the recursion: a path without braces stands for itself.
  if (!choice) return [files];
  // Skips the whole match. A successful match fills all three groups, if only with empty text, so
  // the defaults just satisfy the type checker.
  const [, before = '', names = '', after = ''] = choice;
  // `xp-miner-{1,2}-{empty,half,full}.png` first gives two paths, and each of them gives three,
  // six in all, with the first group changing slowest. An empty alternative is kept:
  // `tutorial-guide{,-2}.png` gives `tutorial-guide.png` and `tutorial-guide-2.png`.
  return names.split(',').flatMap((name) => expand(before + name + after));
}

/**
 * In bytes, the unit of the file sizes that are added up against the budgets.
 */
const megabyte = 1024 * 1024;

/** Every first start waits for the core group; only a match waits for the others. */
export const groupBudgets: Record<string, number> = {
  core: 5 * megabyte,
  'game:football': 10 * megabyte,
  'game:shared_character': 6.5 * megabyte,
};
/**
 * Holds for each group without an entry above. A group of exactly 4,194,304 bytes still passes;
 * one byte more fails. A new group gets this limit without any change here.
 */
export const gameBudget = 4 * megabyte;
