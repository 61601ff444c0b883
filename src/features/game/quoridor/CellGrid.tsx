/*
 * Draws the cells as buttons in display coordinates and marks the legal targets. The rules stay
 * with the parent: a tap is passed on for any cell while the viewer can move, and onTap decides
 * whether it is a move or a mistake.
 */
import type { MouseEvent } from 'react';
import { type BoardCell, cellKey } from '#rules/boardCell.ts';
import { type QuoridorSide, quoridorBoardSize } from '#rules/quoridor/paths.ts';

interface CellGridProps {
  viewer: QuoridorSide;
  /** Keys of the cells that the viewer's pawn may move to, in display coordinates. */
  targets: ReadonlySet<string>;
  canMove: boolean;
  onTap: (cell: BoardCell) => void;
}

/**
 * Row by row from the top left. With nine columns, index 10 is row 1, column 1.
 */
const displayCells = Array.from({ length: quoridorBoardSize ** 2 }, (_, index) => ({
  row: Math.floor(index / quoridorBoardSize),
  col: index % quoridorBoardSize,
}));

/**
 * The viewer's side is at the bottom of the display and the opposite side at the top; rows between
 * them get undefined, so React omits their attribute.
 */
const sideOfRow = (row: number, viewer: QuoridorSide): QuoridorSide | undefined => {
  if (row === quoridorBoardSize - 1) return viewer;
  if (row === 0) return viewer === 'top' ? 'bottom' : 'top';
};

export function CellGrid({ viewer, targets, canMove, onTap }: CellGridProps) {
  const tap = ({ currentTarget }: MouseEvent<HTMLElement>, cell: BoardCell) => {
    // Out of turn a tap gives neither a flash nor a call.
    if (!canMove) return;
    currentTarget.animate([{ filter: 'brightness(0.88)' }, { filter: 'brightness(1)' }], {
      duration: 170,
      easing: 'ease-out',
    });
    onTap(cell);
  };
  return (
    <div className="quoridor-cells" data-can-move={canMove || undefined}>
      {displayCells.map((cell) => (
        <button
          key={cellKey(cell)}
          type="button"
          className="quoridor-soft-cell"
          aria-label={`خانه ${cell.row + 1}-${cell.col + 1}`}
          data-side={sideOfRow(cell.row, viewer)}
          onClick={(event) => tap(event, cell)}
        >
          {targets.has(cellKey(cell)) && <span className="quoridor-soft-cell__legal" />}
        </button>
      ))}
    </div>
  );
}
