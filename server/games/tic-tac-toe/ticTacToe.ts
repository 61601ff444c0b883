/*
 * Plays a fixed number of rounds, with a pause after each one. `place` sets a mark and either
 * passes the turn or closes the round, and the pause is a time in the state during which nobody is
 * on turn. After an ordinary round `onDue` opens the next one once that time comes; after the last
 * round `ending` already reports the result, together with how long the board is still shown. What
 * is not defined here, such as `begin`, comes from `duel`.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import { numberSetting, ticTacToeBoardSizes } from '#rules/records/room.ts';
import {
  createTicTacToeBoard,
  getEmptyCells,
  getTicTacToeMark,
  getWinnerLine,
  placeTicTacToeMark,
  type TicTacToeState,
} from '#rules/tic-tac-toe/ticTacToe.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import {
  duel,
  finishByPoints,
  isoTime,
  plainPlayer,
  playerOnTurn,
  postponeTime,
  refuseOutOfTurn,
} from '../turns.ts';
import { chooseTicTacToeCell } from './bot.ts';

/** How long the board shows a finished round. */
const roundPauseMs = 2500;
/**
 * Used after the last round in place of the pause above; no new round follows it.
 */
const lastRoundPauseMs = 1200;

/** Adds the number of rounds that each player has won. */
interface State extends TicTacToeState {
  /**
   * A player without a win has no entry, so readers must take a missing number as 0.
   */
  roundsWon: Record<UserId, number>;
}

const cellShape = z.object({ row: z.int(), col: z.int() });

/** The players take turns in starting a round. */
const starterOf = (state: State, round: number) => state.players[(round - 1) % 2]?.id ?? null;

/**
 * Expects that `apply` or `onDue` has settled whose turn it is and that the cell is free.
 */
function place(state: State, userId: UserId, cell: { row: number; col: number }, now: number): State {
  const mark = getTicTacToeMark(state, userId);
  if (!mark) throw new Refusal('You are not a player in this match');
  const board = placeTicTacToeMark(state.board, cell, mark);
  const moved = { ...state, board, lastMove: cell };
  // Only the mark just placed can complete a line, so a winning line belongs to `userId`. It is
  // checked before the empty cells, as the ninth mark may win too.
  const isWon = getWinnerLine(board) !== null;
  if (!isWon && getEmptyCells(board).length > 0) {
    const next = state.players.find(({ id }) => id !== userId)?.id ?? null;
    return { ...moved, currentTurnUserId: next, turnStartedAt: isoTime(now) };
  }
  // Only the number of rounds counts: at 2 to 0 in a match of three, the third round is still
  // played.
  const isLast = state.currentRound === state.rounds;
  const { roundsWon } = state;
  // Exactly one of the two transition times is set. In a match of three, round 1 sets
  // `roundTransitionAt` to 2500 ms from now and round 3 sets `matchTransitionAt` to 1200 ms from
  // now. The status stays as it is, and `ending` deals with the last pause.
  return {
    ...moved,
    currentTurnUserId: null,
    turnStartedAt: null,
    lastRoundResult: { round: state.currentRound, isDraw: !isWon, winnerUserId: isWon ? userId : null },
    roundsWon: isWon ? { ...roundsWon, [userId]: (roundsWon[userId] ?? 0) + 1 } : roundsWon,
    roundTransitionAt: isLast ? null : isoTime(now + roundPauseMs),
    matchTransitionAt: isLast ? isoTime(now + lastRoundPauseMs) : null,
  };
}

/**
 * Clearing `roundTransitionAt` is what lets `apply` accept moves again. The last result and the
 * rounds won are kept. Round 2 is started by the second player, since (2 - 1) % 2 is 1.
 */
function nextRound(state: State, now: number): State {
  const currentRound = state.currentRound + 1;
  return {
    ...state,
    currentRound,
    board: createTicTacToeBoard(),
    lastMove: null,
    roundTransitionAt: null,
    currentTurnUserId: starterOf(state, currentRound),
    turnStartedAt: isoTime(now),
  };
}

const finishByRounds = (state: State, endedBy?: string) =>
  finishByPoints(state, (userId) => state.roundsWon[userId] ?? 0, endedBy);

const roundsText = 'rounds must be between 1 and 10';

/**
 * `duel` is spread first, so the methods below replace the ones of the same name.
 */
export const ticTacToe: GameModule<State> = {
  ...duel,
  settings: {
    rounds: z.int(roundsText).min(1, roundsText).max(10, roundsText).default(3),
    boardSize: z
      .number('boardSize must be 3')
      .refine((size) => ticTacToeBoardSizes.includes(size), 'boardSize must be 3')
      .default(3),
  },
  create: ({ players, settings }) => ({
    game: 'tic_tac_toe',
    status: 'playing',
    players: players.map(plainPlayer),
    board: createTicTacToeBoard(),
    lastMove: null,
    currentRound: 1,
    rounds: numberSetting(settings, 'rounds', 3),
    roundTransitionAt: null,
    matchTransitionAt: null,
    lastRoundResult: null,
    roundsWon: {},
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: gameCatalogue.tic_tac_toe.turn.durationSeconds ?? 0,
    matchWinnerUserId: null,
  }),
  apply(state, userId, { payload, type }, { now }) {
    const cell = cellShape.safeParse(payload).data;
    if (type !== 'tic_tac_toe:place' || !cell) throw new Refusal('Invalid game action');
    // Comes before the turn check, because nobody is on turn in a pause and the reason would be
    // misleading.
    if (state.roundTransitionAt) throw new Refusal('Waiting for next round');
    refuseOutOfTurn(state, userId);
    // Three cases are told apart: undefined lies outside the board, such as row 3 or -1, null is
    // free, and a mark is taken.
    const held = state.board[cell.row]?.[cell.col];
    if (held === undefined) throw new Refusal('Move is outside the board');
    if (held !== null) throw new Refusal('Cell is already occupied');
    return place(state, userId, cell, now);
  },
  // In a pause the next event is the new round, otherwise the end of the turn.
  dueAt: (state) => (state.roundTransitionAt ? Date.parse(state.roundTransitionAt) : duel.dueAt(state)),
  latePlayer: playerOnTurn,
  onDue(state, { now, random }) {
    // The same call serves both deadlines: it ends the pause, or it places a mark in a random free
    // cell for the player who ran out of time.
    if (state.roundTransitionAt) return nextRound(state, now);
    const cells = getEmptyCells(state.board);
    const cell = cells[Math.floor(random() * cells.length)];
    return cell && state.currentTurnUserId ? place(state, state.currentTurnUserId, cell, now) : state;
  },
  // Rounds won are counted, so the marks of an unfinished round have no weight.
  onTimeLimit: (state) => finishByRounds(state, 'time_limit'),
  postpone: (state, ms) => ({
    ...duel.postpone(state, ms),
    roundTransitionAt: postponeTime(state.roundTransitionAt, ms),
    matchTransitionAt: postponeTime(state.matchTransitionAt, ms),
  }),
  ending(state) {
    const { matchTransitionAt, status } = state;
    if (!matchTransitionAt || status === 'finished') return duel.ending(state);
    // The result is worked out on a finished copy that is not kept; the state itself still says
    // that the match is going on.
    const decided = duel.ending(finishByRounds(state));
    return decided && { ...decided, shownUntil: Date.parse(matchTransitionAt) };
  },
  // On a full board there is no cell to choose, and `apply` refuses the empty payload.
  botMove: (state, userId, difficulty, random) => ({
    type: 'tic_tac_toe:place',
    payload: chooseTicTacToeCell(state, userId, difficulty, random),
  }),
};
