/*
 * Checks that the path alone decides a media file's bundle group and its stored name, without
 * reading the file.
 */
import { expect, it } from 'vitest';
import { mediaGroupOf, mediaNameOf } from './mediaGroups.ts';

// The files gun.glb and player.glb lie side by side, but only the second matches a shared prefix,
// so the first stays with its game. Hyphens in a game's folder become underscores in the group.
it.each([
  ['src/assets/sound/click.wav', 'core'],
  ['src/assets/shop/large/chess/marble.webp', 'large_items'],
  ['src/features/game/board-game/download/forest-board.jpg', 'game:board_game'],
  ['src/features/game/table-arena/download/3d-models/gun.glb', 'game:table_arena'],
  ['src/features/game/table-arena/download/3d-models/player.glb', 'game:shared_character'],
  ['src/features/game/table-arena/download/3d-models/skins/bmodk_rigged.glb', 'game:shared_character'],
  ['src/features/game/volleyball/download/images/sand.jpg', 'game:shared_character'],
])('%s belongs to %s', (source, group) => {
  expect(mediaGroupOf(source)).toBe(group);
});

it('names files by their place, not by their content', () => {
  // The same path below two game folders: the names differ only because the hash covers the folder
  // too.
  const song = 'download/audio/forgotten-memories.mp3';
  const names = ['chess', 'quoridor'].map((game) => mediaNameOf(`src/features/game/${game}/${song}`));
  expect(names[0]).toMatch(/^[0-9a-f]{16}\.mp3$/);
  expect(names[0]).not.toBe(names[1]);
  expect(mediaNameOf('src/assets/covers/chess.png')).toBe('f7c289041a6ff834.png');
});
