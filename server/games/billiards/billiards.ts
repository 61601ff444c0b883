/*
 * Runs a billiards match for two. A shot by a player or bot comes in through apply, one for a turn
 * that ran out through onDue, and both end in shoot, which simulates it to the end at once and
 * stores the resting balls, the score and the next turn. lastShot keeps the balls as they lay
 * before, for clients to replay. turnStartedAt is set to the end of that replay, and apply refuses
 * shots before it.
 */
import { z } from 'zod';
import {
  type BilliardsShot,
  type BilliardsState,
  billiardsStepsPerSecond,
  createBilliardsRack,
  isBilliardsBallOf,
} from '#rules/billiards/billiards.ts';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import {
  duel,
  finishByPoints,
  finishDuel,
  isoTime,
  plainPlayer,
  playerOnTurn,
  refuseOutOfTurn,
} from '../turns.ts';
import { chooseBilliardsShot } from './bot.ts';
import { playBilliardsShot } from './shot.ts';

/** Time for the message and the strike of the cue before clients replay a shot. Longer, and the cue feels slow. */
const strikeMs = 320;
const ballsPerPlayer = 7;

/**
 * Both ends of the power range are allowed; a power of 1.01 or an infinite angle fails.
 */
const shotShape = z.object({ angle: z.number(), power: z.number().min(0).max(1) });

/**
 * The index also decides which balls are the player's own; an unknown id gives -1.
 */
const indexOf = ({ players }: BilliardsState, userId: UserId) => players.findIndex(({ id }) => id === userId);

/**
 * Counts what is missing from the table, so a ball that the opponent sinks still scores for its
 * owner: 2 left give 7 - 2 = 5.
 */
function countPocketed({ balls, players }: BilliardsState): Record<UserId, number> {
  const countLeft = (index: number) => balls.filter(({ number }) => isBilliardsBallOf(index, number)).length;
  return Object.fromEntries(players.map(({ id }, index) => [id, ballsPerPlayer - countLeft(index)]));
}

function shoot(state: BilliardsState, userId: UserId, shot: BilliardsShot, now: number): BilliardsState {
  const played = playBilliardsShot(state.balls, shot, indexOf(state, userId));
  const { balls, goesOn, outcome, steps } = played;
  const opponentId = state.players.find(({ id }) => id !== userId)?.id ?? null;
  const after: BilliardsState = {
    ...state,
    balls,
    lastShot: { ...shot, balls: state.balls, steps },
    currentTurnUserId: goesOn ? userId : opponentId,
    // Clients replay the shot so that it ends at this moment.
    turnStartedAt: isoTime(now + strikeMs + Math.ceil((steps * 1000) / billiardsStepsPerSecond)),
  };
  // Needs the new balls, and comes before finishDuel so that a finished match carries its last
  // score.
  const scored = { ...after, score: countPocketed(after) };
  return outcome ? finishDuel(scored, outcome === 'won' ? userId : opponentId) : scored;
}

export const billiards: GameModule<BilliardsState> = {
  ...duel,
  create: ({ players }) => ({
    game: 'billiards',
    status: 'playing',
    players: players.map(plainPlayer),
    balls: createBilliardsRack(),
    lastShot: null,
    score: Object.fromEntries(players.map(({ id }) => [id, 0])),
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: gameCatalogue.billiards.turn.durationSeconds ?? 0,
    matchWinnerUserId: null,
  }),
  apply(state, userId, { payload, type }, { now }) {
    const shot = shotShape.safeParse(payload).data;
    if (type !== 'billiards:shoot' || !shot) throw new Refusal('Invalid game action');
    refuseOutOfTurn(state, userId);
    // A missing start parses to NaN, and no number is less than NaN, so it holds no shot back.
    if (now < Date.parse(state.turnStartedAt ?? ''))
      throw new Refusal('Wait for the previous shot to finish');
    return shoot(state, userId, shot, now);
  },
  latePlayer: playerOnTurn,
  onDue(state, { now, random }) {
    const userId = state.currentTurnUserId ?? '';
    // Calls shoot directly, without the checks of turn, payload and time that apply makes.
    return shoot(state, userId, chooseBilliardsShot(state, indexOf(state, userId), 'easy', random), now);
  },
  onTimeLimit: (state) => finishByPoints(state, (userId) => state.score[userId] ?? 0, 'time_limit'),
  // Without the last shot, which clients would replay for the new start of the turn.
  postpone: (state, ms) => ({ ...duel.postpone(state, ms), lastShot: null }),
  botMove: (state, userId, difficulty, random) => ({
    type: 'billiards:shoot',
    payload: chooseBilliardsShot(state, indexOf(state, userId), difficulty, random),
  }),
};
