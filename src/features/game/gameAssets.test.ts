/*
 * Checks which media each listed game asks for, by file name and in order, against a small
 * invented file list, and that hasGameAssets agrees with whether the expected list is empty.
 */
import { expect, it, vi } from 'vitest';

const files = [
  'arena-3d/download/audio/footstep-01.wav',
  'billiards/download/club-floor.webp',
  'board-game/download/forest-board.jpg',
  'chess/download/audio/chess-move.wav',
  'chess/download/marble-atlas.webp',
  'color-floor/download/audio/tile-fall.wav',
  'football/download/Audio/sfx_goal.mp3',
  'table-arena/download/3d-models/player.glb',
];
vi.mock('#media/gameMediaFiles.generated.ts', () => ({
  gameMediaFiles: Object.fromEntries(
    files.map((file) => [`src/features/game/${file}`, file.split('/').at(-1)]),
  ),
}));

it.each([
  ['', []],
  ['effect_viewer', []],
  ['tic_tac_toe', ['forest-board.jpg']],
  ['chess', ['chess-move.wav', 'marble-atlas.webp', 'forest-board.jpg']],
  ['billiards', ['club-floor.webp']],
  ['football', ['sfx_goal.mp3']],
  ['laser_runner', ['player.glb']],
  ['color_floor', ['player.glb', 'footstep-01.wav', 'tile-fall.wav']],
])('"%s" needs %j', async (slug, expected) => {
  // Imported here and not at the top: vi.mock is hoisted above the constants, and its factory
  // reads files, which must be set by the time it runs.
  const { hasGameAssets } = await import('./gameAssets.ts');
  const { findGame } = await import('./games.ts');
  const urls = findGame(slug)?.media.urls ?? [];
  expect(urls.map((url) => url.split('/').at(-1))).toEqual(expected);
  expect(hasGameAssets(slug)).toBe(expected.length > 0);
});
