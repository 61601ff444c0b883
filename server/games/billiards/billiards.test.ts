/*
 * Plays single shots on hand-placed tables through the billiards module and checks the turn, the
 * score, the replay data and the winner; at the end bots play whole matches. The table cases reuse
 * one begun match with its balls replaced, so that nothing but the table and the shot differs. In
 * it "ann" is on turn and owns the balls below 8, "bob" those above.
 */
import { expect, test } from 'vitest';
import type { BilliardsBall, BilliardsState } from '#rules/billiards/billiards.ts';
import { createRandom } from '#rules/random.ts';
import { beginMatch, botPlayer, playMatch } from '../selfPlay.ts';
import { billiards } from './billiards.ts';

const random = createRandom(1);
const begun = beginMatch(billiards, 2, random);
const ball = (number: number, x: number, y: number): BilliardsBall => ({ number, x, y, vx: 0, vy: 0 });
const shoot = (state: BilliardsState, payload: object, userId = 'ann', now = 0) =>
  billiards.apply(state, userId, { type: 'billiards:shoot', payload }, { now, random });

/** The cue ball in front of the left middle pocket. */
const cue = ball(0, 100, 280);
/**
 * One ball of each player. With both left the score is 7 - 1 = 6 each, and the black ball is not
 * yet legal for either.
 */
const far = [ball(5, 60, 60), ball(12, 220, 60)];
const left = { angle: Math.PI, power: 0.3 };

test.each<[string, balls: BilliardsBall[], shot: object, next: string, score: [number, number]]>([
  [
    'an own ball is pocketed: it goes on',
    [cue, ball(3, 30, 280), ...far, ball(8, 220, 500)],
    left,
    'ann',
    [6, 6],
  ],
  [
    'none is pocketed',
    [cue, ball(3, 30, 100), ...far, ball(8, 220, 500)],
    { angle: 0.1, power: 0 },
    'bob',
    [5, 6],
  ],
  [
    "the opponent's ball is pocketed: it counts for him",
    [cue, ball(13, 30, 280), ...far, ball(8, 220, 500)],
    left,
    'bob',
    [6, 6],
  ],
  [
    'the black ball is hit too early',
    [cue, ball(8, 60, 280), ...far],
    { angle: Math.PI, power: 0.05 },
    'bob',
    [6, 6],
  ],
  ['the cue ball is pocketed and comes back', [cue, ...far, ball(8, 140, 410)], left, 'bob', [6, 6]],
])('%s', (_name, balls, shot, next, [ann, bob]) => {
  // The score is counted from the balls that remain, so the tables need no matching score: with 3
  // and 5 left, ann has 7 - 2 = 5.
  const after = shoot({ ...begun, balls }, shot);
  expect(after).toMatchObject({ status: 'playing', currentTurnUserId: next, score: { ann, bob } });
  expect(after.lastShot).toMatchObject({ ...shot, balls });
  const numbers = after.balls.map(({ number }) => number);
  expect(numbers).toContain(0);
  const [white, ...others] = after.balls;
  for (const { x, y } of others)
    expect(Math.hypot(x - (white?.x ?? 0), y - (white?.y ?? 0))).toBeGreaterThan(19.9);
  // At time 0 the turn starts after the strike and the replay: 240 steps at 120 a second last 2000
  // ms, which gives 2320.
  const replayMs = Math.ceil(((after.lastShot?.steps ?? 0) * 1000) / 120);
  expect(Date.parse(after.turnStartedAt ?? '')).toBe(320 + replayMs);
});

/**
 * From (80, 290) the line to ball 8 runs at about 3.34, so this angle strikes it off centre.
 */
const thinCut = { angle: 3.48, power: 1 };
test.each<[string, balls: BilliardsBall[], shot: object, winner: string]>([
  ['after all own balls', [cue, ball(8, 30, 280), ball(12, 220, 60)], left, 'ann'],
  ['too early', [cue, ball(8, 30, 280), ...far], left, 'bob'],
  [
    'together with the last own ball',
    [cue, ball(3, 50, 280), ball(8, 29, 280), ball(12, 220, 60)],
    { ...left, power: 1 },
    'bob',
  ],
  ['together with the cue ball', [ball(0, 80, 290), ball(8, 30, 280), ball(9, 200, 500)], thinCut, 'bob'],
])('the black ball is pocketed %s', (_name, balls, shot, winner) => {
  // What is legal is judged by the table before the shot. Ball 3 still lies there, so sinking 3
  // and 8 together loses.
  const after = shoot({ ...begun, balls }, shot);
  expect(after.balls.some(({ number }) => number === 8)).toBe(false);
  expect(billiards.ending(after)?.winners).toEqual([winner]);
});

test.each<[string, payload: object, reason: string]>([
  ['out of turn', left, 'Not your turn'],
  ['with too much power', { ...left, power: 1.01 }, 'Invalid game action'],
  ['with a negative power', { ...left, power: -0.5 }, 'Invalid game action'],
  ['without an angle', { power: 1 }, 'Invalid game action'],
  ['with an endless angle', { ...left, angle: Infinity }, 'Invalid game action'],
])('no shot %s', (_name, payload, reason) => {
  expect(() => shoot(begun, payload, reason === 'Not your turn' ? 'bob' : 'ann')).toThrow(reason);
});

test('no shot before the last one has been shown', () => {
  const after = shoot(begun, { angle: -Math.PI / 2, power: 1 });
  const turnStart = Date.parse(after.turnStartedAt ?? '');
  // A shot is taken from the exact start of the turn on, not a millisecond earlier. The turn must
  // have passed to bob, or the refusal would be about the turn instead.
  expect(() => shoot(after, left, 'bob', turnStart - 1)).toThrow('Wait for the previous shot to finish');
  expect(shoot(after, left, 'bob', turnStart).lastShot?.balls).toEqual(after.balls);
});

test('a restart gives the turn again without a replay; a turn that runs out is a weak shot', () => {
  const after = shoot(begun, left);
  const resumed = billiards.postpone(after, 5000, 5000);
  expect(resumed).toMatchObject({ lastShot: null, balls: after.balls });
  expect(Date.parse(resumed.turnStartedAt ?? '')).toBe(Date.parse(after.turnStartedAt ?? '') + 5000);
  // postpone cleared the last shot, so one found here was played by onDue.
  expect(billiards.onDue(resumed, { now: 60_000, random }).lastShot).not.toBeNull();
});

test('matches of bots end with the black ball, and the better one wins', () => {
  const winners = [1, 2].map((seed) => {
    const { state } = playMatch(billiards, seed, [
      botPlayer(billiards, 'easy'),
      botPlayer(billiards, 'hard'),
    ]);
    expect(state.balls.some(({ number }) => number === 8)).toBe(false);
    return state.matchWinnerUserId;
  });
  expect(winners).toEqual(['bob', 'bob']);
});
