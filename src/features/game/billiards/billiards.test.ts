/*
 * Tests the parts of billiards that work without a canvas: replay timing, sounds and ball counts,
 * the geometry and power of a pull, and the labels of potted balls. Most cases start from
 * `stateAfter`, which simulates a shot to its end and wraps the result as a match state. The
 * replay then simulates the same shot again, driven by invented frame times, so nothing depends on
 * the real clock.
 */
import { describe, expect, it } from 'vitest';
import {
  type BilliardsState,
  billiardsPockets,
  createBilliardsRack,
  createBilliardsShot,
  stepBilliards,
} from '#rules/billiards/billiards.ts';
import { type BilliardsPocketAnimation, findFreeLane } from './drops.ts';
import { measurePull, movePull, startPull } from './pull.ts';
import { advanceBilliardsReplay, createBilliardsReplay, readReplayBalls } from './replay.ts';
import { listBallsInPlay } from './scene.ts';
import { billiardsPocketLabelColor, billiardsPullPower } from './table.ts';

/**
 * Almost straight up the table, since y grows downwards; the 0.03 radians turn it slightly to the
 * right.
 */
const shot = { angle: -Math.PI / 2 + 0.03, power: 1 };
const turnStartsAt = Date.parse('2026-01-01T12:00:00Z');
const unheard = { onStrike: () => {}, onSound: () => {}, onPocket: () => {} };

/**
 * Builds the state after a shot: `balls` holds the final places, while `lastShot.balls` holds
 * those before it, from which a replay must start.
 */
function stateAfter(shown = shot, balls = createBilliardsRack()): BilliardsState {
  const sim = createBilliardsShot(balls, shown);
  // Starts at 1 because the call that returns false is a step too: if the third call ends the
  // shot, the loop body ran twice and the count is 3.
  let steps = 1;
  while (stepBilliards(sim)) steps += 1;
  return {
    game: 'billiards',
    status: 'playing',
    players: ['solids', 'stripes'].map((id) => ({ id, userId: id, avatarUrl: null })),
    balls: sim.balls,
    lastShot: { ...shown, balls, steps },
    score: {},
    currentTurnUserId: 'stripes',
    turnStartedAt: new Date(turnStartsAt).toISOString(),
    turnDurationSeconds: 30,
    matchWinnerUserId: null,
  };
}

describe('the replay of a shot', () => {
  // Runs a fresh replay through frames given in milliseconds after the hit; a negative one falls
  // before it. `heard` is the number of steps whose sounds were already played.
  const play = (frames: number[], heard = 0) => {
    const state = stateAfter();
    const replay = createBilliardsReplay(state)!;
    const sounds: string[] = [];
    const listeners = {
      ...unheard,
      onStrike: () => sounds.push('strike'),
      onSound: (kind: string) => sounds.push(kind),
    };
    for (const now of frames) advanceBilliardsReplay(replay, replay.startsAt + now, heard, listeners);
    return { state, replay, sounds };
  };

  it('ends where the server has put the balls, whatever the frame rate, and exactly when the turn starts', () => {
    const even = Array.from({ length: 400 }, (_, index) => index * 16.7);
    // Even frames of 16.7 ms against three uneven ones: both lists must reach past the end of the
    // shot, or the final places could not match.
    for (const frames of [even, [1234, 5678.9, 6000]]) {
      const { replay, state } = play(frames);
      expect(replay.sim.balls).toEqual(state.balls);
    }
    // Without frames the replay is untouched, with no steps done, so the two calls below test the
    // boundary alone: 10 ms early a step is still missing, and at the turn's start none is.
    const { replay } = play([]);
    advanceBilliardsReplay(replay, turnStartsAt - 10, 0, unheard);
    expect(replay.stepsDone).toBeLessThan(replay.shot.steps);
    advanceBilliardsReplay(replay, turnStartsAt, 0, unheard);
    expect(replay.stepsDone).toBe(replay.shot.steps);
  });

  it('moves balls evenly although frames and steps do not coincide', () => {
    const { replay } = play([]);
    const places = [20, 36.7, 53.3, 70, 86.7, 103.3].map((now) => {
      advanceBilliardsReplay(replay, replay.startsAt + now, 0, unheard);
      return readReplayBalls(replay, replay.startsAt + now)[0]!.y;
    });
    // The ball moves up, so y falls and each difference is positive. Drawing whole steps only
    // would make some frames cover more steps than others and push the ratio over the limit.
    const ways = places.slice(1).map((y, index) => places[index]! - y);
    // Friction takes less than 3 % a frame.
    expect(Math.max(...ways) / Math.min(...ways)).toBeLessThan(1.12);
  });

  it('counts a ball only when it drops', () => {
    // The cue ball lies at x = 100 and ball 1 at x = 40 on the same height, so a shot at angle π
    // drives one straight into the other.
    const balls = [0, 1].map((number) => ({ number, x: 100 - 60 * number, y: 280, vx: 0, vy: 0 }));
    const state = stateAfter({ angle: Math.PI, power: 0.3 }, balls);
    const replay = createBilliardsReplay(state)!;
    const view = {
      state,
      replay,
      userId: null,
      isMyTurn: false,
      sounds: null,
      turnStartsAt,
      drawn: new Map(),
    };
    const counts: number[] = [];
    let droppedAt = 0;
    const onPocket = (at: number) => {
      // Keeps the time of the first drop only; later ones leave it as it is.
      droppedAt ||= at;
    };
    for (let now = replay.startsAt; now <= turnStartsAt; now += 10) {
      advanceBilliardsReplay(replay, now, 0, { ...unheard, onPocket });
      // Records a count only when it changes, so the list shows the sequence of counts and not one
      // entry for each frame.
      if (counts.at(-1) !== listBallsInPlay(view).length) counts.push(listBallsInPlay(view).length);
      if (droppedAt === 0) expect(listBallsInPlay(view)).toHaveLength(2);
    }
    expect(droppedAt).toBeGreaterThan(replay.startsAt);
    expect(counts).toEqual([2, state.balls.length]);
  });

  it('lets the cue be heard once, although many frames are shorter than a step', () => {
    for (const frames of [
      [3, 6, 9, 20],
      [-5, 0, 11, 28],
    ])
      expect(play(frames).sounds).toEqual(['strike']);
    // At 3 ms no step is due yet, and at 120 ms the limit of 100 ms for the strike has passed.
    expect(play([3, 120]).sounds).not.toContain('strike');
  });

  it('is silent about what is long past or was heard before', () => {
    const all = play(Array.from({ length: 400 }, (_, index) => index * 16)).sounds;
    expect(all.length).toBeGreaterThan(20);
    // One jump to 3000 ms runs all due steps at once, but only the latest 12 may sound.
    expect(play([3000]).sounds.length).toBeLessThan(all.length / 4);
    // With 400 steps marked as heard, even those latest ones stay silent.
    expect(play([3000], 400).sounds).toEqual([]);
  });
});

describe('a pull', () => {
  /** After the finger has passed these places, in pixels from where it went down. */
  const pullThrough = (...places: [x: number, y: number][]) =>
    measurePull(
      places.reduce(
        (pull, [x, y]) => movePull(pull, 200 + x, 500 + y),
        startPull({ pointerId: 1, startX: 200, startY: 500, scale: 1.5 }),
      ),
    );

  it('shoots exactly away from the finger, however it got there', () => {
    // The finger goes from 40 pixels below its start to 40 pixels left of it. Only the last place
    // counts: 40 pixels times scale 1.5 gives dx = 60 and dy = 0, so angle 0 and distance 60.
    const quarterCircle = Array.from({ length: 91 }, (_, degrees): [number, number] => {
      const angle = (degrees * Math.PI) / 180;
      return [-40 * Math.sin(angle), 40 * Math.cos(angle)];
    });
    const { angle, distance } = pullThrough(...quarterCircle);
    expect([angle, distance]).toEqual([expect.closeTo(0), expect.closeTo(60)]);
    expect(pullThrough([0, 40]).angle).toBeCloseTo(-Math.PI / 2);
  });

  it('is strongest from 110 units on', () => {
    expect([4.1, 55, 110, 200].map(billiardsPullPower)).toEqual([4.1 / 110, 0.5, 1, 1]);
  });
});

it('colours the label of a potted ball by the player for whom it counts', () => {
  const state = stateAfter();
  const [good, bad, neutral] = ['#86efac', '#fca5a5', '#fff7dc'];
  // The turn belongs to `stripes` here, and ball 0 is good for that player. Someone who is not
  // playing, or has no id, gets the neutral colour.
  const cases: [viewer: string | null, ball: number, color: string | undefined][] = [
    ['solids', 3, good],
    ['solids', 12, bad],
    ['stripes', 12, good],
    ['stripes', 0, good],
    ['solids', 8, bad],
    ['guest', 3, neutral],
    [null, 3, neutral],
  ];
  for (const [viewer, ball, color] of cases)
    expect(billiardsPocketLabelColor(state, viewer, ball)).toBe(color);
});

it('places labels at the same pocket side by side', () => {
  const [first, second] = billiardsPockets;
  const drop = (lane: number): BilliardsPocketAnimation => ({
    ball: createBilliardsRack()[1]!,
    pocket: first!,
    startedAt: 0,
    lane,
    color: '',
  });
  // Lanes 0 and 2 are taken at the first pocket, so the gap at 1 is filled before 3 is used. A
  // drop at another pocket takes no lane, which leaves 0 free.
  expect([findFreeLane([drop(0), drop(2)], first!), findFreeLane([drop(0)], second!)]).toEqual([1, 0]);
});
