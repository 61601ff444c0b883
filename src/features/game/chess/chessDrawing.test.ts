/*
 * Checks the calculations behind the drawing without rendering anything: paths, highlights,
 * sliding pieces, the cut-outs of the atlas and the scene of a mate. Positions come from playing
 * real moves through the rules, and squares are written in algebraic notation in both input and
 * expectations. The mate tests replace the window and the measured elements with fixed boxes, so
 * that each expected pixel can be worked out by hand.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { ChessPosition } from '#rules/chess/chess.ts';
import { createChessPosition, playChessMove } from '#rules/chess/match.ts';
import type { ChessPiece } from '#rules/chess/pieces.ts';
import { getCheckmateCinematic } from './checkmateCinematic.ts';
import { getChessTargetHighlights } from './highlights.ts';
import { chessAtlasStyle } from './skins.ts';
import { getMovingPieces } from './slides.ts';
import { chessMovePath, getSquareName } from './squares.ts';

/**
 * Row 0 is rank 8 and 97 is the code of "a", so "e2" becomes row 6, column 4.
 */
const square = (name: string) => ({ row: 8 - Number(name[1]), col: name.charCodeAt(0) - 97 });

/**
 * Each move is played on the result of the one before, so the list must alternate between white
 * and black.
 */
function play(...moves: string[]) {
  return moves.reduce((position, move) => {
    const [from = '', to = ''] = move.split('-');
    return playChessMove(position, { from: square(from), to: square(to) });
  }, createChessPosition());
}

it.each([
  ['a1', 'd4', 'a1 b2 c3 d4'],
  ['e8', 'c8', 'e8 d8 c8'],
  ['h2', 'h4', 'h2 h3 h4'],
  ['g8', 'f6', 'g8 f6'],
])('the way from %s to %s', (from, to, path) => {
  expect(chessMovePath(square(from), square(to)).map(getSquareName).join(' ')).toBe(path);
});

describe('highlights', () => {
  // Names come in the map's order: the selected square first, then the targets as the rules list
  // them.
  const show = (position: ChessPosition, selected: string) =>
    [...getChessTargetHighlights(position, 'white', square(selected), 'white').values()].map(
      (highlight) => `${getSquareName(highlight.square)} ${highlight.kind}`,
    );

  it('call a capture in passing a capture, though the square is empty', () => {
    // Black's pawn lands on d5 beside the one on e5. The target d6 is empty, and only the pawn's
    // change of column marks it as a capture.
    expect(show(play('e2-e4', 'a7-a6', 'e4-e5', 'd7-d5'), 'e5')).toEqual([
      'e5 legal',
      'e6 legal',
      'd6 capture',
    ]);
  });
});

it('castling moves two pieces, turned for black', () => {
  const { board, lastMove } = play('e2-e4', 'a7-a6', 'g1-f3', 'a6-a5', 'f1-e2', 'a5-a4', 'e1-g1');
  const ways = getMovingPieces(board, lastMove, 'black').map(
    ({ piece, from, to }) => `${piece.type} ${getSquareName(from)}-${getSquareName(to)}`,
  );
  // Rotation turns e1 (row 7, column 4) into row 0, column 3, which is d8. The names are therefore
  // places on black's screen, not squares of the board.
  expect(ways).toEqual(['king d8-b8', 'rook a8-c8']);
});

it.each([
  [{ type: 'knight', color: 'black' }, 677, 1189],
  [{ type: 'king', color: 'white' }, 37, 1029],
] as [ChessPiece, number, number][])('%o is cut out of the atlas at %d, %d', (piece, left, top) => {
  // A CSS position in percent applies to the picture's size minus the box's. The knight's 677 is
  // stored as 677 / 874, about 77.5%, and multiplying by 1024 - 150 gives the pixels back.
  const { backgroundPosition, backgroundSize } = chessAtlasStyle('atlas.webp', piece);
  const percents = (text: unknown) => String(text).split(' ').map(Number.parseFloat);
  const [x = 0, y = 0] = percents(backgroundPosition);
  expect([(x / 100) * (1024 - 150), (y / 100) * (1344 - 150)]).toEqual([
    expect.closeTo(left),
    expect.closeTo(top),
  ]);
  expect(percents(backgroundSize)).toEqual([expect.closeTo(682.67), expect.closeTo(896)]);
});

describe('the scene of a mate', () => {
  const [move] = getMovingPieces(play('h2-h4').board, play('h2-h4').lastMove, 'white');
  const boxOf = (left: number, top: number, width: number, height = width) => ({
    getBoundingClientRect: () => ({ left, top, width, height }),
  });
  /** The target is h4, whose centre is at 310, 480. */
  const sceneOf = (king: string, { width = 320, startsAtDestination = false } = {}) =>
    move &&
    getCheckmateCinematic({
      move,
      king: square(king),
      board: boxOf(10, 300, width),
      frame: boxOf(0, 260, 340, 400),
      startsAtDestination,
    });
  // The scene reads the window's size to keep the piece inside it.
  beforeAll(() => void vi.stubGlobal('window', { innerWidth: 340, innerHeight: 800 }));
  afterAll(() => void vi.unstubAllGlobals());

  it('stays inside the window and starts where the viewer left the piece', () => {
    const flown = sceneOf('e8');
    // The piece keeps 64 pixels of distance from the edge.
    expect(flown?.spriteStyle).toMatchObject({ left: 290, top: 460, '--chess-mate-start-y': '80px' });
    // A square is 320 / 8 = 40 pixels, so the margin is 1.6 * 40 = 64. The centre at 310 is pulled
    // back to 340 - 64 = 276, which is 34 to the left.
    expect(flown?.spriteStyle['--chess-mate-focus-x']).toBe('-34px');
    expect(sceneOf('e8', { startsAtDestination: true })?.spriteStyle['--chess-mate-start-y']).toBe('0px');
  });

  // The second number is the zoom at which the king's square meets the edge of the frame. For a4
  // the left edge is 310 from the target and the king's far side 300, giving about 1.03. For h8,
  // 220 / 180 is just above the limit of 1.22, so the limit holds.
  it.each([
    ['g5', 1.22],
    ['a4', 310 / 300],
    ['h8', 220 / 180],
    ['g1', 180 / 140],
    ['a8', 310 / 300],
  ])('shows the mated king on %s', (king, most) => {
    expect(sceneOf(king)?.cameraZoom).toBeCloseTo(Math.min(1.22, most));
  });

  it('is left out while the board has no size', () => {
    expect(sceneOf('e8', { width: 0 })).toBeNull();
  });
});
