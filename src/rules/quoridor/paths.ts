import type { BoardCell } from '../boardCell.ts';

export const quoridorBoardSize = 9;
/** Walls are centred on the grid points between four cells: slots 0 to 7 in both directions. */
export const quoridorSlotCount = quoridorBoardSize - 1;

/** Side on which a player starts: "bottom" has to reach row 0, "top" row 8. */
export type QuoridorSide = 'bottom' | 'top';

export interface QuoridorWall {
  /** A horizontal wall is below the cells of its row, a vertical one to the right of the cells of its column. */
  orientation: 'horizontal' | 'vertical';
  /** Slot, 0 to 7. The wall covers the cell at its slot and the next one along its direction. */
  row: number;
  col: number;
}

/** True for slots with a wall, by orientation, row and column. */
export type QuoridorWallGrid = Record<QuoridorWall['orientation'], boolean[][]>;

/** Up, down, left, right; every search uses this order. */
export const quoridorDirections: readonly BoardCell[] = [
  { row: -1, col: 0 },
  { row: 1, col: 0 },
  { row: 0, col: -1 },
  { row: 0, col: 1 },
];

export function buildWallGrid(walls: readonly QuoridorWall[]): QuoridorWallGrid {
  const emptyGrid = () =>
    Array.from({ length: quoridorSlotCount }, () => new Array<boolean>(quoridorSlotCount).fill(false));
  const grid: QuoridorWallGrid = { horizontal: emptyGrid(), vertical: emptyGrid() };
  for (const { orientation, row, col } of walls) {
    const slots = grid[orientation][row];
    if (slots) slots[col] = true;
  }
  return grid;
}

export function isInsideQuoridorBoard({ row, col }: BoardCell): boolean {
  const isInRange = (value: number) => Number.isInteger(value) && value >= 0 && value < quoridorBoardSize;
  return isInRange(row) && isInRange(col);
}

/** True when the cells are neighbours without a wall between them. */
export function isStepOpen(from: BoardCell, to: BoardCell, walls: QuoridorWallGrid): boolean {
  if (!isInsideQuoridorBoard(from) || !isInsideQuoridorBoard(to)) return false;
  if (Math.abs(from.row - to.row) + Math.abs(from.col - to.col) !== 1) return false;
  const { horizontal, vertical } = walls;
  if (from.row !== to.row) {
    const slots = horizontal[Math.min(from.row, to.row)];
    return !slots?.[from.col] && !slots?.[from.col - 1];
  }
  const col = Math.min(from.col, to.col);
  return !vertical[from.row]?.[col] && !vertical[from.row - 1]?.[col];
}

export function getQuoridorGoalRow(side: QuoridorSide): number {
  return side === 'bottom' ? 0 : quoridorBoardSize - 1;
}

/**
 * Cells of a shortest path to the side's goal row, without the start and including the goal cell; null when walls block
 * every path. Pawns are ignored.
 */
export function findQuoridorPath(
  start: BoardCell,
  side: QuoridorSide,
  walls: QuoridorWallGrid,
): BoardCell[] | null {
  const goalRow = getQuoridorGoalRow(side);
  const indexOf = (cell: BoardCell) => cell.row * quoridorBoardSize + cell.col;
  const cameFrom = new Map<number, BoardCell | null>([[indexOf(start), null]]);
  const queue = [start];
  for (const cell of queue) {
    if (cell.row === goalRow) {
      const path: BoardCell[] = [];
      let step = cell;
      for (let previous = cameFrom.get(indexOf(step)); previous; previous = cameFrom.get(indexOf(step))) {
        path.unshift(step);
        step = previous;
      }
      return path;
    }
    for (const direction of quoridorDirections) {
      const next = { row: cell.row + direction.row, col: cell.col + direction.col };
      if (!isStepOpen(cell, next, walls) || cameFrom.has(indexOf(next))) continue;
      cameFrom.set(indexOf(next), cell);
      queue.push(next);
    }
  }
  return null;
}
