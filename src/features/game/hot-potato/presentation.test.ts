/*
 * Checks how state changes become a flight and then an explosion, with hand-written clock values
 * instead of real time. Three states follow one another: reza holds the bomb, he passes it to
 * sara, and it explodes on her.
 */
import { expect, test } from 'vitest';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import { followState, presentedState, startPresentation } from './presentation.ts';

/**
 * The two ids differ on purpose, so a test notices when one is used for the other.
 */
const player = (id: string, seatIndex: number) => ({
  id,
  userId: `@${id}`,
  avatarUrl: null,
  seatIndex,
  skinItemId: null,
  isAlive: true,
});

/**
 * Pass 4 is already in the state, so a presentation started here counts it as seen.
 */
const playing: HotPotatoState = {
  game: 'hot_potato',
  status: 'playing',
  currentRound: 1,
  players: [player('sara', 0), player('reza', 1)],
  bombHolderUserId: 'reza',
  currentTurnUserId: 'reza',
  turnStartedAt: null,
  turnDurationSeconds: 15,
  passSequence: 4,
  lastTransfer: { fromUserId: 'sara', toUserId: 'reza', passSequence: 4 },
  lastExplosion: null,
  beepPanicSeconds: 5,
  matchWinnerUserId: null,
  endedBy: null,
};
const passed: HotPotatoState = {
  ...playing,
  bombHolderUserId: 'sara',
  passSequence: 5,
  lastTransfer: { fromUserId: 'reza', toUserId: 'sara', passSequence: 5 },
};
/**
 * The victim is named by public id here, while the tests expect the player id `sara`.
 */
const exploded: HotPotatoState = {
  ...passed,
  status: 'finished',
  players: passed.players.map((player) => ({ ...player, isAlive: player.id !== 'sara' })),
  lastExplosion: { round: 1, userId: '@sara', at: '2026-01-01T12:00:00.000Z' },
  matchWinnerUserId: 'reza',
};

test('a pass flies once, and not when it is older than the board', () => {
  const first = followState(startPresentation(playing), playing, 100);
  expect(first.flight).toBeNull();
  const thrown = followState(first, passed, 200);
  expect(thrown.flight).toEqual({ fromId: 'reza', toId: 'sara', startedAt: 200 });
  // An equal state in a new object must give back the very same presentation.
  expect(followState(thrown, { ...passed }, 300)).toBe(thrown);
  // Pass 5 stays seen after its flight is cleared, so it does not fly again.
  expect(followState({ ...thrown, flight: null }, passed, 700).flight).toBeNull();
});

test('an explosion waits for the bomb to land; until then its victim lives and nobody has won', () => {
  // The explosion comes 100 ms after the throw, while the bomb is still in the air.
  const flying = followState(followState(startPresentation(playing), passed, 200), exploded, 300);
  expect(flying.explosion).toBeNull();
  expect(presentedState(exploded, flying)).toMatchObject({
    status: 'playing',
    matchWinnerUserId: null,
    players: [{ isAlive: true }, { isAlive: true }],
  });
  // `followState` does not end a flight; its caller clears it, as is done by hand here.
  const landed = followState({ ...flying, flight: null }, exploded, 700);
  expect(landed).toMatchObject({ throwing: null, explosion: { victimId: 'sara', startedAt: 700 } });
  expect(presentedState(exploded, landed)).toBe(exploded);
  expect(followState(landed, { ...exploded }, 900)).toBe(landed);
});

test('a board that is opened after an explosion shows it once', () => {
  // Pass 5 is older than this board and is skipped, but its explosion has not been shown yet.
  const opened = followState(startPresentation(exploded), exploded, 100);
  expect(opened).toMatchObject({ flight: null, explosion: { victimId: 'sara', startedAt: 100 } });
});
