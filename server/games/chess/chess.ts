/*
 * Takes a chess match from one state to the next: creation draws the colours, a move is checked
 * and played, and the new position is judged from the opponent's side. A player's action passes a
 * row of checks before it reaches the shared step that plays it, and a bot answers with the same
 * kind of action that a player sends. The history travels in the state for the draw rules but is
 * cut from what the players see.
 */
import { z } from 'zod';
import { isSameCell } from '#rules/boardCell.ts';
import { gameCatalogue } from '#rules/catalogue.ts';
import { type ChessState, getLegalChessMoves } from '#rules/chess/chess.ts';
import {
  type ChessHistory,
  type ChessMove,
  createChessPosition,
  extendChessHistory,
  judgeChessPosition,
  listChessMoves,
  playChessMove,
  startChessHistory,
} from '#rules/chess/match.ts';
import { type ChessColor, getChessPiece, isKingInCheck } from '#rules/chess/pieces.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule, MatchSetup } from '../module.ts';
import {
  duel,
  finishByPoints,
  finishDuel,
  isoTime,
  plainPlayer,
  playerOnTurn,
  refuseOutOfTurn,
} from '../turns.ts';
import { chooseChessMove } from './bot.ts';
import { countMaterial } from './values.ts';

/** Adds what the draw rules need. */
export interface State extends ChessState {
  history: ChessHistory;
}

const cellShape = z.object({ row: z.int(), col: z.int() });
const moveShape = z.object({
  from: cellShape,
  to: cellShape,
  promotion: z.enum(['queen', 'rook', 'bishop', 'knight']).optional(),
});
/**
 * Tells a payload without both squares from one with bad coordinates or a bad promotion, as the
 * two are refused with different messages.
 */
const squaresShape = z.object({ from: z.looseObject({}), to: z.looseObject({}) });

/**
 * An id that is not in the match counts as white, so `apply` checks the turn before it asks for
 * the colour.
 */
export const colorOf = ({ players }: ChessState, userId: UserId): ChessColor =>
  players.find(({ id }) => id === userId)?.color ?? 'white';

/**
 * Plays a move without checking it, so callers must pass a legal one. The result is a new state,
 * with the turn and its clock handed to the opponent.
 */
function play(state: State, userId: UserId, move: ChessMove, now: number): State {
  const opponent = state.players.find(({ id }) => id !== userId);
  if (!opponent) return state;
  const position = playChessMove(state, move);
  const history = extendChessHistory(state.history, position, opponent.color);
  const moved: State = {
    ...state,
    ...position,
    history,
    checkedColor: isKingInCheck(position.board, opponent.color) ? opponent.color : null,
    currentTurnUserId: opponent.id,
    turnStartedAt: isoTime(now),
  };
  const endedBy = judgeChessPosition(position, opponent.color, history);
  // Only checkmate has a winner, the player who has just moved; any other ending passes null.
  // `endedBy` is spread last, so the reason found here stands whatever `finishDuel` returns.
  return endedBy ? { ...finishDuel(moved, endedBy === 'checkmate' ? userId : null), endedBy } : moved;
}

/** Both players see the same pieces: the owner's skin, else that of the first player who chose one. */
function skinOf({ ownerId, players }: MatchSetup): string | null {
  const owner = players.find(({ id }) => id === ownerId);
  return owner?.items.skin ?? players.find(({ items }) => items.skin)?.items.skin ?? null;
}

export const chess: GameModule<State> = {
  ...duel,
  create(setup) {
    const position = createChessPosition();
    // White moves first, so it is drawn by lot.
    const players = setup.random() < 0.5 ? setup.players : setup.players.toReversed();
    // The first player in the drawn order becomes white. Nobody is on turn until the match begins.
    return {
      game: 'chess',
      status: 'playing',
      players: players.map((player, index) => ({
        ...plainPlayer(player),
        color: index === 0 ? 'white' : 'black',
      })),
      ...position,
      history: startChessHistory(position),
      checkedColor: null,
      endedBy: null,
      skinItemId: skinOf(setup),
      currentTurnUserId: null,
      turnStartedAt: null,
      turnDurationSeconds: gameCatalogue.chess.turn.durationSeconds ?? 0,
      matchWinnerUserId: null,
    };
  },
  apply(state, userId, { payload, type }, { now }) {
    if (type !== 'chess:move') throw new Refusal('Invalid game action');
    if (!squaresShape.safeParse(payload).success) throw new Refusal('Move payload is required');
    const move = moveShape.safeParse(payload).data;
    if (!move) throw new Refusal('Invalid game action');
    refuseOutOfTurn(state, userId);
    const color = colorOf(state, userId);
    // An empty square has no colour, so it is refused here as well.
    if (getChessPiece(state.board, move.from)?.color !== color) {
      throw new Refusal('You must move your own piece');
    }
    const targets = getLegalChessMoves(state, color, move.from);
    if (!targets.some((to) => isSameCell(to, move.to))) throw new Refusal('Illegal move');
    return play(state, userId, move, now);
  },
  latePlayer: playerOnTurn,
  onDue(state, { now, random }) {
    const userId = state.currentTurnUserId ?? '';
    const moves = listChessMoves(state, colorOf(state, userId));
    const move = moves[Math.floor(random() * moves.length)];
    return move ? play(state, userId, move, now) : state;
  },
  // Each side's points are its material left on the board: a queen, a rook and two pawns make 16,
  // and the king adds nothing.
  onTimeLimit: (state) =>
    finishByPoints(state, (userId) => countMaterial(state.board, colorOf(state, userId)), 'time_limit'),
  view({ history: _, ...state }): ChessState {
    return state;
  },
  // When no move is chosen, the empty result is passed on instead of an action.
  botMove(state, userId, difficulty, random) {
    const move = chooseChessMove(state, colorOf(state, userId), state.history, difficulty, random);
    return move && { type: 'chess:move', payload: move };
  },
};
