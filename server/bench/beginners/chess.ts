/*
 * Picks a chess move by looking one move ahead and at the best capture in reply. Each legal move
 * gets a rating in the units of the piece values, from what it wins less what the enemy can then
 * win back. Special endings get fixed ratings, and the highest rating is played.
 */
import type { BoardCell } from '#rules/boardCell.ts';
import { applyChessMove } from '#rules/chess/chess.ts';
import { type ChessMove, getChessPositionKey, listChessMoves, playChessMove } from '#rules/chess/match.ts';
import { type ChessBoard, type ChessColor, isKingInCheck, oppositeChessColor } from '#rules/chess/pieces.ts';
import { colorOf, type State } from '../../games/chess/chess.ts';
import { pieceValues } from '../../games/chess/values.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

const kingValue = 10_000;
const valueAt = (board: ChessBoard, { row, col }: BoardCell) => {
  const piece = board[row]?.[col];
  return piece?.type === 'king' ? kingValue : piece ? pieceValues[piece.type] : 0;
};

/** The most that the side to move can win with its next capture, when the piece is taken back where it can be. */
function mostWon(board: ChessBoard, color: ChessColor): number {
  const captures = listChessMoves({ board }, color).filter(({ to }) => board[to.row]?.[to.col]);
  return captures.reduce((most, { from, to }) => {
    // The capture is played out, as a recapture is only found on the board that it leaves.
    const after = applyChessMove(board, from, to).board;
    const isGuarded = listChessMoves({ board: after }, oppositeChessColor(color)).some(
      (answer) => answer.to.row === to.row && answer.to.col === to.col,
    );
    // A guarded piece worth less than its taker gives a negative sum; the starting 0 then stands
    // for not capturing.
    return Math.max(most, valueAt(board, to) - (isGuarded ? valueAt(board, from) : 0));
  }, 0);
}

/** Sees a mate in one, and which captures pay for him and for his opponent; otherwise he moves at random. */
export const chessBeginner: SelfPlayer<State> = {
  decide(state, userId, random) {
    const color = colorOf(state, userId);
    const enemy = oppositeChessColor(color);
    const rate = (move: ChessMove) => {
      const after = playChessMove(state, move);
      const { board } = after;
      // Checked first: a position that was there before rates -100, whatever the move captures.
      if (state.history.positionKeys.includes(getChessPositionKey(after, enemy))) return -100;
      // An enemy without a move is mated if in check, else it is stalemate, which rates below a
      // repetition.
      if (listChessMoves({ board }, enemy).length === 0)
        return isKingInCheck(board, enemy) ? kingValue : -500;
      // The last two terms cancel unless a pawn is promoted, when they add the value gained.
      const gain = valueAt(state.board, move.to) + valueAt(board, move.to) - valueAt(state.board, move.from);
      return gain - mostWon(board, enemy) + (isKingInCheck(board, enemy) ? 40 : 0);
    };
    // Adds less than 1, so that moves of equal rating are chosen by chance.
    const [best] = listChessMoves(state, color)
      .map((move) => ({ move, value: rate(move) + random() }))
      .sort((a, b) => b.value - a.value);
    return best ? { type: 'chess:move', payload: best.move } : null;
  },
  pauseMs: () => 6000,
};
