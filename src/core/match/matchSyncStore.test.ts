/*
 * Feeds bootstraps, syncs, events and refusals into the match store and compares the held match,
 * version, states and pending moves. The store is a single instance shared by the tests, so it is
 * cleared before each one. A table starts every case from the same version and the same two
 * predictions; its expected results are either that state, adjusted where needed, or a complete
 * replacement.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { GameEvent, GameState } from '#rules/records/match.ts';
import { getGameNow } from './clock.ts';
import {
  applyEvents,
  applySync,
  beginPrediction,
  clearMatch,
  matchSyncStore,
  rejectPrediction,
  setBootstrap,
} from './matchSyncStore.ts';

const state = (status: string, extra: Partial<GameState> = {}): GameState => ({
  game: 'chess',
  status,
  players: [],
  ...extra,
});
const match = (version: number, name: string, matchId = 'M') => ({
  roomId: 'R',
  matchId,
  gameSlug: 'chess',
  version,
  state: state(name),
});
/**
 * `match` adds version 0, which has no effect here: `applyEvents` takes the version from
 * `toVersion`.
 */
const events = (
  fromVersion: number,
  toVersion: number,
  name: string,
  matchId = 'M',
  list: GameEvent[] = [],
) => ({
  ...match(0, name, matchId),
  fromVersion,
  toVersion,
  events: list,
  serverTime: Date.now(),
});
const held = () => {
  const { matchId, version, confirmedState, presentedState, pendingActions } = matchSyncStore.getState();
  const pending = pendingActions.map(({ actionId }) => actionId);
  return { matchId, version, confirmed: confirmedState?.status, presented: presentedState?.status, pending };
};

beforeEach(clearMatch);

describe('while version 5 and a prediction are held', () => {
  // The bootstrap has to come first, as taking a whole state empties the list of pending moves.
  beforeEach(() => {
    setBootstrap(match(5, 'five'));
    beginPrediction('a1', 'chess:move', state('first guess'));
    beginPrediction('a2', 'chess:move', state('second guess'));
  });
  const kept = {
    matchId: 'M',
    version: 5,
    confirmed: 'five',
    presented: 'second guess',
    pending: ['a1', 'a2'],
  };
  // A whole state discards both predictions, so the presented state equals the confirmed one.
  const taken = (version: number, name: string, matchId = 'M') => ({
    matchId,
    version,
    confirmed: name,
    presented: name,
    pending: [],
  });

  // Version 5 is held. An equal bootstrap is taken because no sent move is kept here, only
  // predictions. Events from 7 to 8 leave a gap after 5 and replace everything, while those from 3
  // to 6 overlap and leave the predictions pending.
  it.each([
    ['an older bootstrap', () => setBootstrap(match(4, 'new')), kept],
    ['an equal bootstrap', () => setBootstrap(match(5, 'new')), taken(5, 'new')],
    ['an older sync', () => applySync(match(4, 'new')), kept],
    ['a sync of another match', () => applySync(match(1, 'new', 'N')), taken(1, 'new', 'N')],
    ['events of another match', () => applyEvents(events(5, 6, 'new', 'N')), kept],
    ['events already seen', () => applyEvents(events(4, 5, 'new')), kept],
    ['events after a gap', () => applyEvents(events(7, 8, 'new')), taken(8, 'new')],
    [
      'overlapping events without our move',
      () => applyEvents(events(3, 6, 'new')),
      { ...kept, version: 6, confirmed: 'new' },
    ],
    [
      'the answer to the first move',
      () => applyEvents(events(5, 6, 'new', 'M', [{ id: 'e', type: 'move', actionId: 'a1' }])),
      { ...kept, version: 6, confirmed: 'new', pending: ['a2'] },
    ],
    ['a refusal', () => rejectPrediction('a2'), { ...kept, presented: 'first guess', pending: ['a1'] }],
    ['a refusal of nothing known', () => rejectPrediction('a9'), kept],
  ])('%s', (_, arrives, expected) => {
    arrives();
    expect(held()).toEqual(expected);
  });
});

it('takes the first events that arrive', () => {
  // With version 0 nothing is held, so starting at 9 does not count as a gap.
  applyEvents(events(9, 10, 'ten'));
  expect(held()).toMatchObject({ version: 10, confirmed: 'ten' });
});

it('holds the game clock while a pause holds the match', () => {
  setBootstrap({ ...match(1, 'playing'), state: state('playing', { devPausedAt: 1_000_000 }) });
  expect(getGameNow()).toBe(1_000_000);
  // The new state has no `devPausedAt`; the store's subscription passes that on and the game clock
  // runs again.
  applyEvents(events(1, 2, 'playing'));
  expect(getGameNow()).toBeGreaterThan(1_000_000);
});
