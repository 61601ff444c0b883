/*
 * Checks which positions the arena believes, for pages that claim a pose and for bots that are
 * steered. Some tests offer poses straight to a ClaimedPose and look at the one it keeps. Others
 * run a whole world, tick by tick: input first, then the tick, then the snapshot with what the
 * players get to see. Time is passed in as plain numbers, so no test waits for a real clock.
 */
import { expect, test } from 'vitest';
import { integrateArenaPose } from '#rules/arenaMotion.ts';
import { createRandom } from '#rules/random.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaRunSpeed, arenaSpawnPose } from '#rules/sharedCharacter.ts';
import { plainSeat } from '../plainSeat.ts';
import { arena3d } from './arena3d.ts';
import { ClaimedPose } from './claimedPose.ts';

const spawn: ArenaPlayerPose = { id: 'sara', ...arenaSpawnPose(0, 2) };
const tickMs = 50;

/** The pose that the server has after these claims, one a tick. */
function claim(...poses: Partial<ArenaPlayerPose>[]) {
  const place = new ClaimedPose(spawn, 0);
  // The clock starts at 0 and the first claim comes at 50 ms, so it is judged by what one tick of
  // movement allows. Fields that a claim leaves out are those of the spawn pose.
  for (const [tick, pose] of poses.entries()) place.offer({ ...spawn, ...pose }, (tick + 1) * tickMs);
  return place.pose;
}

test('an honest page is believed, over the edge and back', () => {
  const place = new ClaimedPose(spawn, 0);
  let pose = spawn;
  let now = 0;
  const motions = new Set<string>();
  // From the start to the edge and down takes about six seconds.
  for (let frame = 0; frame < 600; frame += 1) {
    now += 1000 / 60;
    // Half a second of standing gives "idle", then the page runs towards +z. Below the floor it
    // steers no more.
    const move = pose.y < 0 || now < 500 ? undefined : { x: 0, z: 1 };
    pose = integrateArenaPose(pose, spawn, move, 1 / 60, false);
    // Every third message is lost.
    if (frame % 3 !== 0 || frame % 9 === 0) continue;
    place.offer(pose, now);
    // Holds for each message that arrives, also after a lost one, when 100 ms instead of 50 lie
    // between two poses.
    expect(place.pose).toMatchObject({ x: pose.x, y: pose.y, z: pose.z, motion: pose.motion });
    motions.add(place.pose.motion);
  }
  expect([...motions].sort()).toEqual(['fall', 'idle', 'walk']);
});

// Each is a single claim, so the patience for a page that insists plays no part. The first lies on
// the platform and fails only for its distance; the others already contradict the rules for
// height, motion or edge.
test.each<[string, Partial<ArenaPlayerPose>]>([
  ['runs too fast', { x: 2, motion: 'walk' }],
  ['flies', { y: 1 }],
  ['sinks into the floor', { y: -1 }],
  ['falls through the floor', { y: -1, motion: 'fall' }],
  ['walks on air', { z: 11.1, motion: 'walk' }],
])('nobody %s', (_, pose) => {
  expect(claim(pose)).toEqual(spawn);
});

test('a claimed speed does not exceed the possible one', () => {
  // The step itself is possible: 0.1 units in 50 ms are 2 units a second. Only the claimed speed
  // is absurd.
  expect(claim({ x: 0.1, motion: 'walk', speed: 1000, vx: 1000 }).speed).toBeLessThan(3);
});

test('a page that insists on another place for a second gets it, on the platform', () => {
  const far = Array.from({ length: 30 }, () => ({ x: 40, z: -2, motion: 'walk' }) as const);
  // Refusals count from the first claim at 50 ms. The fifteenth comes at 750 ms, after 700 ms of
  // patience, so nothing has moved yet.
  expect(claim(...far.slice(0, 15))).toEqual(spawn);
  // At 1050 ms the full second is over: x is cut from 40 to 15, the edge, and he stands idle. The
  // claims after that are refused again, but end before another second has passed.
  expect(claim(...far)).toMatchObject({ x: 15, y: 0, z: -2, motion: 'idle' });
});

/** Plays with one person, whose page sends what `claimAt` returns; null while his line is dead. */
function playAlone(claimAt: (now: number) => ArenaPlayerPose | null, endMs: number) {
  // Sara sits first of two, so that her spawn point is the one in `spawn`.
  const players = ['sara', 'reza'].map(plainSeat);
  const setup = { settings: {}, random: createRandom(1) };
  const state = arena3d.create({ ...setup, players, ownerId: 'sara' });
  const world = arena3d.begin({ ...setup, state, now: 0, startsAt: 0 });
  const resting = { seq: 1, moveX: 0, moveZ: 0, jumps: false };
  const served: ArenaPlayerPose[] = [];
  for (let now = tickMs; now <= endMs; now += tickMs) {
    const pose = claimAt(now);
    // The line counts as silent only once the pose of 250 ms ago was missing too. In between the
    // world gets no input at all, as with messages that are merely late.
    const isSilent = !pose && !claimAt(now - 250);
    if (pose) world.input('sara', { ...resting, pose });
    else if (isSilent) world.input('sara', resting);
    world.tick({ now, seconds: tickMs / 1000 });
    served.push(...world.snapshot().data.players.filter(({ id }) => id === 'sara'));
  }
  return served;
}

test('who runs on over a dead line stands for the others, then is at once where his page has him', () => {
  const runTo = (now: number): ArenaPlayerPose => ({
    ...spawn,
    x: (now / 1000) * arenaRunSpeed,
    speed: arenaRunSpeed,
    motion: 'walk',
  });
  // Poses are missing from 1050 to 1950 ms, and from 1300 ms on the resting input stands in for
  // them.
  const served = playAlone((now) => (now > 1000 && now < 2000 ? null : runTo(now)), 2000);
  // The tick at 1950 ms: still where the last pose, at 1000 ms, had put him.
  expect(served.at(-2)).toMatchObject({ x: expect.closeTo(arenaRunSpeed), motion: 'idle', speed: 0 });
  expect(served.at(-1)).toMatchObject({ x: expect.closeTo(2 * arenaRunSpeed), motion: 'walk' });
});

test('who falls when his line dies falls on and comes back', () => {
  const place = new ClaimedPose(spawn, 0);
  // Just beyond the edge, where a falling pose is legal.
  place.offer({ ...spawn, z: 11.01, speed: arenaRunSpeed, motion: 'fall' }, 5000);
  const heights = Array.from({ length: 30 }, (_, tick) => {
    // No move is given, yet he must not rest in mid-air: a falling pose is integrated further
    // until it is back at the spawn point.
    place.walk({ x: 0, z: 0 }, 5000 + tick * tickMs, tickMs / 1000);
    return place.pose.y;
  });
  expect(Math.min(...heights)).toBeLessThan(-7);
  expect(place.pose).toMatchObject({ x: spawn.x, y: 0, z: spawn.z, motion: 'idle' });
});

test('bots stroll, rest, sometimes fall, and come back; time ends it without winners', () => {
  const ids = ['one', 'two'];
  const players = ids.map(plainSeat);
  const random = createRandom(4);
  const settings = {};
  const state = arena3d.create({ players, ownerId: 'one', settings, random });
  const world = arena3d.begin({ state, settings, now: 0, startsAt: 0, random });
  const counts = { idle: 0, walk: 0, fall: 0 };
  const landings = new Set<string>();
  // Just under twenty minutes of play at 20 ticks a second.
  for (let tick = 1; tick < 20 * 60 * 20; tick += 1) {
    const now = tick * tickMs;
    // What `steer` returns overrides the resting input; an empty answer leaves the bot standing.
    for (const id of ids) world.input(id, { seq: 1, moveX: 0, moveZ: 0, jumps: false, ...world.steer(id) });
    world.tick({ now, seconds: tickMs / 1000 });
    for (const { id, motion, y } of world.snapshot().data.players) {
      counts[motion] += 1;
      if (motion !== 'fall' && counts.fall > 0) landings.add(id);
      expect(y).toBeGreaterThan(-9);
    }
  }
  expect(counts.walk).toBeGreaterThan(counts.idle);
  expect(counts.idle).toBeGreaterThan(counts.fall);
  expect(landings).toEqual(new Set(ids));
  expect(world.ending()).toBeNull();
  expect(world.onTimeLimit()).toEqual({ winners: [], losers: [], shown: { score: { one: 0, two: 0 } } });
  world.leave('two');
  // One player left is too few, so the world ends by itself.
  expect(world.ending()).toMatchObject({ winners: [], losers: [] });
});
