/*
 * Checks the pure functions that turn snapshots into what the panel, the camera and the controls
 * use. `snapshot` builds one message for three players, and `follow` feeds a series of them
 * through `nextFloorView` as the board does, with `sara` as the user. The cases cover object
 * identity, the choice of the watched player, permission to move, and the outcome.
 */
import { expect, test } from 'vitest';
import type { ColorFloorRound, ColorFloorSnapshotData } from '#rules/records/realtime.ts';
import { type ColorFloorView, canMoveOn, nextFloorView, outcomeOf, watchedPlayer } from './floorView.ts';

/**
 * `round` overrides single fields of a move phase in stage 4; the ids in `fallen` get the motion
 * `fall`, and the others stand idle.
 */
const snapshot = (round: Partial<ColorFloorRound>, fallen: string[] = []): ColorFloorSnapshotData => ({
  round: { phase: 'move', stage: 4, target: 'red', remainingMs: 2900, tiles: ['red'], ...round },
  players: ['sara', 'reza', 'mina'].map((id) => ({
    id,
    x: 0,
    y: 0,
    z: 0,
    yaw: 0,
    motion: fallen.includes(id) ? 'fall' : 'idle',
  })),
});

/**
 * The index of each snapshot serves as its arrival time.
 */
const follow = (...snapshots: ColorFloorSnapshotData[]) =>
  snapshots.reduce<ColorFloorView | null>((view, data, at) => nextFloorView(view, data, 'sara', at), null);

test('the view changes once a second, and a stage keeps its tiles', () => {
  const first = snapshot({});
  const view = follow(first);
  // 2900 and 2100 ms both show as 3 seconds, so `toBe` expects the very same object. At 1900 ms
  // the clock shows 2, which gives a new view, yet the stage's red tile stays although the
  // snapshot says blue.
  expect(nextFloorView(view, snapshot({ remainingMs: 2100 }), 'sara', 9)).toBe(view);
  const next = nextFloorView(view, snapshot({ remainingMs: 1900, tiles: ['blue'] }), 'sara', 9);
  expect(next).toMatchObject({ receivedAt: 9, round: { remainingMs: 1900, tiles: ['red'] } });
  expect(nextFloorView(next, snapshot({ stage: 5, tiles: ['blue'] }), 'sara', 9).round.tiles).toEqual([
    'blue',
  ]);
});

// Each row holds a title, the snapshots in order, and the id the camera should follow, where null
// means the user himself. In stages the switch comes with the next stage number. In the survival
// phase it depends on time since the fall was first seen: 2900 ms is too early, 3000 ms is enough.
test.each<[string, ColorFloorSnapshotData[], string | null]>([
  ['nobody else while he plays', [snapshot({})], null],
  ['his own fall', [snapshot({}), snapshot({ phase: 'drop' }, ['sara'])], null],
  [
    'the first survivor from the next stage on',
    [snapshot({ phase: 'drop' }, ['sara']), snapshot({ stage: 5 }, ['sara', 'reza'])],
    'mina',
  ],
  [
    'his own fall between falling tiles',
    [
      snapshot({ phase: 'survival', elapsedMs: 7000 }, ['sara']),
      snapshot({ phase: 'survival', elapsedMs: 9900 }, ['sara']),
    ],
    null,
  ],
  [
    'a survivor three seconds later',
    [
      snapshot({ phase: 'survival', elapsedMs: 7000 }, ['sara']),
      snapshot({ phase: 'survival', elapsedMs: 10_000 }, ['sara']),
    ],
    'reza',
  ],
])('the camera shows %s', (_, snapshots, watched) => {
  expect(watchedPlayer(follow(...snapshots))).toBe(watched);
});

test('he moves until tiles drop, the match is decided, or he has fallen', () => {
  // A numeric `endedAtMs` marks a decided survival phase; null, as in the case before it, means
  // that play goes on.
  const decided = { phase: 'survival', elapsedMs: 9000, endedAtMs: 8900 } as const;
  const views = [
    null,
    follow(snapshot({ phase: 'preview' })),
    follow(snapshot({ phase: 'drop' })),
    follow(snapshot({ phase: 'survival', endedAtMs: null })),
    follow(snapshot(decided)),
    follow(snapshot({}, ['sara'])),
  ];
  expect(views.map(canMoveOn)).toEqual([false, true, false, true, false, false]);
});

test('only players win or lose', () => {
  const player = (id: string) => ({ id, userId: id, avatarUrl: null, seatIndex: 0, skinItemId: null });
  const state = {
    game: 'color_floor' as const,
    status: 'finished',
    players: [player('sara'), player('reza')],
    score: { sara: 1, reza: 0 },
  };
  // `mina` is not among the players and null is a user without an id, so neither gets an outcome.
  const outcomes = ['sara', 'reza', 'mina', null].map((id) => outcomeOf(state, id));
  expect(outcomes).toEqual(['won', 'lost', null, null]);
  expect(outcomeOf({ ...state, status: 'playing' }, 'sara')).toBeNull();
});
