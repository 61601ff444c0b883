/*
 * Tests the billiards simulation on the rack, on single steps with hand-placed balls, and on a
 * long series of random shots. `simOf` builds a state directly, so a case can choose positions and
 * velocities without a shot. `listSounds` advances one step and `playToRest` runs until nothing
 * moves; both change the state they are given.
 */
import { describe, expect, test } from 'vitest';
import { createRandom } from '../random.ts';
import {
  type BilliardsBall,
  type BilliardsSimState,
  billiardsBallRadius,
  billiardsTableHeight,
  billiardsTableWidth,
  createBilliardsRack,
  createBilliardsShot,
  stepBilliards,
} from './billiards.ts';

const ball = (number: number, x: number, y: number, vx = 0, vy = 0): BilliardsBall => ({
  number,
  x,
  y,
  vx,
  vy,
});
const simOf = (...balls: BilliardsBall[]): BilliardsSimState => ({ balls, pocketed: [], firstContact: null });

function listSounds(sim: BilliardsSimState): [string, number][] {
  const sounds: [string, number][] = [];
  stepBilliards(sim, (kind, speed) => sounds.push([kind, Math.round(speed)]));
  return sounds;
}

function playToRest(sim: BilliardsSimState): number {
  // Starts at 1 because the last call, which returns false, is a step too.
  let steps = 1;
  while (stepBilliards(sim)) {
    steps += 1;
    // 2400 steps are 20 seconds at 120 steps per second.
    if (steps > 2400) throw new Error('The balls never rest');
  }
  return steps;
}

test('the rack holds every ball once, apart from each other, the 8 inside', () => {
  const balls = createBilliardsRack();
  expect(balls.map(({ number }) => number).sort((a, b) => a - b)).toEqual(
    Array.from({ length: 16 }, (_ball, number) => number),
  );
  const sim = simOf(...balls);
  // The elements are evaluated in order, so the rack goes through two steps before it is compared
  // with a fresh one.
  expect([stepBilliards(sim), listSounds(sim)]).toEqual([false, []]);
  expect(sim.balls).toEqual(createBilliardsRack());
});

describe('one step', () => {
  test.each([
    [18, [3]],
    [18.01, []],
  ])('%s units from a pocket', (distance, pocketed) => {
    const sim = simOf(ball(3, distance, 280), ball(5, 100, 100));
    stepBilliards(sim);
    expect(sim.pocketed).toEqual(pocketed);
    expect(sim.balls.map(({ number }) => number)).toEqual(pocketed.length > 0 ? [5] : [3, 5]);
  });

  test('a dropped ball strikes nothing', () => {
    // The cue ball moves 60 / 120 = 0.5 to x = 17.5, within the pocket's 18. It is removed before
    // pairs are compared, so ball 1 stays untouched.
    const sim = simOf(ball(0, 17, 280, 60), ball(1, 30, 280));
    expect(listSounds(sim)).toEqual([['pocket', 60]]);
    expect(sim.firstContact).toBeNull();
  });

  test.each([
    ['toward the rail', -240, 206.4],
    ['away from it', 240, 206.4],
  ])('beyond a rail line and rolling %s', (_name, speed, after) => {
    const sim = simOf(ball(1, 5, 150, speed));
    expect(listSounds(sim)).toEqual([['rail', 240]]);
    // The rail leaves 0.86 * 240 = 206.4 in both cases, pointing inwards; friction then applies in
    // the same step.
    expect(Math.round(sim.balls[0]?.vx ?? 0)).toBe(Math.round(after * Math.exp(-1.55 / 120)));
  });

  test('balls on one point part along x', () => {
    const sim = simOf(ball(1, 140, 200), ball(2, 140, 200));
    stepBilliards(sim);
    expect(sim.balls.map(({ x }) => x)).toEqual([140 - billiardsBallRadius, 140 + billiardsBallRadius]);
  });

  test('overlapping balls that part make no sound and no contact', () => {
    const sim = simOf(ball(0, 140, 200, -60), ball(2, 155, 200, 60));
    expect(listSounds(sim)).toEqual([]);
    expect(sim.firstContact).toBeNull();
  });

  test('the first pair in list order is the first contact', () => {
    // The cue ball moves 5 down to y = 205, where both others are 17 away. Only the list order
    // decides between them.
    const sim = simOf(ball(0, 140, 200, 0, 600), ball(9, 148, 220), ball(4, 132, 220));
    stepBilliards(sim);
    expect(sim.firstContact).toBe(9);
  });

  test.each([
    [2.99, false],
    [3.01, true],
  ])('a ball at speed %s after friction rolls on: %s', (speed, rolls) => {
    // Dividing by the friction factor cancels the step's own friction, so the speed compared with
    // the limit of 3 is the one in the table.
    const sim = simOf(ball(1, 140, 200, speed / Math.exp(-1.55 / 120)));
    expect(stepBilliards(sim)).toBe(rolls);
  });
});

test('1,000 random shots rest on the table, drop balls, and end the same when repeated', () => {
  const random = createRandom(7);
  let balls = createBilliardsRack();
  let dropped = 0;
  for (let index = 0; index < 1000; index += 1) {
    const shot = { angle: random() * 2 * Math.PI, power: random() };
    const before = structuredClone(balls);
    const sim = createBilliardsShot(balls, shot);
    const steps = playToRest(sim);
    expect(balls).toEqual(before);
    const lost = sim.balls.filter(({ x, y }) => {
      const railDistance = Math.min(x, billiardsTableWidth - x, y, billiardsTableHeight - y);
      // The negated comparison also catches NaN coordinates, for which a plain `<=` would be
      // false.
      return !(railDistance > billiardsBallRadius - 1);
    });
    expect(lost).toEqual([]);
    if (index % 10 === 0) {
      const again = createBilliardsShot(before, shot);
      expect([playToRest(again), again]).toEqual([steps, sim]);
    }
    dropped += sim.pocketed.length;
    // Otherwise the next shot starts from where the balls came to rest.
    const isOver = sim.pocketed.includes(0) || sim.balls.length < 4;
    balls = isOver ? createBilliardsRack() : sim.balls;
  }
  expect(dropped).toBeGreaterThan(100);
});
