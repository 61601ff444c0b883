/*
 * Tests the runner game on three levels: single hits of a beam, a player on a slow line, and whole
 * matches. The matches run on a made-up clock: `play` moves a world forward tick by tick until it
 * ends, and its callback hands in the players' actions just before each tick. Times inside the
 * tests count from the start of the run, so `startsAt` is added wherever the world is addressed.
 */
import { describe, expect, it } from 'vitest';
import { waveBeams, waveTime } from '#rules/laser-runner/course.ts';
import { createRunner } from '#rules/laser-runner/runner.ts';
import { createRandom } from '#rules/random.ts';
import type { LaserRunnerRunner, LaserRunnerSnapshotData, RunnerAction } from '#rules/records/realtime.ts';
import type { World } from '../../realtime/game.ts';
import { plainSeat } from '../plainSeat.ts';
import { isHit } from './collision.ts';
import { laserRunner } from './laserRunner.ts';

const tickMs = 1000 / 12;
const startsAt = 1_000_000;

function begin(ids: string[], seed = 1) {
  const random = createRandom(seed);
  const players = ids.map(plainSeat);
  const state = laserRunner.create({ players, ownerId: 'sara', settings: {}, random });
  // The world is made 3 seconds before the start, which is where `play` begins to count.
  return laserRunner.begin({ state, settings: {}, now: startsAt - 3000, startsAt, random });
}

const read = (world: World) => world.snapshot().data as LaserRunnerSnapshotData;

/** Lets time pass until the match ends; returns the time since the start in milliseconds. */
function play(world: World, everyTick: (time: number) => void = () => {}): number {
  let time = -3000;
  // The limit keeps a match that never ends from blocking the tests; the time returned then shows
  // it.
  for (; !world.ending() && time < 600_000; time += tickMs) {
    everyTick(time);
    world.tick({ now: startsAt + time, seconds: tickMs / 1000 });
  }
  return time;
}

describe('a runner of average height', () => {
  // `age` is how long ago the pose began, in milliseconds, seen from time 1000 at which all cases
  // are judged.
  const pose = (pose: LaserRunnerRunner['pose'], age: number) => ({ pose, posedAt: 1000 - age });
  // In the middle of the lane and without spin, so its angle does not depend on the time.
  const middle = { x: 0, spin: 0, angle: 0, length: 1.64 };
  const low = [{ ...middle, y: 0.55 }];
  const high = [{ ...middle, y: 1.05 }];
  // Reaches from the ground to 2.5, so no pose helps and only another lane does.
  const upright = [{ ...middle, y: 1.25, length: 2.5, angle: Math.PI / 2 }];
  // At the edge of the runner's box, widened by the beam's radius to 0.2875, the beam is at 1 -
  // 0.2875 * tan(0.84), about 0.68. A slider reaches 0.72 + 0.0375 = 0.7575 and is hit; somebody
  // lying reaches 0.4575 and is not.
  const slanting = [{ ...middle, y: 1, length: 1.75, angle: 0.84 }];

  it.each<[string, Partial<LaserRunnerRunner>, typeof low, boolean]>([
    ['runs into a low beam', {}, low, true],
    ['jumps over a low beam', pose('jump', 200), low, false],
    ['jumps too late', pose('jump', 60), low, true],
    ['has landed too early', pose('jump', 720), low, true],
    ['does not slide under a low beam', pose('slide', 300), low, true],
    ['lies under a low beam', pose('prone', 900), low, false],
    ['slides under a high beam', pose('slide', 5), high, false],
    ['jumps over a high beam', pose('jump', 380), high, false],
    ['cannot pass an upright beam', pose('jump', 380), upright, true],
    ['lies under a slanting beam', pose('prone', 300), slanting, false],
    ['does not slide under it', pose('slide', 300), slanting, true],
    ['leaves the lane', { lane: 1, movedAt: 800 }, upright, false],
    ['leaves the lane too late', { lane: 1, movedAt: 990 }, upright, true],
  ])('%s', (_, traits, beams, expected) => {
    // The traits replace fields of a fresh runner, so an empty object means one who simply runs.
    expect(isHit({ ...createRunner('sara', 0), ...traits }, beams, 1000)).toBe(expected);
  });
});

/**
 * A player whose actions need `delay` to arrive, and whose page is `late` behind the server. On his screen he always
 * changes to the free lane at the last moment.
 */
function playLate(delay: number, late: number, hasty: number) {
  const world = begin(['sara', 'reza']);
  const { seed } = read(world);
  // `at` is when he acted on his own screen, `arrival` when the server hears of it.
  const sent: { arrival: number; action: RunnerAction['action']; at: number }[] = [];
  let [lane, seq] = [0, 0];
  for (let wave = 0; wave < 60; wave += 1) {
    // The sign of a beam's position serves as the number of the lane it blocks: -1, 0 or 1.
    const blocked = waveBeams(seed, wave, 0).map(({ x }) => Math.sign(x));
    const free = [-1, 0, 1].find((place) => !blocked.includes(place)) ?? 0;
    const steps = Math.abs(free - lane);
    for (let step = 0; step < steps; step += 1) {
      // The last change comes `hasty` before the wave and earlier ones 160 ms apart. From lane -1
      // to 1 with a `hasty` of 160 that makes 320 and 160 ms before it.
      const at = waveTime(wave) - hasty - (steps - 1 - step) * 160;
      // With a delay of 400 and a page 125 late, a change made 160 ms before the wave arrives 365
      // ms after it, so the server must judge by `at`.
      sent.push({ arrival: at + late + delay, action: free < lane ? 'left' : 'right', at });
    }
    lane = free;
  }
  // The other one is led past all waves by an oracle without delay.
  const other: typeof sent = [];
  // He has to stay alive, since the match could otherwise end before the other player's waves are
  // counted.
  let otherLane = 0;
  for (let wave = 0; wave < 60; wave += 1) {
    const blocked = waveBeams(seed, wave, 1).map(({ x }) => Math.sign(x));
    const free = [-1, 0, 1].find((place) => !blocked.includes(place)) ?? 0;
    for (let step = Math.abs(free - otherLane); step > 0; step -= 1) {
      const at = waveTime(wave) - 200 * step;
      other.push({ arrival: at, action: free < otherLane ? 'left' : 'right', at });
    }
    otherLane = free;
  }
  let survived = 0;
  play(world, (time) => {
    for (const [id, line] of [
      ['sara', sent],
      ['reza', other],
    ] as const) {
      // Both lists are in order of arrival, so it is enough to look at the first entry. A tick may
      // take several.
      while (line[0] && line[0].arrival <= time) {
        const { action, arrival, at } = line.shift()!;
        seq += 1;
        const input = { seq, moveX: 0, moveZ: 0, jumps: false, action: { action, at: startsAt + at } };
        world.input(id, input, startsAt + arrival);
      }
    }
    // `survived` is also the number of the next wave to count. The 500 ms leave time for the
    // slowest dodge above, which arrives 365 ms after its wave.
    if (read(world).players[0]?.alive && time > waveTime(survived) + 500) survived += 1;
  });
  return survived;
}

it('what a player dodged on his screen does not hit him, on a fast line and on a slow one', () => {
  for (const [delay, late] of [
    [0, 0],
    [400, 0],
    [400, 125],
    [250, -40],
  ] as const) {
    // Moves are planned for 60 waves. He may be lucky at later ones without moving, so the count
    // can be higher.
    expect(playLate(delay, late, 160)).toBeGreaterThanOrEqual(60);
  }
  // The server does judge: who is late on his own screen falls.
  expect(playLate(0, 0, 20)).toBeLessThan(5);
});

it('bots come to an end within three minutes, mostly with one winner', () => {
  const ids = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'];
  const lengths: number[] = [];
  let won = 0;
  for (let seed = 0; seed < 100; seed += 1) {
    const world = begin(ids, seed);
    let seq = 0;
    const length = play(world, (time) => {
      for (const id of ids) {
        const wish = world.steer(id, 'hard');
        // Rises even when the bot wants nothing, so the sequence has gaps but never repeats.
        seq += 1;
        if (wish) world.input(id, { seq, moveX: 0, moveZ: 0, jumps: false, ...wish }, startsAt + time);
      }
    });
    lengths.push(length);
    // A match whose last runners fall together adds nothing, hence more than 50 of 100 and not
    // all.
    won += world.ending()?.winners.length ?? 0;
  }
  expect(Math.max(...lengths)).toBeLessThan(180_000);
  expect(Math.min(...lengths)).toBeGreaterThan(10_000);
  expect(won).toBeGreaterThan(50);
});

it('nobody wins when the last ones fall together, and only who fell before has lost', () => {
  const endings = new Set<string>();
  for (let seed = 0; seed < 20; seed += 1) {
    const world = begin(['sara', 'reza', 'mina'], seed);
    // She leaves before the start, so she is out first and must come last among the losers.
    world.leave('mina');
    expect(world.ending()).toBeNull();
    // They stand still, so each falls at the first wave that blocks the middle of his track.
    play(world);
    const { losers, shown, winners } = world.ending() ?? {};
    const [survivor] = read(world).players.filter(({ alive }) => alive);
    expect(winners).toEqual(survivor ? [survivor.id] : []);
    expect(losers?.at(-1)).toBe('mina');
    expect(shown).toEqual({ matchWinnerUserId: survivor?.id ?? null });
    // Two who fall together are neither winners nor losers, which leaves only mina: '0 won, 1
    // lost'. The 20 seeds must bring about both endings.
    endings.add(`${winners?.length} won, ${losers?.length} lost`);
  }
  expect([...endings].sort()).toEqual(['0 won, 1 lost', '1 won, 2 lost']);
});
