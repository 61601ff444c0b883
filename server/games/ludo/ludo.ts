/*
 * Holds the course of a Ludo match as functions that take a state and return a new one. A turn
 * alternates between the phases rolling and moving: `roll` opens the choice of a move or wastes
 * the value, and `move` either finishes the match or starts the next roll. Players reach them
 * through `apply`, which checks the action first, and the clock through `onDue`. Bots propose
 * actions in the same form as players.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import {
  countLudoTokensHome,
  getLudoMoves,
  getLudoSeats,
  type LudoMove,
  type LudoState,
  ludoBaseProgress,
  ludoDiceMax,
  ludoTokensPerPlayer,
  moveLudoTokens,
} from '#rules/ludo/ludo.ts';
import { getLudoAnimationMs } from '#rules/ludo/timing.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../../refusal.ts';
import { botForcedMs, botThinkingMs } from '../../rooms/timing.ts';
import type { GameModule, Moment } from '../module.ts';
import { duel, isoTime, plainPlayer, refuseOutOfTurn } from '../turns.ts';
import { chooseLudoMove } from './bot.ts';
import { rankLudoPlayers } from './standings.ts';

/** Number of consecutive sixes that ends the turn. */
const burningSixes = 3;
/** Time to show the last move and the winner before the result. */
const lastLookMs = 3000;

/** The state with fields that are not sent to clients. */
export interface State extends LudoState {
  /** Number of consecutive sixes of the player on turn. */
  sixes: number;
  /** Milliseconds since the epoch; null during the match. */
  finishedAt: number | null;
}

const moveShape = z.object({ tokenIndex: z.int() });

/** Starts the next roll, by the same or the next player. */
function nextRoll(state: State, rollsAgain: boolean, now: number): State {
  const { currentTurnUserId, players } = state;
  // The seats go round: after the last of three players, (2 + 1) % 3 = 0 is next.
  const place = players.findIndex(({ id }) => id === currentTurnUserId);
  const next = players[(place + 1) % players.length]?.id ?? null;
  return {
    ...state,
    phase: 'rolling',
    diceValue: null,
    sixes: rollsAgain ? state.sixes : 0,
    currentTurnUserId: rollsAgain ? currentTurnUserId : next,
    turnStartedAt: isoTime(now),
  };
}

function roll(state: State, userId: UserId, { now, random }: Moment): State {
  const value = 1 + Math.floor(random() * ludoDiceMax);
  const isSix = value === ludoDiceMax;
  const sixes = isSix ? state.sixes + 1 : 0;
  // The count lasts while the same player rolls sixes: 1 and 2 are played, 3 burns. Another value
  // sets it back to 0.
  const isBurnt = sixes === burningSixes;
  const wasted = isBurnt || getLudoMoves(state, userId, value).length === 0;
  const rolled = { ...state, sixes, rollSequence: state.rollSequence + 1, lastRoll: { value, wasted } };
  // A six without a move still earns another roll, but a burnt one passes the turn.
  if (wasted) return nextRoll(rolled, isSix && !isBurnt, now);
  return { ...rolled, phase: 'moving', diceValue: value, turnStartedAt: isoTime(now) };
}

/** With several leaders there is no single winner. */
function finish(state: State, now: number, endedBy: string | null = null): State {
  const { leaders } = rankLudoPlayers(state.players);
  return {
    ...state,
    status: 'finished',
    diceValue: null,
    currentTurnUserId: null,
    matchWinnerUserId: leaders.length === 1 ? (leaders[0] ?? null) : null,
    endedBy,
    finishedAt: now,
  };
}

function move(state: State, userId: UserId, played: LudoMove, now: number): State {
  const { captures, from, to, tokenIndex } = played;
  const players = moveLudoTokens(state.players, userId, played);
  const lastMove = { at: isoTime(now), userId, tokenIndex, from, to, captured: captures };
  const moved = { ...state, players, lastMove };
  // Looked at before the next roll is set up, so a winning six ends the match and gives no further
  // turn.
  const hasWon = players.some((player) => countLudoTokensHome(player) === ludoTokensPerPlayer);
  return hasWon ? finish(moved, now) : nextRoll(moved, state.diceValue === ludoDiceMax, now);
}

export const ludo: GameModule<State> = {
  create({ players }) {
    // Colours depend on the number of players: two get 0 and 2, opposite each other.
    const colors = getLudoSeats(players.length);
    return {
      game: 'ludo',
      status: 'playing',
      phase: 'rolling',
      players: players.map((player, place) => ({
        ...plainPlayer(player),
        colorIndex: colors[place] ?? place,
        tokens: Array.from({ length: ludoTokensPerPlayer }, (_, index) => ({
          index,
          progress: ludoBaseProgress,
        })),
      })),
      diceValue: null,
      lastRoll: null,
      rollSequence: 0,
      lastMove: null,
      sixes: 0,
      finishedAt: null,
      currentTurnUserId: null,
      turnStartedAt: null,
      turnDurationSeconds: gameCatalogue.ludo.turn.durationSeconds ?? 0,
      matchWinnerUserId: null,
    };
  },
  begin: duel.begin,
  apply(state, userId, { payload, type }, moment) {
    if (type === 'ludo:roll') {
      refuseOutOfTurn(state, userId);
      if (state.phase !== 'rolling') throw new Refusal('Dice already rolled this turn');
      return roll(state, userId, moment);
    }
    // Invalid payloads give undefined here and are refused before turn and phase are looked at, so
    // the order of these checks decides which message a player gets.
    const wanted = moveShape.safeParse(payload).data;
    if (type !== 'ludo:move' || !wanted) throw new Refusal('Invalid game action');
    refuseOutOfTurn(state, userId);
    if (state.phase !== 'moving') throw new Refusal('Roll the dice first');
    // The client names just a token. Where it goes and what it captures come from the legal moves
    // worked out here.
    const moves = getLudoMoves(state, userId, state.diceValue);
    const chosen = moves.find(({ tokenIndex }) => tokenIndex === wanted.tokenIndex);
    if (!chosen) throw new Refusal('Illegal move');
    return move(state, userId, chosen, moment.now);
  },
  dueAt: duel.dueAt,
  onDue(state, moment) {
    const userId = state.currentTurnUserId ?? '';
    if (state.phase === 'rolling') return roll(state, userId, moment);
    // A player who lets his time run out gets the move of a medium bot. If there is none, the turn
    // passes.
    const chosen = chooseLudoMove(state, userId, 'medium', moment.random);
    return chosen ? move(state, userId, chosen, moment.now) : nextRoll(state, false, moment.now);
  },
  onTimeLimit: (state, { now }) => finish(state, now, 'time_limit'),
  // A bot takes over the seat.
  leave: (state) => state,
  postpone: duel.postpone,
  // Takes out the two fields that `State` adds, so that they don't reach clients.
  view({ finishedAt: _finishedAt, sixes: _sixes, ...state }): LudoState {
    return state;
  },
  ending({ finishedAt, players }) {
    if (finishedAt === null) return null;
    // Ranks the final players again with the function that `finish` used, so both agree on the
    // leaders.
    const { leaders, others } = rankLudoPlayers(players);
    return { winners: leaders, losers: others, shownUntil: finishedAt + lastLookMs };
  },
  botTurn(state, userId) {
    // If the animation takes 400 ms longer than the least thinking time, the turn starts 400 ms
    // later. A shorter animation adds nothing.
    const startsAt = duel.botTurn(state, userId);
    // Thinking time overlaps the animation, but the move follows it.
    return startsAt && startsAt + Math.max(0, getLudoAnimationMs(state) - botThinkingMs.least);
  },
  // Null means that there is a real choice. One start, or none while the dice is still to be
  // rolled, gets the fixed short pause. With a six and four tokens in the base the starts are
  // {-1}, so that move is forced too.
  botPause(state, userId) {
    // Tokens on the same square make no difference.
    const starts = new Set(getLudoMoves(state, userId, state.diceValue).map(({ from }) => from));
    return starts.size > 1 ? null : botForcedMs;
  },
  botMove(state, userId, difficulty, random) {
    if (state.phase === 'rolling') return { type: 'ludo:roll', payload: {} };
    // Null if there is no legal move, and then no action is returned.
    const chosen = chooseLudoMove(state, userId, difficulty, random);
    return chosen && { type: 'ludo:move', payload: { tokenIndex: chosen.tokenIndex } };
  },
};
