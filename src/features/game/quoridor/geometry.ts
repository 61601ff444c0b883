import type { BoardCell } from '#rules/boardCell.ts';
import {
  type QuoridorSide,
  type QuoridorWall,
  quoridorBoardSize,
  quoridorSlotCount,
} from '#rules/quoridor/paths.ts';

/* The viewer's own side is at the bottom of the screen. For "top" the board is mirrored vertically: rows change,
   columns stay. Drawing uses these display coordinates; rules and messages use board coordinates. */

export function toDisplayCell({ row, col }: BoardCell, viewer: QuoridorSide): BoardCell {
  return { row: viewer === 'top' ? quoridorBoardSize - 1 - row : row, col };
}

export function toDisplayWall(wall: QuoridorWall, viewer: QuoridorSide): QuoridorWall {
  return viewer === 'top' ? { ...wall, row: quoridorSlotCount - 1 - wall.row } : wall;
}

/** Mirroring is its own inverse. */
export const fromDisplayCell = toDisplayCell;
export const fromDisplayWall = toDisplayWall;

/** The wall whose centre is nearest to a point, in cells from the board's top left corner. */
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
/** Walls are drawn standing: most of a horizontal one is above its grid line. */
const horizontalRise = 0.78 * horizontalThickness;
const verticalThickness = 0.24;
const verticalOverhang = 0.02;

/** Position and size of a wall in per cent of the board. */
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

/** Ends at which another wall continues in the same line. */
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
