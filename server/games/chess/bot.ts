import type { BoardCell } from '#rules/boardCell.ts';
import { applyChessMove } from '#rules/chess/chess.ts';
import {
  type ChessHistory,
  type ChessMove,
  getChessPositionKey,
  listChessMoves,
  type PlayableChessPosition,
  playChessMove,
} from '#rules/chess/match.ts';
import {
  type ChessBoard,
  type ChessColor,
  getChessPiece,
  getPseudoLegalMoves,
  isKingInCheck,
  oppositeChessColor,
} from '#rules/chess/pieces.ts';
import type { Random } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { evaluateChess, pieceValues } from './values.ts';

interface Skill {
  /** Depth that is always searched, in half moves, not counting captures. */
  depth: number;
  /** Another, deeper search starts only while less time than this has passed. */
  thinkingMs: number;
  /** Largest random error in the rating of a move, in hundredths of a pawn. */
  misjudgement: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { depth: 1, thinkingMs: 0, misjudgement: 500 },
  medium: { depth: 1, thinkingMs: 0, misjudgement: 240 },
  hard: { depth: 2, thinkingMs: 220, misjudgement: 6 },
};

/** Score for capturing the king. Checkmates score less, later ones less than sooner ones. */
const kingValue = 100_000;
const mateValue = 50_000;

interface Move {
  from: BoardCell;
  to: BoardCell;
  /** Value of the captured piece; highest for the king. */
  gain: number;
  /** Sort key: searching good moves first cuts off most others. */
  promise: number;
}

/** Pseudo-legal moves: a king left in check is found one half move later, when it can be captured. */
function listMoves(board: ChessBoard, color: ChessColor, onlyCaptures: boolean): Move[] {
  const moves: Move[] = [];
  for (let row = 0; row < 8; row += 1) {
    for (let col = 0; col < 8; col += 1) {
      const piece = board[row]?.[col];
      if (piece?.color !== color) continue;
      const from = { row, col };
      for (const to of getPseudoLegalMoves(board, from, piece)) {
        const taken = getChessPiece(board, to);
        const isPromotion = piece.type === 'pawn' && (to.row === 0 || to.row === 7);
        if (onlyCaptures && !taken && !isPromotion) continue;
        const gain = taken?.type === 'king' ? kingValue : taken ? pieceValues[taken.type] : 0;
        const promise = (gain > 0 ? 10 * gain - pieceValues[piece.type] : 0) + (isPromotion ? 8000 : 0);
        moves.push({ from, to, gain, promise });
      }
    }
  }
  return moves.sort((a, b) => b.promise - a.promise);
}

class OutOfTime extends Error {}

/** Quiescence search: follows captures to their end, so that the rating does not stop in the middle of an exchange. */
function settle(board: ChessBoard, color: ChessColor, alpha: number, beta: number): number {
  const standing = evaluateChess(board, color);
  if (standing >= beta) return standing;
  let best = standing;
  for (const { from, gain, to } of listMoves(board, color, true)) {
    if (gain === kingValue) return kingValue;
    // Delta pruning: even winning this piece for free could not reach alpha.
    if (best + gain + 200 < alpha && gain > 0) continue;
    const after = applyChessMove(board, from, to).board;
    const value = -settle(after, oppositeChessColor(color), -beta, -Math.max(alpha, best));
    if (value > best) best = value;
    if (best >= beta) break;
  }
  return best;
}

/** Negamax search: score of the position for the side to move, `depth` half moves ahead. */
function search(
  board: ChessBoard,
  color: ChessColor,
  depth: number,
  alpha: number,
  beta: number,
  deadline: number,
): number {
  if (depth === 0) return settle(board, color, alpha, beta);
  if (performance.now() > deadline) throw new OutOfTime();
  const enemy = oppositeChessColor(color);
  const moves = listMoves(board, color, false);
  if (moves[0]?.gain === kingValue) return kingValue;
  let best = -kingValue;
  for (const { from, to } of moves) {
    const after = applyChessMove(board, from, to).board;
    const value = -search(after, enemy, depth - 1, -beta, -Math.max(alpha, best), deadline);
    if (value > best) best = value;
    if (best >= beta) break;
  }
  if (best > -kingValue) return best;
  return isKingInCheck(board, color) ? -mateValue - depth : 0;
}

interface RatedMove extends ChessMove {
  after: PlayableChessPosition;
  /** Value of a move that ends the match or leads towards a draw; null for all others, which need a search. */
  certain: number | null;
  value: number;
}

/** Who leaves no answer has mated or, without a check, lost the victory. A repeated position leads towards a draw. */
function findCertainValue(
  after: PlayableChessPosition,
  enemy: ChessColor,
  known: Set<string>,
): number | null {
  if (listChessMoves(after, enemy).length === 0) return isKingInCheck(after.board, enemy) ? kingValue : 0;
  return known.has(getChessPositionKey(after, enemy)) ? 0 : null;
}

/** Scores every move by a search of `depth` half moves; moves clearly below the best one get only a bound. */
function rateMoves(moves: RatedMove[], enemy: ChessColor, depth: number, margin: number, deadline: number) {
  let best = -kingValue;
  return moves.map((move) => {
    const worthKnowing = Math.max(-kingValue, best - margin);
    const value =
      move.certain ?? -search(move.after.board, enemy, depth - 1, -kingValue, -worthKnowing, deadline);
    best = Math.max(best, value);
    return { ...move, value };
  });
}

export function chooseChessMove(
  position: PlayableChessPosition,
  color: ChessColor,
  { positionKeys }: ChessHistory,
  difficulty: BotDifficulty,
  random: Random,
): ChessMove | null {
  const { depth: leastDepth, misjudgement, thinkingMs } = skills[difficulty];
  const enemy = oppositeChessColor(color);
  const known = new Set(positionKeys);
  const byValue = (a: RatedMove, b: RatedMove) => b.value - a.value;
  let moves = listChessMoves(position, color).map((move): RatedMove => {
    const after = playChessMove(position, move);
    return { ...move, after, certain: findCertainValue(after, enemy, known), value: 0 };
  });
  const deadline = performance.now() + thinkingMs;
  try {
    for (let depth = 1; depth <= leastDepth || performance.now() < deadline; depth += 1) {
      const until = depth <= leastDepth ? Number.POSITIVE_INFINITY : deadline;
      moves = rateMoves(moves, enemy, depth, misjudgement, until).sort(byValue);
      if (moves.length < 2 || Math.abs(moves[0]?.value ?? 0) >= mateValue) break;
    }
  } catch (error) {
    // Out of time: the moves keep the order of the last complete search.
    if (!(error instanceof OutOfTime)) throw error;
  }
  const judged = moves
    .map((move) => ({ ...move, value: move.value + random() * misjudgement }))
    .sort(byValue);
  return judged[0] ? { from: judged[0].from, to: judged[0].to } : null;
}
