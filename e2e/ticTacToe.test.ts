import type { Browser } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import type { BoardCell } from '#rules/boardCell.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { getEmptyCells, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { ServerProcess } from '#server/serverProcess.ts';
import { launchBrowser } from './kit/browser.ts';
import { boardOf, MatchTable, type Seat, type ServerMatch, waitFor } from './kit/matchTable.ts';

let browser: Browser;
let server: ServerProcess;
let table: MatchTable<TicTacToeState>;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), ServerProcess.start()]);
  table = await MatchTable.open(browser, server, 'tic_tac_toe', '0912000000');
});
afterAll(async () => {
  await table?.close();
  await browser?.close();
  await server?.close();
});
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

async function tap(seat: Seat, cell: BoardCell) {
  const { x, y } = await pointOf(seat, cell);
  await seat.page.touchscreen.tap(x, y);
}

/** The strokes of an X cross in the centre of its cell. */
async function showsCross(seat: Seat, cell: BoardCell): Promise<boolean> {
  const clip = { ...(await pointOf(seat, cell)), width: 1, height: 1 };
  const { channels } = await sharp(await seat.page.screenshot({ clip })).stats();
  return channels.every(({ max }) => max < 64);
}

interface Turn extends ServerMatch<TicTacToeState> {
  seat: Seat;
}

/** Waits until a player may move; null when the match has ended. */
async function waitForTurn(): Promise<Turn | null> {
  const turn = await waitFor('a turn', async (): Promise<Turn | 'none' | null> => {
    const match = await table.readMatch();
    if (!match) return 'none';
    const { currentTurnUserId, turnStartedAt } = match.state;
    const seat = table.seats.find(({ player }) => player.id === currentTurnUserId);
    return seat && turnStartedAt && Date.parse(turnStartedAt) <= Date.now() ? { ...match, seat } : null;
  });
  return turn === 'none' ? null : turn;
}

/** Both phones show the server's state, after dialogs over the board have been closed. */
const expectSameBoards = () =>
  waitFor('equal boards', async () => {
    for (const { page } of table.seats) {
      const retry = page.getByRole('button', { name: 'تلاش مجدد' });
      if (await retry.isVisible()) await retry.tap();
    }
    const match = await table.readMatch();
    const shown = await Promise.all(table.seats.map((seat) => table.readShown(seat)));
    return shown.every((state) => JSON.stringify(state) === JSON.stringify(match?.state ?? null));
  });

/** Taps a cell for the player on turn, by default the first empty one; false when the match is over. */
async function playNext(cell?: BoardCell): Promise<boolean> {
  const turn = await waitForTurn();
  const target = cell ?? getEmptyCells(turn?.state.board ?? [])[0];
  if (!turn || !target) return false;
  await tap(turn.seat, target);
  await waitFor('the move', async () => (await table.readMatch())?.version !== turn.version);
  return true;
}

const faults: [what: string, happens: (turn: Turn) => Promise<unknown>][] = [
  ['a phone reloads the page', ({ seat }) => seat.page.reload()],
  [
    'a phone is offline for 20 seconds',
    async ({ seat, state }) => {
      seat.phone.expectedErrors.push(/ERR_INTERNET_DISCONNECTED|WebSocket/);
      await seat.page.context().setOffline(true);
      const shown = await table.readShown(seat);
      // This move arrives long after the player's turn.
      const [cell] = getEmptyCells(state.board);
      if (cell) await tap(seat, cell);
      await new Promise((resolve) => setTimeout(resolve, 20_000));
      expect(await table.readShown(seat)).toEqual(shown);
      await seat.page.context().setOffline(false);
    },
  ],
  [
    'the server restarts',
    async () => {
      for (const { phone } of table.seats) phone.expectedErrors.push(/ERR_CONNECTION|WebSocket|\[api\]/);
      await server.kill();
      await server.start();
    },
  ],
  [
    'a cell is tapped twice, and another one with it',
    async ({ seat, state }) => {
      const [first, second] = getEmptyCells(state.board);
      for (const cell of [first, first, second]) if (cell) await tap(seat, cell);
    },
  ],
  [
    'a move arrives twice, and one more on the old state',
    ({ seat, matchId, version, state }) => {
      const [first, second] = getEmptyCells(state.board);
      const move = { matchId, type: 'tic_tac_toe:place', payload: first, baseVersion: version };
      return table.command(
        seat.player,
        [socketEvents.gameAction, { ...move, actionId: 'first' }],
        [socketEvents.gameAction, { ...move, actionId: 'first' }],
        [socketEvents.gameAction, { ...move, payload: second, actionId: 'late' }],
      );
    },
  ],
];

/** Result of each player's last match. */
const readOutcomes = () =>
  Promise.all(
    table.seats.map(async ({ player }) => {
      const { body } = await player.call<{ outcome: string }[]>('GET', '/games/results/recent');
      return body[0]?.outcome;
    }),
  );

describe('a match of three rounds', () => {
  beforeEach(async () => {
    if (!(await table.readMatch())) await table.start({ rounds: 3 });
  });

  it('shows a mark on both phones', async () => {
    const [owner] = table.seats;
    const turn = await waitForTurn();
    expect(turn?.seat).toBe(owner);
    const middle = { row: 1, col: 1 };
    await waitFor('an empty board', async () => !(await showsCross(owner, middle)));
    await playNext(middle);
    for (const seat of table.seats) await waitFor('the mark', () => showsCross(seat, middle));
  });

  it.each(faults)('goes on when %s', async (_, happens) => {
    const turn = await waitForTurn();
    if (!turn) throw new Error('There is no match');
    await happens(turn);
    await expectSameBoards();
    expect(await playNext()).toBe(true);
    await expectSameBoards();
  });

  it('leads into the lobby', async () => {
    while (await playNext());
    await Promise.all(table.seats.map(({ page }) => page.waitForURL(`**/rooms/${table.roomId}`)));
    expect(['lost won', 'won lost', 'draw draw']).toContain((await readOutcomes()).join(' '));
  });
});

it('ends once when a player leaves at the moment of the last move', async () => {
  await table.start({ rounds: 1 });
  const [owner, guest] = table.seats;
  const moves = [
    [0, 0],
    [1, 1],
    [0, 1],
    [1, 2],
  ] as const;
  for (const [row, col] of moves) expect(await playNext({ row, col })).toBe(true);
  await guest.page.getByRole('button', { name: 'منوی بازی' }).tap();
  await guest.page.getByText('کنسل بازی').tap();
  const confirm = guest.page.getByRole('button', { name: 'تأیید خروج' });
  await confirm.waitFor();
  await Promise.all([tap(owner, { row: 0, col: 2 }), confirm.tap()]);
  await Promise.all([owner.page.waitForURL(`**/rooms/${table.roomId}`), guest.page.waitForURL('**/games')]);
  const [ownerOutcome, guestOutcome] = await readOutcomes();
  expect(ownerOutcome).toBe('won');
  expect(['lost', 'cancelled']).toContain(guestOutcome);
});
