import type { CSSProperties } from 'react';
import type { BoardCell } from '#rules/boardCell.ts';
import type { ChessSlidingPiece } from './slides.ts';

/** The match page shows the result after it. */
export const checkmateCinematicMs = 1650;

export interface ChessMateCinematic {
  move: ChessSlidingPiece;
  /** `transform-origin` of the board's zoom: the target square. */
  cameraOrigin: string;
  cameraZoom: number;
  /** Position of the target square in the window, and the piece's path to it. */
  spriteStyle: CSSProperties & Record<`--chess-mate-${string}`, string>;
}

/** CSS variables for all parts of the animation. */
export const mateVariables = (
  cinematic: ChessMateCinematic | null,
): CSSProperties & Record<`--chess-mate-${string}`, string | number> => ({
  '--chess-mate-duration': `${checkmateCinematicMs}ms`,
  '--chess-mate-zoom': cinematic?.cameraZoom ?? 1,
});

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;
type Measured = { getBoundingClientRect(): Box };

const strongestZoom = 1.22;

/** How far a line can be zoomed about `origin` until a stretch of it touches an end of the visible part. */
function zoomUntil(origin: number, [from, to]: [number, number], [start, end]: [number, number]) {
  const before = from < origin ? (origin - start) / (origin - from) : Infinity;
  const after = to > origin ? (end - origin) / (to - origin) : Infinity;
  return Math.min(before, after);
}

const clamp = (value: number, margin: number, length: number) =>
  Math.max(margin, Math.min(value, length - margin));

interface CheckmateScene {
  /** The mating piece. */
  move: ChessSlidingPiece;
  /** The mated king's square on the screen. */
  king: BoardCell;
  /** The 64 squares. */
  board: Measured;
  /** The area around them in which the zoomed king must stay. */
  frame: Measured;
  startsAtDestination: boolean;
}

/**
 * Path of the mating piece from its square through the middle of the scene to its target. Null while the board has no
 * size.
 */
export function getCheckmateCinematic({
  move,
  king,
  startsAtDestination,
  ...elements
}: CheckmateScene): ChessMateCinematic | null {
  const board = elements.board.getBoundingClientRect();
  const frame = elements.frame.getBoundingClientRect();
  if (board.width === 0) return null;
  const cell = board.width / 8;
  const centerOf = ({ row, col }: { row: number; col: number }) => ({
    x: board.left + (col + 0.5) * cell,
    y: board.top + (row + 0.5) * cell,
  });
  const end = centerOf(move.to);
  const start = startsAtDestination ? end : centerOf(move.from);
  const margin = 1.6 * cell;
  const focus = {
    x: clamp(end.x + 0.28 * (start.x - end.x), margin, window.innerWidth),
    y: clamp(end.y + 0.28 * (start.y - end.y) - 0.65 * cell, margin, window.innerHeight),
  };
  const kingLeft = board.left + king.col * cell;
  const kingTop = board.top + king.row * cell;
  const cameraZoom = Math.min(
    strongestZoom,
    zoomUntil(end.x, [kingLeft, kingLeft + cell], [frame.left, frame.left + frame.width]),
    zoomUntil(end.y, [kingTop, kingTop + cell], [frame.top, frame.top + frame.height]),
  );
  return {
    move,
    cameraOrigin: `${end.x - board.left}px ${end.y - board.top}px`,
    cameraZoom: Math.max(1, cameraZoom),
    spriteStyle: {
      left: end.x - cell / 2,
      top: end.y - cell / 2,
      width: cell,
      height: cell,
      '--chess-mate-start-x': `${start.x - end.x}px`,
      '--chess-mate-start-y': `${start.y - end.y}px`,
      '--chess-mate-focus-x': `${focus.x - end.x}px`,
      '--chess-mate-focus-y': `${focus.y - end.y}px`,
    },
  };
}
