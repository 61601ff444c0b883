/*
 * Checks shots, goals, impacts and the clearing of goal boxes through small hand-made scenes, then
 * formations and a long random match. Most scenes come from a helper that starts a real shot and
 * removes the shooter, so that only the bodies under test remain. They are then stepped until the
 * simulation reports its end, and the final state is compared.
 */
import { describe, expect, test } from 'vitest';
import { createRandom } from '../random.ts';
import { collideDiscBall, collideDiscs } from './collisions.ts';
import type { FootballBody, FootballDisc, FootballSide } from './football.ts';
import { isKickoffAfter } from './football.ts';
import { createFootballKickoff, footballFormationIds } from './formations.ts';
import type { FootballImpactEvent } from './impacts.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballGoalDepth,
  footballMaxShotSpeed,
  footballMinShotSpeed,
  footballMouthLeft,
  footballPitchHeight,
  footballPitchWidth,
} from './pitch.ts';
import {
  advanceFootballSim,
  createFootballShot,
  type FootballShot,
  type FootballSimState,
  stepFootballSim,
} from './simulation.ts';

const centreX = footballPitchWidth / 2;
const centreY = footballPitchHeight / 2;
const restingBall: FootballBody = { x: centreX, y: centreY, vx: 0, vy: 0 };

const disc = (side: FootballSide, num: number, x: number, y: number, vx = 0, vy = 0): FootballDisc => ({
  id: `${side}-${num}`,
  side,
  num,
  x,
  y,
  vx,
  vy,
});

/**
 * A refused shot comes back as null; throwing here makes a badly built scene fail at once instead
 * of further on.
 */
function shoot(discs: FootballDisc[], ball: FootballBody, shot: FootballShot): FootballSimState {
  const sim = createFootballShot(discs, ball, shot, null);
  if (!sim) throw new Error('No shot');
  return sim;
}

/** A simulation in which only the given bodies move. */
function simOf(discs: FootballDisc[], ball: FootballBody): FootballSimState {
  // A simulation can only begin with a shot, so an extra disc takes one at power 0. Its number 9
  // keeps its id apart from those in the scenes.
  const sim = shoot([...discs, disc('home', 9, 60, centreY)], ball, {
    side: 'home',
    discNum: 9,
    dirX: 1,
    dirY: 0,
    power: 0,
  });
  // The shooter was added last, so this removes it and leaves the discs of the scene.
  sim.discs.pop();
  return sim;
}

/**
 * Counts the steps as well, so that tests can compare how long a shot lasts. The limit turns an
 * endless simulation into a failure instead of a hang.
 */
function playToEnd(sim: FootballSimState): number {
  let steps = 0;
  while (!sim.done) {
    stepFootballSim(sim);
    steps += 1;
    if (steps > 720) throw new Error('The shot never ends');
  }
  return steps;
}

describe('a shot', () => {
  const discs = [disc('home', 1, 100, 400)];
  // A direction of length 3 shows that only the direction counts, not the length.
  const shot = { side: 'home', discNum: 1, dirX: 0, dirY: -3, power: 0.5 } as const;

  // Each change spoils one thing in a shot that is otherwise valid; with dirX already 0, a dirY of
  // 0 leaves no direction.
  test.each([
    ['no direction', { dirY: 0 }],
    ['a direction that is no number', { dirX: Number.NaN }],
    ['no such disc', { discNum: 2 }],
    ["the other side's disc", { side: 'away' as const }],
  ])('is refused for %s', (_name, change) => {
    expect(createFootballShot(discs, restingBall, { ...shot, ...change }, null)).toBeNull();
  });

  // Power outside 0 to 1 is held at the nearest end, so 1.5 is as fast as 1.
  test.each([
    [1.5, footballMaxShotSpeed],
    [-1, footballMinShotSpeed],
  ])('power %s gives speed %s', (power, speed) => {
    expect(shoot(discs, restingBall, { ...shot, power }).discs[0]).toMatchObject({ vx: 0, vy: -speed });
    // The disc passed in must keep its speed of 0, since the cases share it.
    expect(discs[0]?.vy).toBe(0);
  });

  test('time is taken in bounds', () => {
    const sim = simOf([], restingBall);
    // One call counts for at most 0.05 seconds, and a negative time counts for nothing.
    advanceFootballSim(sim, 0.2);
    expect(sim.shotClock).toBe(0.05);
    advanceFootballSim(sim, -1);
    expect(sim.shotClock).toBe(0.05);
  });

  // Nothing moves here, so the quiet steps are counted from the first one.
  test('ends after the fifteenth quiet step', () => {
    expect(playToEnd(simOf([], restingBall))).toBe(15);
  });
});

describe('goals', () => {
  test.each([
    ['top', 40, -600, 'home'],
    ['bottom', footballPitchHeight - 40, 600, 'away'],
  ])('at the %s, and everything stops', (_name, y, vy, side) => {
    // The moving disc far from the goal shows that a goal stops the other bodies too.
    const sim = simOf([disc('away', 1, 100, 300, 50, 0)], { x: centreX, y, vx: 0, vy });
    playToEnd(sim);
    expect(sim.scoredSide).toBe(side);
    expect([sim.ball, ...sim.discs].every(({ vx, vy: speed }) => vx === 0 && speed === 0)).toBe(true);
    // The ball must come to rest within the depth of the net.
    expect(sim.ball.y).toBeGreaterThan(-footballGoalDepth);
    expect(sim.ball.y).toBeLessThan(footballPitchHeight + footballGoalDepth);
  });

  test('not beside the posts', () => {
    // The ball starts 15 units outside the mouth and flies straight at the goal line, which must
    // throw it back.
    const sim = simOf([], { x: footballMouthLeft - 15, y: 60, vx: 0, vy: -400 });
    playToEnd(sim);
    expect(sim.scoredSide).toBeNull();
    expect(sim.ball.y).toBeGreaterThanOrEqual(footballBallRadius);
  });

  test('the ball is heard at a post but keeps its path', () => {
    // Close enough inside the mouth to brush the post, yet still on its way in.
    const sim = simOf([], { x: footballMouthLeft + 8, y: 30, vx: 0, vy: -400 });
    const kinds = new Set<string>();
    while (!sim.done) {
      stepFootballSim(sim);
      // Emptying the list after each step keeps an event from being read twice.
      for (const event of sim.sfx.splice(0)) kinds.add(event.kind);
      // An exact comparison: the slightest push sideways before the goal line fails the test.
      if (sim.ball.y > footballBallRadius) expect(sim.ball.x).toBe(footballMouthLeft + 8);
    }
    expect(kinds).toEqual(new Set(['post']));
    expect(sim.scoredSide).toBe('home');
  });

  // The empty object stands for a shot that ended without a goal or a foul.
  test.each([
    [null, true],
    [{ scoredSide: 'home' as const }, true],
    [{ foul: 'kickoff_goal' as const }, true],
    [{}, false],
  ])('after %o the next shot is a kickoff: %s', (lastShot, expected) => {
    expect(isKickoffAfter(lastShot)).toBe(expected);
  });
});

describe('impacts', () => {
  test('a head-on clash points at the disc that sorts first, and exchanges the speeds', () => {
    // Equal speeds leave the choice of striker to the ids, and "away-1" sorts before "home-1".
    const a = disc('away', 1, 100, 100, 100, 0);
    const b = disc('home', 1, 100 + 2 * footballDiscRadius - 1, 100, -100, 0);
    const events: FootballImpactEvent[] = [];
    collideDiscs(a, b, { events });
    expect(events).toMatchObject([{ kind: 'clack', impact: 200, nx: -1, slideSpeed: 0 }]);
    // Of the closing speed of 200, 98% is exchanged: 100 - 196 = -96. Rounding hides
    // floating-point noise.
    expect([a.vx, b.vx].map(Math.round)).toEqual([-96, 96]);
  });

  // Each pair sits just below and exactly on the threshold for its kind, which itself is heard.
  // The other body rests in the line of travel, so the striker's speed is the whole impact.
  test.each([
    ['kick', 11.9, 0],
    ['kick', 12, 1],
    ['clack', 27.9, 0],
    ['clack', 28, 1],
  ])('a %s of %s is heard %s times', (kind, speed, count) => {
    const events: FootballImpactEvent[] = [];
    const striker = disc('home', 1, 100, 100, speed, 0);
    if (kind === 'kick') {
      const ball = { x: 130, y: 100, vx: 0, vy: 0 };
      // The touch counts even when the kick is too soft to be heard.
      expect(collideDiscBall(striker, ball, 'home', { events })).toBe(true);
    } else {
      collideDiscs(striker, disc('home', 2, 141, 100), { events });
    }
    expect(events).toHaveLength(count);
  });

  test('only a disc of the shooting side touches for it', () => {
    const ball = { x: 130, y: 100, vx: 0, vy: 0 };
    // The disc does strike the ball; false only means that the hit is not one for the shooting
    // side.
    expect(collideDiscBall(disc('away', 1, 100, 100, 50, 0), ball, 'home', {})).toBe(false);
  });

  test('a grazing hit turns both discs alike', () => {
    const spins: [string, number][] = [];
    // The first disc moves 80 units per second across the line of centres, and friction turns that
    // slide into spin.
    collideDiscs(disc('home', 1, 100, 100, 100, 80), disc('home', 2, 141, 100), {
      onDiscSpin: (id, change) => spins.push([id, change]),
    });
    expect(spins.map(([id]) => id)).toEqual(['home-1', 'home-2']);
    // Same size and same sign, as both rims are dragged at one point in opposite directions.
    expect(spins[0]?.[1]).toBe(spins[1]?.[1]);
    expect(spins[0]?.[1]).not.toBe(0);
  });
});

describe('discs in a goal box', () => {
  test('slide out to their row', () => {
    const sim = simOf([disc('home', 1, centreX, -5)], restingBall);
    playToEnd(sim);
    // The row lies 2 units inside the place where a disc would touch the goal line.
    expect(sim.discs[0]).toMatchObject({ x: centreX, y: footballDiscRadius + 2, vx: 0, vy: 0 });
  });

  test('pass beside a ball that lies in their way', () => {
    const ball = { x: centreX, y: 30, vx: 0, vy: 0 };
    // The disc starts 5 units left of the ball's centre, so it has to pass on the left.
    const sim = simOf([disc('home', 1, centreX - 5, -8)], ball);
    playToEnd(sim);
    const [moved] = sim.discs;
    expect(moved?.x).toBeLessThan(centreX - footballDiscRadius);
    // Strictly more than touching, because the detour leaves one extra unit.
    expect(Math.hypot((moved?.x ?? 0) - sim.ball.x, (moved?.y ?? 0) - sim.ball.y)).toBeGreaterThan(
      footballDiscRadius + footballBallRadius,
    );
    expect(sim.ball).toEqual(ball);
  });
});

test('every formation stands apart in its own half', () => {
  for (const id of footballFormationIds) {
    // Both sides take the same formation, which also tests the mirrored one.
    const { discs } = createFootballKickoff(id, id);
    expect(discs).toHaveLength(10);
    for (const [index, a] of discs.entries()) {
      // Turning the away side round lets one bound serve both; it also keeps discs clear of the
      // ball on the centre spot.
      expect(a.side === 'home' ? a.y : footballPitchHeight - a.y).toBeGreaterThan(
        centreY + footballDiscRadius + footballBallRadius,
      );
      for (const b of discs.slice(index + 1)) {
        expect(Math.hypot(a.x - b.x, a.y - b.y)).toBeGreaterThan(2 * footballDiscRadius);
      }
    }
  }
});

test('1,000 random shots rest on the pitch, score at both ends, and end the same when repeated', () => {
  // A fixed seed makes each run play the same match, so a failure can be repeated.
  const random = createRandom(3);
  let bodies = createFootballKickoff('2-2', '1-3');
  const goals = { home: 0, away: 0 };
  for (let index = 0; index < 1000; index += 1) {
    const side = index % 2 === 0 ? 'home' : 'away';
    const discNum = 1 + Math.floor(random() * 5);
    const shooter = bodies.discs.find((candidate) => candidate.side === side && candidate.num === discNum);
    if (!shooter) throw new Error('A disc was lost');
    // Aimed at the ball with an error of up to 30 units on each axis, so that many shots hit and
    // some miss.
    const shot = {
      side,
      discNum,
      dirX: bodies.ball.x - shooter.x + 60 * (random() - 0.5),
      dirY: bodies.ball.y - shooter.y + 60 * (random() - 0.5),
      power: random(),
    } as const;
    // Copied before the shot, so that the replay starts from the same bodies whatever the first
    // run does to them.
    const before = structuredClone({ discs: bodies.discs, ball: bodies.ball });
    const sim = shoot(bodies.discs, bodies.ball, shot);
    const steps = playToEnd(sim);
    // Every tenth shot is replayed; both the number of steps and the complete final state must
    // agree.
    if (index % 10 === 0) {
      const again = shoot(before.discs, before.ball, shot);
      expect([playToEnd(again), again]).toEqual([steps, sim]);
    }
    if (sim.scoredSide) {
      goals[sim.scoredSide] += 1;
      // After a goal the ball lies in the net, so the checks on positions are skipped and play
      // starts afresh.
      bodies = createFootballKickoff('1-2-1', '3-1-defensive');
      continue;
    }
    // 0.01 allows for rounding when a disc rests against a wall.
    for (const { x, y } of sim.discs) {
      expect(Math.min(x, footballPitchWidth - x)).toBeGreaterThan(footballDiscRadius - 0.01);
      expect(Math.min(y, footballPitchHeight - y)).toBeGreaterThan(footballDiscRadius - 0.01);
    }
    expect(Math.min(sim.ball.x, footballPitchWidth - sim.ball.x)).toBeGreaterThan(footballBallRadius - 0.01);
    // In the goal mouth the ball may rest up to one radius past the line without having scored.
    expect(Math.min(sim.ball.y, footballPitchHeight - sim.ball.y)).toBeGreaterThanOrEqual(
      -footballBallRadius,
    );
    // The next shot starts where this one ended, so the bodies reach positions no hand-made scene
    // would have.
    bodies = sim;
  }
  // Guards the test itself: without goals at both ends it would say little about them.
  expect(Math.min(goals.home, goals.away)).toBeGreaterThan(5);
});
