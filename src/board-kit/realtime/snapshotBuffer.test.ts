/*
 * Checks the buffer between the network and the display: how it estimates the server's clock,
 * which snapshots it accepts, and what it shows between two of them. Times are chosen so that the
 * rendered moment can be worked out by hand: local time plus clock offset minus the game's lag.
 */
import { expect, test } from 'vitest';
import type { ArenaPlayerPose, CharacterSnapshot, VolleyballSnapshotData } from '#rules/records/realtime.ts';
import { SnapshotBuffer } from './snapshotBuffer.ts';

const match = { matchId: 'match', roomId: 'room' };
const pose = (traits: Partial<ArenaPlayerPose> = {}): ArenaPlayerPose => ({
  id: 'sara',
  x: 0,
  y: 0,
  z: 0,
  yaw: 0,
  motion: 'walk',
  ...traits,
});
const arena = (tick: number, serverTime: number, ...players: ArenaPlayerPose[]): CharacterSnapshot => ({
  ...match,
  gameSlug: 'arena_3d',
  tick,
  serverTime,
  data: { players, endsAt: 0 },
});

test('the clock follows the fastest snapshots and a new stream begins anew', () => {
  const buffer = new SnapshotBuffer();
  // The offset is server time minus local time, so a larger one means a faster delivery. 520 is
  // taken over at once, while the slower 480 lowers 500 by just 1.
  const offsets = [500, 480, 520].map((offset, index) => {
    expect(buffer.push(arena(index, 1000 + offset), 1000)).toBe(true);
    return buffer.clockOffset;
  });
  expect(offsets).toEqual([500, 499, 520]);
  // Tick 2 is already there, so its repetition is refused and changes nothing.
  expect(buffer.push(arena(2, 9000), 1000)).toBe(false);
  expect(buffer.frames).toHaveLength(3);
  buffer.reset();
  expect(buffer.sample(1000)).toBeNull();
  // After the reset a lower tick is welcome, and its offset of 100 counts in full instead of being
  // approached slowly from 520.
  expect(buffer.push(arena(1, 1100), 1000)).toBe(true);
  expect([buffer.clockOffset, buffer.streamGeneration]).toEqual([100, 1]);
});

test('how far in the past characters are shown depends on the game', () => {
  const lag = (snapshot: (tick: number) => CharacterSnapshot) => {
    const buffer = new SnapshotBuffer();
    // Each snapshot arrives at its own server time, which keeps the offset at 0 and makes the
    // difference below the pure lag.
    for (const tick of [0, 1]) buffer.push(snapshot(tick), snapshot(tick).serverTime);
    buffer.sample(5000);
    return 5000 - buffer.renderTime;
  };
  const round = { phase: 'move', stage: 1, target: 'red', remainingMs: 0, tiles: [] } as const;
  expect(lag((tick) => arena(tick, tick * 50))).toBe(100);
  // The ticks and times are the same as for the arena, so the longer lag doesn't come from the
  // arrivals.
  expect(
    lag((tick) => ({
      ...arena(tick, tick * 50),
      gameSlug: 'color_floor',
      data: { players: [], round: { ...round, tiles: [] } },
    })),
  ).toBe(312.5);
});

test.each([
  ['half way', pose(), pose({ x: 2, y: 1 }), { x: 1, y: 0.5, speed: 20 }],
  ['the short way round', pose({ yaw: 3 }), pose({ yaw: -3 }), { yaw: Math.PI }],
  ['put elsewhere', pose(), pose({ x: 4.1 }), { x: 0 }],
  ['back from a fall', pose({ motion: 'fall', y: -7 }), pose({ x: 1 }), { x: 0, y: -7 }],
  ['gone', pose(), pose({ id: 'reza', x: 1 }), { id: 'sara', x: 0 }],
])('between two snapshots: %s', (_name, from, to, shown) => {
  const buffer = new SnapshotBuffer();
  buffer.push(arena(0, 1000, from), 0);
  buffer.push(arena(2, 1100, to), 100);
  // The offset is 1000 and the lag 100, so local time 150 shows server time 1050, the middle of
  // the two snapshots. Two units in 100 ms give the speed of 20.
  const [first, ...others] = buffer.sample(150) ?? [];
  expect(others).toEqual([]);
  for (const [key, value] of Object.entries(shown)) {
    const is = Object.entries(first ?? {}).find(([name]) => name === key)?.[1];
    if (typeof value === 'number') expect(is).toBeCloseTo(value);
    else expect(is).toBe(value);
  }
  // At server time 1100 the second snapshot is shown as it is: whoever was held back is now in his
  // new place, and whoever is gone has disappeared.
  expect(buffer.sample(200)).toEqual([to]);
});

test('the ball does not fly to where the next point begins', () => {
  const volley = (tick: number, x: number, scoringSide: VolleyballSnapshotData['scoringSide']) =>
    ({
      ...arena(tick, 1000 + tick * 50),
      gameSlug: 'volleyball',
      data: {
        players: [],
        inputLagsMs: [],
        ball: { x, y: 1, z: 0 },
        points: [0, 0],
        scoringSide,
        sounds: [],
        endsAt: 0,
      },
    }) satisfies CharacterSnapshot;
  const buffer = new SnapshotBuffer();
  buffer.push(volley(0, 0, null), 0);
  buffer.push(volley(1, 1, null), 50);
  // The scoring side changes from null to 0 here, which marks the jump from 1 to 5 as no flight.
  buffer.push(volley(2, 5, 0), 100);
  // sampleBall takes no time of its own; it goes by the moment of the last sample call, so that
  // has to come first.
  buffer.sample(125);
  expect(buffer.sampleBall()?.x).toBeCloseTo(0.5);
  // Shows server time 1075, half way to the new point, where blending would give 3; the ball waits
  // at 1 instead.
  buffer.sample(175);
  expect(buffer.sampleBall()?.x).toBe(1);
  buffer.sample(200);
  expect(buffer.sampleBall()?.x).toBe(5);
});
