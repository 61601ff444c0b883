/*
 * Plays Quoridor on two phones, one for each seat, in a match whose state the tests overwrite on
 * the server. setUp lays a position and waits until both phones show it; the tests then tap cells
 * or drag walls, and expectPosition compares both screens with the expected board. All tests share
 * one table, so a running match is reused and a new one starts only when there is none. Red's
 * board is drawn with its rows reversed, and the helpers convert rows for that page. Blue's phone
 * gets the server's messages late, which makes its own predictions visible.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { BoardCell } from '#rules/boardCell.ts';
import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import type { QuoridorState } from '#rules/quoridor/quoridor.ts';
import { drawFinger } from './kit/finger.ts';
import { LayableTable, turnFrom } from './kit/layableTable.ts';
import { waitFor } from './kit/matchTable.ts';

let game: LayableTable<QuoridorState>;
/** Blue starts in row 8 and has to server row 0. */
let blue: Page;
let red: Page;
/** Delay of the server's answers: until then blue's phone shows its own prediction. */
const answerDelayMs = 700;

/**
 * Only messages from the server wait; what the phone sends goes on at once. The equal delay keeps
 * their order. The route must be set before the page opens its socket, since later routing does
 * not touch an open one.
 */
const delayAnswers = (page: Page) =>
  page.routeWebSocket(/socket\.io/, (phone) => {
    const line = phone.connectToServer();
    line.onMessage((message) => void setTimeout(() => phone.send(message), answerDelayMs));
  });

beforeAll(async () => {
  game = await LayableTable.open('quoridor', [], async (page, seat) => {
    if (seat === 0) await delayAnswers(page);
  });
  [blue, red] = game.pages;
});
afterAll(() => game?.close());
beforeEach(async () => {
  if (!(await game.table.readMatch())) await game.table.start();
});

const cell = (row: number, col: number): BoardCell => ({ row, col });
/**
 * A wall is named by the cell up and left of its centre. lying(3, 4) runs between rows 3 and 4,
 * along columns 4 and 5.
 */
const lying = (row: number, col: number): QuoridorWall => ({ orientation: 'horizontal', row, col });
const standing = (row: number, col: number): QuoridorWall => ({ orientation: 'vertical', row, col });

interface Position {
  blue: BoardCell;
  red: BoardCell;
  walls?: QuoridorWall[];
}

/** Replaces the position of the running match, with blue on turn. */
async function setUp(position: Position) {
  // Blue is the player of side 'bottom' and the first in the list, who gets the turn. Each side
  // has 5 walls again, whatever earlier tests have used.
  await game.lay((state) => ({
    ...state,
    players: state.players.map((player) => ({
      ...player,
      position: player.side === 'bottom' ? position.blue : position.red,
      wallsRemaining: 5,
    })),
    walls: position.walls ?? [],
    lastMove: null,
    currentTurnUserId: state.players[0]?.id ?? null,
    ...turnFrom(Date.now()),
  }));
  await expectPosition(position);
}

/** What a phone displays, converted to board coordinates. */
const readBoard = (page: Page, isMirrored: boolean) =>
  page.evaluate((isMirrored) => {
    // Without a board the result is null, so a poll simply tries again.
    const grid = document.querySelector('.quoridor-grid')?.getBoundingClientRect();
    if (!grid) return null;
    /** Centre of an element, in cells from the board's top left corner. */
    const find = (selector: string) =>
      [...document.querySelectorAll(selector)].map((element) => {
        const { left, top, width, height } = element.getBoundingClientRect();
        const y = (9 * (top + height / 2 - grid.top)) / grid.height;
        // Only rows are reversed. Red's phone draws row 0 at the bottom with its centre at 8.5,
        // and 9 - 8.5 = 0.5 falls into row 0 again.
        return [isMirrored ? 9 - y : y, (9 * (left + width / 2 - grid.left)) / grid.width] as const;
      });
    // The centre of a pawn lies in the middle of a cell, so rounding down gives the cell: 3.5
    // becomes 3.
    const cellOf = (selector: string) =>
      find(selector).map(([y, x]) => `${Math.floor(y)}:${Math.floor(x)}`)[0];
    // The centre of a wall lies on a crossing of grid lines, one further than its cell: 4 and 5
    // become 3:4. Rounding absorbs fractions of a pixel.
    const slotsOf = (orientation: string) =>
      find(`.quoridor-wall[data-orientation=${orientation}]:not(.quoridor-wall-preview)`).map(
        ([y, x]) => `${orientation}:${Math.round(y) - 1}:${Math.round(x) - 1}`,
      );
    return {
      blue: cellOf('.quoridor-pawn[data-side=bottom]'),
      red: cellOf('.quoridor-pawn[data-side=top]'),
      walls: [...slotsOf('horizontal'), ...slotsOf('vertical')].sort(),
    };
  }, isMirrored);

const isAtRest = (page: Page) =>
  page.evaluate(() => {
    const pawns = [...document.querySelectorAll('.quoridor-pawn')];
    // Only CSS transitions count as movement; another kind of animation on a pawn does not hold up
    // the wait.
    const isGliding = pawns.some((pawn) => pawn.getAnimations().some((one) => one instanceof CSSTransition));
    return !isGliding && !document.querySelector('.quoridor-held-wall');
  });

/** Waits until both phones show this position and nobody is dragging a wall. */
async function expectPosition(position: Position) {
  const keyOf = ({ row, col }: BoardCell) => `${row}:${col}`;
  const expected = {
    blue: keyOf(position.blue),
    red: keyOf(position.red),
    walls: (position.walls ?? []).map((wall) => `${wall.orientation}:${keyOf(wall)}`).sort(),
  };
  for (const page of [blue, red]) {
    await expect.poll(() => readBoard(page, page === red)).toEqual(expected);
    await waitFor('rest', () => isAtRest(page));
  }
}

/**
 * The labels count rows from 1 as each player sees them: row 3 is 4 for blue and 6 for red.
 * Columns are the same for both.
 */
const tap = (page: Page, { row, col }: BoardCell) =>
  page.getByLabel(`خانه ${page === red ? 9 - row : row + 1}-${col + 1}`, { exact: true }).tap();

/** Drags a wall from its button until it is over its slot. */
async function dragWall(
  page: Page,
  { orientation, row, col }: QuoridorWall,
  whileHeld?: () => Promise<void>,
) {
  const name = orientation === 'horizontal' ? 'دیوار افقی' : 'دیوار عمودی';
  const button = await page.getByRole('button', { name }).boundingBox();
  const grid = await page.locator('.quoridor-grid').boundingBox();
  if (!button || !grid) throw new Error('There is no board');
  const start = { x: button.x + button.width / 2, y: button.y + button.height / 2 };
  const line = page === red ? 8 - row : row + 1;
  const end = { x: grid.x + (grid.width * (col + 1)) / 9, y: grid.y + (grid.height * line) / 9 + 56 };
  await drawFinger(page, start, end, whileHeld);
}

/** Records in every frame the row at which blue's pawn is drawn. */
const watchBlue = (page: Page) =>
  page.evaluate(() => {
    const rows: number[] = [];
    Object.assign(window, { blueRows: rows });
    const look = () => {
      const grid = document.querySelector('.quoridor-grid')?.getBoundingClientRect();
      const pawn = document.querySelector('.quoridor-pawn[data-side=bottom]')?.getBoundingClientRect();
      if (grid && pawn) rows.push((9 * (pawn.top - grid.top)) / grid.height);
      requestAnimationFrame(look);
    };
    look();
  });

it('jumps over the other pawn in one sweep, though the server answers late', async () => {
  await setUp({ blue: cell(5, 4), red: cell(4, 4) });
  await watchBlue(blue);
  await tap(blue, cell(3, 4));
  await expectPosition({ blue: cell(3, 4), red: cell(4, 4) });
  // Long enough for the late answer to arrive as well, so that a pawn set back by it would be
  // recorded.
  await blue.waitForTimeout(answerDelayMs);
  const rows = await blue.evaluate(() => ('blueRows' in window ? (window.blueRows as number[]) : []));
  expect(rows.length).toBeGreaterThan(10);
  // Rows may only fall, apart from 0.01 for rounding, and the first is compared with the starting
  // row 5. A series like 5, 4.2, 3 passes; a return from 3 to 5 fails.
  for (const [index, row] of rows.entries()) expect(row).toBeLessThanOrEqual((rows[index - 1] ?? 5) + 0.01);

  // A wall behind the opponent's pawn blocks the jump, so the diagonal steps are legal.
  const closed = { blue: cell(5, 4), red: cell(4, 4), walls: [lying(3, 4)] };
  await setUp(closed);
  // Back to (6,4), sideways to (5,3) and (5,5), and diagonally to (4,3) and (4,5).
  expect(await blue.locator('.quoridor-soft-cell__legal').count()).toBe(5);
  // The blocked jump must do nothing and leave blue on turn for the next tap.
  await tap(blue, cell(3, 4));
  await tap(blue, cell(4, 5));
  await expectPosition({ ...closed, blue: cell(4, 5) });
});

it('places walls from both seats', async () => {
  const position = { blue: cell(8, 4), red: cell(0, 4) };
  await setUp(position);
  // On a small screen the dragged wall is over the board as soon as its button is touched.
  await blue.setViewportSize({ width: 360, height: 640 });
  // A mere tap on the button must not place a wall; the check after the drag expects just one.
  await blue.getByRole('button', { name: 'دیوار افقی' }).tap();
  await dragWall(blue, lying(0, 4));
  await expectPosition({ ...position, walls: [lying(0, 4)] });
  await dragWall(red, standing(6, 3));
  await expectPosition({ ...position, walls: [lying(0, 4), standing(6, 3)] });
});

it('refuses the wall that would close the last way', async () => {
  // The lying walls close columns 0 to 7 between rows 4 and 5, so column 8 is the only way. The
  // standing wall shuts it off from column 7 in rows 5 and 6, so it can only be entered from row 7
  // or 8.
  const walls = [lying(4, 0), lying(4, 2), lying(4, 4), lying(4, 6), standing(5, 7)];
  const position = { blue: cell(8, 4), red: cell(0, 4), walls };
  await setUp(position);
  const { version } = game.match;
  // This wall would cover columns 7 and 8 between rows 6 and 7 and cut off column 8. The later one
  // at columns 5 and 6 leaves it open.
  await dragWall(blue, lying(6, 7), () => blue.locator('.quoridor-wall-preview--illegal').waitFor());
  await expectPosition(position);
  expect(game.match.version).toBe(version);
  await dragWall(blue, lying(6, 5), () => blue.locator('.quoridor-wall-preview--legal').waitFor());
  await expectPosition({ ...position, walls: [...walls, lying(6, 5)] });
});

it('takes back what the server refuses', async () => {
  const position = { blue: cell(6, 2), red: cell(2, 6) };
  await setUp(position);
  const moves: [move: () => Promise<void>, foreseen: object][] = [
    [() => tap(blue, cell(5, 2)), { blue: '5:2' }],
    [() => dragWall(blue, standing(3, 3)), { walls: ['vertical:3:3'] }],
  ];
  for (const [move, foreseen] of moves) {
    game.changeSilently();
    await move();
    // The prediction shows only until the delayed refusal arrives; then the old position must
    // return.
    await expect.poll(() => readBoard(blue, false)).toMatchObject(foreseen);
    await expectPosition(position);
  }
  await tap(blue, cell(5, 2));
  await expectPosition({ ...position, blue: cell(5, 2) });
});

it('ends when a pawn reaches the other side', async () => {
  await setUp({ blue: cell(1, 1), red: cell(4, 7) });
  await tap(blue, cell(0, 1));
  await Promise.all([blue.getByText('بردی!').waitFor(), red.getByText('باختی!').waitFor()]);
  await Promise.all([blue, red].map((page) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
});
