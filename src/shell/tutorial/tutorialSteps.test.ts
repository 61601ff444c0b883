/*
 * Checks which step belongs to a path and the phases, and that other pages have none.
 */
import { expect, it } from 'vitest';
import { tutorialStepFor } from './tutorialSteps.ts';

/**
 * Each row changes these defaults only where its step depends on a phase; `lobbyPhase` must not
 * matter on a match's path.
 */
const phases = { roomsPhase: 'list', lobbyPhase: 'wait-players' } as const;

it.each([
  ['/games', {}, 'home-start'],
  ['/games/list', {}, 'games-list'],
  ['/games/chess/rooms', {}, 'rooms-list'],
  ['/games/chess/rooms', { roomsPhase: 'plus' }, 'rooms-plus'],
  ['/rooms/abc', {}, 'lobby-wait'],
  ['/rooms/abc', { lobbyPhase: 'downloading' }, 'lobby-wait'],
  ['/rooms/abc/lobby', { lobbyPhase: 'start' }, 'lobby-start'],
  ['/rooms/abc/game', { lobbyPhase: 'start' }, null],
  ['/shop', {}, null],
] as const)('%s with %j shows %j', (path, change, step) => {
  expect(tutorialStepFor(path, { ...phases, ...change })).toBe(step);
});
