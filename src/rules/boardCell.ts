/** A square of a board; row 0 is the top row of the board as stored, column 0 the left one. */
export interface BoardCell {
  row: number;
  col: number;
}

export function isSameCell(a: BoardCell, b: BoardCell): boolean {
  return a.row === b.row && a.col === b.col;
}

/** Key of a cell, such as "3:4". */
export function cellKey(cell: BoardCell): string {
  return `${cell.row}:${cell.col}`;
}
