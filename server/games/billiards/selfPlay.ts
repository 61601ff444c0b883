/*
 * Plays billiards matches in memory without waiting: playBilliards asks a bot or the beginner for
 * each shot, sets the clock straight to the start of the turn and hands the shot to
 * billiards.apply. One generator, made from the seed, drives the aim and power of both players, so
 * the same seed and skills repeat the same match.
 */
import { type BilliardsState, billiardsPockets } from '#rules/billiards/billiards.ts';
import { vectorLength } from '#rules/plane.ts';
import { createRandom, type Random } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { GameAction } from '../module.ts';
import { plainSeat } from '../plainSeat.ts';
import { aimAt } from './aim.ts';
import { billiards } from './billiards.ts';
import { listLegalBalls } from './shot.ts';

/** "beginner": aims the nearest legal ball at the pocket behind it, with an error of up to 3 degrees. */
export type Skill = BotDifficulty | 'beginner';

const beginnerError = (3 * Math.PI) / 180;

/**
 * The order of the names matters: playBilliards takes ann as player 0 and bob as player 1 to tell
 * their balls apart.
 */
export function beginBilliards(): BilliardsState {
  const players = ['ann', 'bob'].map(plainSeat);
  const setup = { players, ownerId: 'ann', settings: {}, random: () => 0 };
  return billiards.begin(billiards.create(setup), 0);
}

/** Sees no balls in the way. */
function shootNearest({ balls }: BilliardsState, playerIndex: number, random: Random): GameAction {
  const cue = balls.find(({ number }) => number === 0);
  const legal = listLegalBalls(balls, playerIndex);
  if (!cue) throw new Error('The cue ball is missing');
  const distance = (ball: { x: number; y: number }) => vectorLength(ball.x - cue.x, ball.y - cue.y);
  const [target] = balls
    .filter(({ number }) => legal.includes(number))
    .sort((a, b) => distance(a) - distance(b));
  if (!target) throw new Error('No legal ball');
  // The pocket most nearly straight behind the ball. map makes a new array, so sorting leaves the
  // shared list of pockets as it is.
  const [fullest] = billiardsPockets
    .map((pocket) => aimAt(cue, target, pocket))
    .sort((a, b) => b.fullness - a.fullness);
  // A draw of 0.75 turns the shot by half the error, 1.5 degrees.
  const angle = (fullest?.angle ?? 0) + beginnerError * (2 * random() - 1);
  return { type: 'billiards:shoot', payload: { angle, power: 0.4 + 0.6 * random() } };
}

/** Plays a whole match between "ann" and "bob"; `inspect` is called with every state. */
export function playBilliards(
  seed: number,
  skills: Record<'ann' | 'bob', Skill>,
  inspect: (state: BilliardsState) => void = () => {},
): BilliardsState {
  const random = createRandom(seed);
  let state = beginBilliards();
  for (let shots = 0; !billiards.ending(state); shots += 1) {
    if (shots > 400) throw new Error(`Match ${seed} does not end`);
    // The earliest moment at which apply accepts a shot, since it refuses any before the replay
    // has ended.
    const now = Date.parse(state.turnStartedAt ?? '');
    const userId = state.currentTurnUserId === 'ann' ? 'ann' : 'bob';
    const skill = skills[userId];
    const action =
      skill === 'beginner'
        ? shootNearest(state, userId === 'ann' ? 0 : 1, random)
        : billiards.botMove(state, userId, skill, random);
    if (!action) throw new Error(`Match ${seed} hangs`);
    state = billiards.apply(state, userId, action, { now, random });
    inspect(state);
  }
  return state;
}
