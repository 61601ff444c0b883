/*
 * Checks chess move generation, special moves and match endings against positions written as FEN
 * text. `readPosition` turns such a text into a position, and `square` and `squareName` translate
 * between names such as "e4" and board cells, so the expectations can be written in chess
 * notation. `play` chains moves and asserts that each is legal before making it, while
 * `countSequences` walks the whole tree of moves and compares its size with known totals. No state
 * is shared between the tests: each builds its own position, and `playChessMove` returns a new
 * one.
 */
import { describe, expect, test } from 'vitest';
import type { BoardCell } from '../boardCell.ts';
import { applyChessMove, chessPromotionPieces, getLegalChessMoves, isPromotionMove } from './chess.ts';
import {
  createChessPosition,
  extendChessHistory,
  hasInsufficientMaterial,
  judgeChessPosition,
  listChessMoves,
  type PlayableChessPosition,
  playChessMove,
  startChessHistory,
} from './match.ts';
import {
  type ChessColor,
  type ChessPiece,
  type ChessPieceType,
  getPseudoLegalMoves,
  isSquareAttacked,
  oppositeChessColor,
} from './pieces.ts';

/**
 * Keyed by lower case, as the case of a FEN letter gives the colour. A digit finds no entry, which
 * is how `readPosition` recognises a run of empty squares.
 */
const pieceTypes: Record<string, ChessPieceType> = {
  k: 'king',
  q: 'queen',
  r: 'rook',
  b: 'bishop',
  n: 'knight',
  p: 'pawn',
};

/** Parses the first three fields of a FEN text. */
function readPosition(text: string): { position: PlayableChessPosition; color: ChessColor } {
  // The defaults let a text hold the rows alone, as in the material tests: white is then to move
  // and nobody may castle.
  const [rows = '', color = 'w', rights = '-'] = text.split(' ');
  const board = rows.split('/').map((row) =>
    [...row].flatMap((letter): (ChessPiece | null)[] => {
      const type = pieceTypes[letter.toLowerCase()];
      // A digit is a number of empty squares: "p1pp" becomes a pawn, one null and two pawns. The
      // squares must be null, not undefined, because the attack search walks on only over null.
      if (!type) return new Array<null>(Number(letter)).fill(null);
      return [{ type, color: letter === letter.toLowerCase() ? 'black' : 'white' }];
    }),
  );
  const castlingRights = {
    white: { kingSide: rights.includes('K'), queenSide: rights.includes('Q') },
    black: { kingSide: rights.includes('k'), queenSide: rights.includes('q') },
  };
  // Without a last move no en passant is open at first, so a test that needs one has to play the
  // double step.
  return {
    position: { board, castlingRights, lastMove: null },
    color: color === 'w' ? 'white' : 'black',
  };
}

/**
 * Ranks count up from white's side but rows count down from black's: "e2" is row 8 - 2 = 6, column
 * 4.
 */
function square(name: string): BoardCell {
  return { row: 8 - Number(name.charAt(1)), col: name.charCodeAt(0) - 'a'.charCodeAt(0) };
}

function squareName({ row, col }: BoardCell): string {
  return `${String.fromCharCode('a'.charCodeAt(0) + col)}${8 - row}`;
}

/**
 * The side to move is taken from the piece on the square, so the caller need not name it. An empty
 * square falls back to white and yields an empty list. Sorting makes the expected lists
 * alphabetical, whatever order the generator uses.
 */
function targetsOf(position: PlayableChessPosition, from: string): string[] {
  const cell = square(from);
  const color = position.board[cell.row]?.[cell.col]?.color ?? 'white';
  return getLegalChessMoves(position, color, cell).map(squareName).sort();
}

function play(position: PlayableChessPosition, ...moves: string[]): PlayableChessPosition {
  return moves.reduce((current, move) => {
    // `playChessMove` does not check legality itself, so a mistyped move would otherwise corrupt
    // the position silently.
    expect(targetsOf(current, move.slice(0, 2))).toContain(move.slice(2, 4));
    return playChessMove(current, { from: square(move.slice(0, 2)), to: square(move.slice(2, 4)) });
  }, position);
}

/**
 * Counts the lines of play of exactly `depth` half moves. A line that ends earlier by mate or
 * stalemate adds nothing, because its list of moves is empty before depth 0 is reached.
 */
function countSequences(position: PlayableChessPosition, color: ChessColor, depth: number): number {
  if (depth === 0) return 1;
  let count = 0;
  for (const move of listChessMoves(position, color)) {
    const piece = position.board[move.from.row]?.[move.from.col];
    // `listChessMoves` lists a promotion once, but the published totals count each of the four
    // pieces as a move of its own. For other moves the single undefined makes the loop run once.
    const promotions = piece && isPromotionMove(piece, move.to) ? chessPromotionPieces : [undefined];
    for (const promotion of promotions) {
      const next = playChessMove(position, { ...move, promotion });
      count += countSequences(next, oppositeChessColor(color), depth - 1);
    }
  }
  return count;
}

const startRows = 'rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq';

describe('published counts of move sequences', () => {
  test.each([
    ['start', startRows, [20, 400, 8902]],
    [
      'castlings and pins',
      'r3k2r/p1ppqpb1/bn2pnp1/3PN3/1p2P3/2N2Q1p/PPPBBPPP/R3K2R w KQkq',
      [48, 2039, 97862],
    ],
    ['en passant that uncovers a rook', '8/2p5/3p4/KP5r/1R3p1k/8/4P1P1/8 w -', [14, 191, 2812, 43238]],
    ['promotions', 'r3k2r/Pppp1ppp/1b3nbN/nP6/BBP1P3/q4N2/Pp1P2PP/R2Q1RK1 w kq', [6, 264, 9467]],
    ['promotion beside the king', 'rnbq1k1r/pp1Pbppp/2p5/8/2B5/8/PPP1NnPP/RNBQK2R w KQ', [44, 1486, 62379]],
    ['middle game', 'r4rk1/1pp1qppp/p1np1n2/2b1p1B1/2B1P1b1/P1NP1N2/1PP1QPPP/R4RK1 w -', [46, 2079, 89890]],
  ])('%s', (_name, text, counts) => {
    const { position, color } = readPosition(text);
    // The first count belongs to depth 1: from the start position there are 20 moves, then 400
    // sequences of two and 8902 of three.
    expect(counts.map((_count, index) => countSequences(position, color, index + 1))).toEqual(counts);
  });
});

test('the start position stands as published', () => {
  expect(createChessPosition()).toEqual(readPosition(startRows).position);
});

test('the outward look for attackers finds exactly the squares that pieces can move to', () => {
  // The board has no pawns on purpose: a pawn's step forward is a move but no attack, and its
  // diagonal is an attack even when it cannot move there, so the two sets would differ.
  const { position } = readPosition('r6r/2q3b1/bn3n2/4N3/8/2N2Q2/3BB3/R6R w -');
  const cells = position.board.flatMap((squares, row) => squares.map((piece, col) => ({ piece, row, col })));
  for (const color of ['white', 'black'] as const) {
    const reached = cells.flatMap(({ piece, ...from }) =>
      piece?.color === color ? getPseudoLegalMoves(position.board, from, piece).map(squareName) : [],
    );
    const attacked = cells.filter((cell) => isSquareAttacked(position.board, cell, color)).map(squareName);
    // Several pieces can reach the same square, so the duplicates are removed before comparing.
    expect(attacked.sort()).toEqual([...new Set(reached)].sort());
  }
});

describe('special moves', () => {
  test.each([
    ['free', 'r3k2r/8/8/8/8/8/8/R3K2R w KQkq', ['c1', 'g1']],
    ['in check', '4k3/8/8/8/4r3/8/8/R3K2R w KQ', []],
    ['through an attacked square', '4k3/8/8/8/5r2/8/8/R3K2R w KQ', ['c1']],
    ['into check', '4k3/8/8/8/6r1/8/8/R3K2R w KQ', ['c1']],
    ['only the rook passes an attacked square', '4k3/8/8/8/1r6/8/8/R3K2R w KQ', ['c1', 'g1']],
    ['a piece on the knight square', '4k3/8/8/8/8/8/8/RN2K2R w KQ', ['g1']],
    ['no rook in the corner', '4k3/8/8/8/8/8/8/N3K2n w KQ', []],
    ['right lost', '4k3/8/8/8/8/8/8/R3K2R w K', ['g1']],
  ])('castling: %s', (_name, text, expected) => {
    const { position } = readPosition(text);
    // From e1 a king's ordinary step cannot reach c1 or g1, so these two targets can only come
    // from castling.
    const castlings = targetsOf(position, 'e1').filter((target) => target === 'c1' || target === 'g1');
    expect(castlings).toEqual(expected);
  });

  test('castling rights go with king, rook and a capture in the corner', () => {
    const { position } = readPosition('r3k2r/8/8/8/8/8/8/R3K2R w KQkq');
    // One move ends two rights: white's by leaving a1 and black's by the capture on a8. The king
    // sides stay untouched.
    expect(play(position, 'a1a8').castlingRights).toEqual({
      white: { kingSide: true, queenSide: false },
      black: { kingSide: true, queenSide: false },
    });
    // The rook must land on f1, column 5, beside the king on g1, column 6.
    const castled = play(position, 'e1g1');
    expect(castled.castlingRights.white).toEqual({ kingSide: false, queenSide: false });
    expect(castled.board[7]?.map((piece) => piece?.type ?? null)).toEqual([
      'rook',
      null,
      null,
      null,
      null,
      'rook',
      'king',
      null,
    ]);
  });

  test('en passant is open for one move and takes the pawn beside', () => {
    // The move a7a6 only passes the turn, so that white's pawn is on e5 before black makes the
    // double step beside it.
    const ready = play(createChessPosition(), 'e2e4', 'a7a6', 'e4e5', 'd7d5');
    expect(targetsOf(ready, 'e5')).toEqual(['d6', 'e6']);
    const taken = play(ready, 'e5d6');
    expect(taken.lastMove?.captured).toEqual({ type: 'pawn', color: 'black' });
    // Row 3 is the fifth rank. It is empty because the capturing pawn left e5 and the captured one
    // was removed from d5, not from the target d6.
    expect(taken.board[3]).toEqual(new Array(8).fill(null));
    // After one more move by each side the last move is a6a5, so d6 is no longer offered although
    // the pawn still stands on d5.
    expect(targetsOf(play(ready, 'a2a3', 'a6a5'), 'e5')).toEqual(['e6']);
  });

  test('a promoting capture keeps what it took and leaves the given board alone', () => {
    const { position } = readPosition('1n2k3/P7/8/8/8/8/8/4K3 w -');
    // A deep copy is needed: a second reference to the same board would change along with it and
    // hide a mutation.
    const before = structuredClone(position.board);
    const applied = applyChessMove(position.board, square('a7'), square('b8'), 'knight');
    expect(applied).toMatchObject({
      captured: { type: 'knight', color: 'black' },
      promotion: 'knight',
    });
    expect(applied.board[0]?.[1]).toEqual({ type: 'knight', color: 'white' });
    expect(position.board).toEqual(before);
  });

  test('a board without the own king offers nothing', () => {
    // A missing king counts as in check, so the legality filter rejects each candidate move.
    expect(listChessMoves(readPosition('4k3/8/8/8/8/8/PPPPPPPP/RNBQ1BNR w -').position, 'white')).toEqual([]);
  });
});

describe('endings', () => {
  test.each([
    ['mate on the back row', 'R5k1/5ppp/8/8/8/8/8/6K1 b -', 'checkmate'],
    ['stalemate', '7k/5Q2/6K1/8/8/8/8/8 b -', 'stalemate'],
    ['bare kings', '7k/8/6K1/8/8/8/8/8 b -', 'draw'],
    ['a rook can still mate', '7k/8/5K2/8/8/8/8/R7 b -', null],
  ])('%s', (_name, text, ending) => {
    const { position, color } = readPosition(text);
    // This history holds one key and no quiet moves, so a result can only come from mate,
    // stalemate or too little material.
    expect(judgeChessPosition(position, color, startChessHistory(position))).toBe(ending);
  });

  test.each([
    ['one knight', '4k3/8/8/8/8/8/8/4K1N1', true],
    ['two knights', '4k3/8/8/8/8/8/8/1N2K1N1', false],
    ['bishops on one square colour', '2b1k3/8/8/8/8/8/8/4KB2', true],
    ['bishops on both square colours', '4kb2/8/8/8/8/8/8/4KB2', false],
    ['a pawn', '4k3/8/8/8/8/8/P7/4K3', false],
  ])('material: %s', (_name, rows, expected) => {
    expect(hasInsufficientMaterial(readPosition(rows).position.board)).toBe(expected);
  });

  test('the third return of a position and the fiftieth quiet move of both sides are draws', () => {
    let position = createChessPosition();
    let history = startChessHistory(position);
    const endings: unknown[] = [];
    // Both sides move a knight out and back twice. The start position is already in the history,
    // returns after the fourth move and again after the eighth, which makes three. The positions
    // in between occur twice at most.
    for (const [index, move] of ['g1f3', 'g8f6', 'f3g1', 'f6g8', 'g1f3', 'g8f6', 'f3g1', 'f6g8'].entries()) {
      position = play(position, move);
      // Even indexes are white's moves, after which black is to move.
      const toMove = index % 2 === 0 ? 'black' : 'white';
      history = extendChessHistory(history, position, toMove);
      endings.push(judgeChessPosition(position, toMove, history));
    }
    expect(endings).toEqual([null, null, null, null, null, null, null, 'draw']);
    const start = createChessPosition();
    // Sets the counter directly instead of playing a hundred moves. It counts half moves, so fifty
    // by each side are 100, and 99 is still not enough.
    const judgeAfter = (quietMoves: number) =>
      judgeChessPosition(start, 'white', { ...startChessHistory(start), quietMoves });
    expect([judgeAfter(99), judgeAfter(100)]).toEqual([null, 'draw']);
    // A pawn move cannot be undone, so it restarts the count.
    const pawnMoved = play(position, 'e2e4');
    expect(extendChessHistory(history, pawnMoved, 'black')).toMatchObject({ quietMoves: 0 });
  });
});
