import type { CSSProperties } from 'react';
import type { ChessSlidingPiece } from './slides.ts';

/** The match page shows the result after it. */
export const checkmateCinematicMs = 1650;

/** CSS variable for all parts of the animation. */
export const mateDuration: CSSProperties & Record<'--chess-mate-duration', string> = {
  '--chess-mate-duration': `${checkmateCinematicMs}ms`,
};

export interface ChessMateCinematic {
  move: ChessSlidingPiece;
  /** `transform-origin` of the board's zoom: the mated king's square. */
  cameraOrigin: string;
  /** Position of the target square in the window, and the piece's path to it. */
  spriteStyle: CSSProperties & Record<`--chess-mate-${string}`, string>;
}

const clamp = (value: number, margin: number, length: number) =>
  Math.max(margin, Math.min(value, length - margin));

/**
 * Path of the mating piece from its square through the middle of the scene to its target. `boardElement` has the size
 * of the 64 squares. Null while it has no size.
 */
export function getCheckmateCinematic(
  move: ChessSlidingPiece,
  boardElement: Pick<Element, 'getBoundingClientRect'>,
  startsAtDestination: boolean,
): ChessMateCinematic | null {
  const board = boardElement.getBoundingClientRect();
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
  return {
    move,
    cameraOrigin: `${end.x - board.left}px ${end.y - board.top}px`,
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
