/*
 * Puts the state of a match into one Persian line, built from the state and the listener's id
 * alone. Parts that do not apply are null or false and are filtered out before the rest is joined.
 */
import type { ChessLastMove, ChessState } from '#rules/chess/chess.ts';
import type { UserId } from '#rules/records/ids.ts';
import { chessColorNames, chessPieceNames } from './pieceNames.ts';
import { getSquareName } from './squares.ts';

function describeMove({ captured, from, piece, to }: ChessLastMove): string {
  const mover = `${chessPieceNames[piece.type]} ${chessColorNames[piece.color]}`;
  const way = `${mover} از ${getSquareName(from)} به ${getSquareName(to)} رفت`;
  return captured ? `${way} و ${chessPieceNames[captured.type]} را زد` : way;
}

/**
 * Null if no player has the turn. A spectator's null id matches no player, so they hear the colour
 * instead of "your turn".
 */
function describeTurn({ currentTurnUserId, players }: ChessState, userId: UserId | null): string | null {
  const mover = players.find(({ id }) => id === currentTurnUserId);
  if (!mover) return null;
  return mover.id === userId ? 'نوبت شماست' : `نوبت ${chessColorNames[mover.color]} است`;
}

/** The last move, a check and whose turn it is, for who does not see the board. */
export function describeChess(state: ChessState, userId: UserId | null): string {
  const { checkedColor, lastMove, status } = state;
  // Once the match is over only the last move is left, and without one the line is empty.
  const isPlaying = status === 'playing';
  return [
    lastMove && describeMove(lastMove),
    isPlaying && checkedColor && `کیش برای ${chessColorNames[checkedColor]}`,
    isPlaying && describeTurn(state, userId),
  ]
    .filter(Boolean)
    .join('. ');
}
