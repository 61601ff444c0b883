import sharp from 'sharp';
import type { BoardCell } from '#rules/boardCell.ts';
import type { TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { boardOf, type MatchTable, type Seat } from './matchTable.ts';

/** Centre of a cell on the screen. */
async function pointOf({ page }: Seat, { row, col }: BoardCell) {
  const box = await boardOf(page).boundingBox();
  if (!box) throw new Error('There is no board');
  const cell = 0.8 / 3;
  return {
    x: box.x + box.width * (0.5 + cell * (col - 1)),
    y: box.y + box.height * (0.5 + cell * (row - 1)),
  };
}

export async function tap(seat: Seat, cell: BoardCell) {
  const { x, y } = await pointOf(seat, cell);
  await seat.page.touchscreen.tap(x, y);
}

/** The strokes of an X cross in the centre of its cell. */
export async function showsCross(seat: Seat, cell: BoardCell): Promise<boolean> {
  const clip = { ...(await pointOf(seat, cell)), width: 1, height: 1 };
  const { channels } = await sharp(await seat.page.screenshot({ clip })).stats();
  return channels.every(({ max }) => max < 64);
}

/** Result of each player's last match. */
export const readOutcomes = (table: MatchTable<TicTacToeState>) =>
  Promise.all(
    table.seats.map(async ({ player }) => {
      const { body } = await player.call<{ outcome: string }[]>('GET', '/games/results/recent');
      return body[0]?.outcome;
    }),
  );
