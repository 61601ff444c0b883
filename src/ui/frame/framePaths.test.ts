/*
 * Checks the three path helpers together, one row per path, so that a new page shows its whole
 * frame behaviour at a glance.
 */
import { expect, test } from 'vitest';
import { isBackgroundDimmed, isFocusPath, showsBackgroundPicture } from './framePaths.ts';

// The rows with a slash or segment at the end show that patterns ignore the former but not the
// latter.
test.each([
  // path, is full screen, shows the background, dims it
  ['/games', false, true, false],
  ['/games/list', false, true, true],
  ['/games/chess/rooms', false, true, true],
  ['/games/chess/rooms/', false, true, true],
  ['/shop', false, true, true],
  ['/chat', false, true, true],
  ['/chat/17', true, true, true],
  ['/profile', false, true, false],
  ['/panel', false, false, false],
  ['/rooms/abc', true, false, false],
  ['/rooms/abc/game', true, false, false],
  ['/rooms/abc/game/more', false, false, false],
])('%s', (path, isFocus, showsPicture, isDimmed) => {
  expect([isFocusPath(path), showsBackgroundPicture(path), isBackgroundDimmed(path)]).toEqual([
    isFocus,
    showsPicture,
    isDimmed,
  ]);
});
