/*
 * Checks which flags a path sets, naming all that hold, so an unexpected extra flag fails as well
 * as a missing one.
 */
import { expect, it } from 'vitest';
import { getPagePlace } from './pagePlace.ts';

it.each([
  ['/games', 'isPager'],
  ['/games/list', ''],
  ['/games/chess/rooms', 'isRoomsList'],
  ['/games/chess/rooms/', 'isRoomsList'],
  ['/rooms/abc', 'isRoom isFocus'],
  ['/rooms/abc/lobby', 'isRoom isFocus'],
  ['/rooms/abc/game', 'isGame isFocus'],
  ['/rooms/abc/game/more', ''],
  ['/chat', 'isPager'],
  ['/chat/abc', 'isDirectChat isFocus'],
  ['/panel', 'isPanel'],
  ['/observer-panel', 'isPanel'],
  ['/panel/bot-flow', 'isBotFlow isFocus'],
  ['/notifications', ''],
])('%s is %s', (path, flags) => {
  const place = Object.entries(getPagePlace(path)).flatMap(([name, holds]) => (holds ? [name] : []));
  // Both sides are sorted, as order means nothing; the filter turns the empty text into an empty
  // list.
  expect(place.sort()).toEqual(flags.split(' ').filter(Boolean).sort());
});
