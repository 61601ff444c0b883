import type { BoardCell } from '#runtime/rules/boardCell.ts';
import {
  type QuoridorSide,
  type QuoridorWall,
  quoridorBoardSize,
  quoridorSlotCount,
} from '#runtime/rules/quoridor/paths.ts';

/*
 * The viewer's own side lies at the bottom of the screen. For "top" the board is mirrored: rows change places,
 * columns stay. Whatever is drawn is in these display coordinates, whatever is judged or sent in the board's own.
 */

export function toDisplayCell({ row, col }: BoardCell, viewer: QuoridorSide): BoardCell {
  return { row: viewer === 'top' ? quoridorBoardSize - 1 - row : row, col };
}

export function toDisplayWall(wall: QuoridorWall, viewer: QuoridorSide): QuoridorWall {
  return viewer === 'top' ? { ...wall, row: quoridorSlotCount - 1 - wall.row } : wall;
}

/** A mirror image of the mirror image is the original. */
export const fromDisplayCell = toDisplayCell;
export const fromDisplayWall = toDisplayWall;

/** The wall whose centre is nearest to a point, which is given in cells from the board's top left corner. */
export function wallAtBoardPoint(
  x: number,
  y: number,
  orientation: QuoridorWall['orientation'],
): QuoridorWall {
  const toSlot = (place: number) => Math.min(quoridorSlotCount - 1, Math.max(0, Math.round(place) - 1));
  return { orientation, row: toSlot(y), col: toSlot(x) };
}

/** Sizes of walls, in cells. */
const horizontalThickness = 0.34;
/** Walls stand: most of a horizontal one is seen above the line on which it lies. */
const horizontalRise = 0.78 * horizontalThickness;
const verticalThickness = 0.24;
const verticalOverhang = 0.02;

/** Where a wall is drawn, in percent of the board. */
export function wallRect({ orientation, row, col }: QuoridorWall) {
  const [left, top, width, height] =
    orientation === 'horizontal'
      ? [col, row + 1 - horizontalRise, 2, horizontalThickness]
      : [
          col + 1 - verticalThickness / 2,
          row - verticalOverhang,
          verticalThickness,
          2 + 2 * verticalOverhang,
        ];
  const percent = (cells: number) => (cells * 100) / quoridorBoardSize;
  return { left: percent(left), top: percent(top), width: percent(width), height: percent(height) };
}

export interface QuoridorWallJoins {
  joinLeft: boolean;
  joinRight: boolean;
  joinTop: boolean;
  joinBottom: boolean;
}

/** The ends at which another wall goes on in the same line. */
export function getWallJoins(
  { orientation, row, col }: QuoridorWall,
  walls: readonly QuoridorWall[],
): QuoridorWallJoins {
  const continues = (along: 'horizontal' | 'vertical', rows: number, cols: number) =>
    orientation === along &&
    walls.some((wall) => wall.orientation === along && wall.row === row + rows && wall.col === col + cols);
  return {
    joinLeft: continues('horizontal', 0, -2),
    joinRight: continues('horizontal', 0, 2),
    joinTop: continues('vertical', -2, 0),
    joinBottom: continues('vertical', 2, 0),
  };
}
