import type { GameObjects } from 'phaser';
import type { TicTacToeMark } from '#rules/tic-tac-toe/ticTacToe.ts';

export const ticTacToeColors = {
  bg: 0xf8fafc,
  /** 92 per cent opaque ink blended with the background: a transparent colour would be darker at crossings. */
  grid: 0x232a38,
  x: 0x111827,
  o: 0xef4444,
  hover: 0x94a3b8,
  win: 0x22c55e,
};

interface Point {
  x: number;
  y: number;
}

/** Light comes from above: a thing's upper edge is lighter than its face, its lower edge darker. */
interface Shades {
  upper: number;
  face: number;
  lower: number;
}

const tileShades: Shades = { upper: 0xfff3df, face: 0xfbe6c6, lower: 0xd3a677 };
const markShades: Record<TicTacToeMark, Shades> = {
  X: { upper: 0x64708a, face: ticTacToeColors.x, lower: 0x000308 },
  O: { upper: 0xff9d94, face: ticTacToeColors.o, lower: 0xa81e2f },
};

/** Phaser's lines have square ends. */
export function drawRoundLine(
  drawing: GameObjects.Graphics,
  from: Point,
  to: Point,
  width: number,
  color: number,
) {
  drawing.lineStyle(width, color).lineBetween(from.x, from.y, to.x, to.y).fillStyle(color);
  for (const { x, y } of [from, to]) drawing.fillCircle(x, y, width / 2);
}

/** A raised tile round the given centre. */
export function drawTile(drawing: GameObjects.Graphics, { x, y }: Point, side: number) {
  const radius = 0.16 * side;
  const left = x - side / 2;
  const top = y - side / 2;
  const rim = 0.035 * side;
  const thickness = 0.08 * side;
  drawing.fillStyle(tileShades.lower).fillRoundedRect(left, top, side, side, radius);
  drawing.fillStyle(tileShades.upper).fillRoundedRect(left, top, side, side - thickness, radius);
  drawing.fillStyle(tileShades.face).fillRoundedRect(left, top + rim, side, side - thickness - rim, radius);
}

/** Only the lower edge reaches beyond the stroke, as the tile's does. */
export function drawMark(drawing: GameObjects.Graphics, mark: TicTacToeMark, half: number, width: number) {
  const { face, lower, upper } = markShades[mark];
  const layers = [
    { color: lower, stroke: width, drop: 0.4 * width },
    { color: upper, stroke: width, drop: 0 },
    { color: face, stroke: 0.78 * width, drop: 0.11 * width },
  ];
  for (const { color, drop, stroke } of layers) {
    if (mark === 'O') {
      drawing.lineStyle(stroke, color).strokeCircle(0, drop, half);
      continue;
    }
    for (const side of [-half, half]) {
      drawRoundLine(drawing, { x: side, y: drop - half }, { x: -side, y: drop + half }, stroke, color);
    }
  }
}
