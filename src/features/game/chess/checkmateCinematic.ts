import type { CSSProperties } from 'react';
import type { ChessSlidingPiece } from './slides.ts';

/** The match screen shows the result only after it. */
export const checkmateCinematicMs = 1650;

/** For the styles of everything that takes part. */
export const mateDuration: CSSProperties & Record<'--chess-mate-duration', string> = {
  '--chess-mate-duration': `${checkmateCinematicMs}ms`,
};

export interface ChessMateCinematic {
  move: ChessSlidingPiece;
  /** The mated square, about which the board comes closer: a transform origin. */
  cameraOrigin: string;
  /** The mated square in the window, with the piece's way to it. */
  spriteStyle: CSSProperties & Record<`--chess-mate-${string}`, string>;
}

const clamp = (value: number, margin: number, length: number) =>
  Math.max(margin, Math.min(value, length - margin));

/**
 * The mating piece flies from its square past the middle of the scene onto its target. `boardElement` shows
 * the 64 squares; null while it has no size.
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
