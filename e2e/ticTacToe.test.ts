import type { Browser } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest';
import type { BoardCell } from '#runtime/rules/boardCell.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import { getEmptyCells, type TicTacToeState } from '#runtime/rules/ticTacToe.ts';
import { launchBrowser, TestServer } from './kit.ts';
import { boardOf, MatchTable, type Seat, type ServerMatch, waitFor } from './matchTable.ts';

let browser: Browser;
let server: TestServer;
let table: MatchTable<TicTacToeState>;
let tableCount = 0;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), TestServer.start()]);
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});
beforeEach(async () => {
  tableCount += 1;
  table = await MatchTable.open(
    browser,
    server,
    'tic_tac_toe',
    `09120000${String(tableCount).padStart(2, '0')}`,
  );
});
afterEach(() => table.close());

/** The middle of a cell on the screen. */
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

/** The strokes of an X cross in the middle of its cell. */
async function showsCross(seat: Seat, cell: BoardCell): Promise<boolean> {
  const clip = { ...(await pointOf(seat, cell)), width: 1, height: 1 };
  const { channels } = await sharp(await seat.page.screenshot({ clip })).stats();
  return channels.every(({ max }) => max < 64);
}

interface Turn extends ServerMatch<TicTacToeState> {
  seat: Seat;
}

/** Waits until somebody may move; null when the match has ended instead. */
const waitForTurn = () =>
  waitFor('a turn', async (): Promise<Turn | 'over' | null> => {
    const match = await table.readMatch();
    if (!match) return 'over';
    const { currentTurnUserId, turnStartedAt } = match.state;
    const seat = table.seats.find(({ player }) => player.id === currentTurnUserId);
    return seat && turnStartedAt && Date.parse(turnStartedAt) <= Date.now() ? { ...match, seat } : null;
  });

/** Both phones show what the server has. */
const expectSameBoards = () =>
  waitFor('equal boards', async () => {
    const match = await table.readMatch();
    const shown = await Promise.all(table.seats.map((seat) => table.readShown(seat)));
    return shown.every((state) => JSON.stringify(state) === JSON.stringify(match?.state ?? null));
  });

/** Plays by tapping, each the first empty cell, until the match is over. */
async function playOn() {
  for (let turn = await waitForTurn(); turn !== 'over'; turn = await waitForTurn()) {
    const { seat, state, version } = turn;
    const [cell] = getEmptyCells(state.board);
    if (cell) await tap(seat, cell);
    await waitFor('the move', async () => (await table.readMatch())?.version !== version);
  }
}

const expectLobby = () =>
  Promise.all(table.seats.map(({ page }) => page.waitForURL(`**/rooms/${table.roomId}`)));

it('plays a match of three rounds from the first tap to the lobby', async () => {
  await table.start({ rounds: 3 });
  const first = await waitForTurn();
  if (first === 'over') throw new Error('The match never began');
  const middle = { row: 1, col: 1 };
  expect(await showsCross(first.seat, middle)).toBe(false);
  await tap(first.seat, middle);
  await expectSameBoards();
  for (const seat of table.seats) await waitFor('the mark', () => showsCross(seat, middle));
  await playOn();
  await expectLobby();
  const results = await table.seats[0].player.call<{ outcome: string }[]>('GET', '/games/results/recent');
  expect(results.body).toHaveLength(1);
});

const faults: [what: string, happens: (turn: Turn) => Promise<unknown>][] = [
  ['a phone reloads the page', ({ seat }) => seat.page.reload()],
  [
    'a phone is offline for 20 seconds',
    async ({ seat }) => {
      seat.phone.expectedErrors.push(/ERR_INTERNET_DISCONNECTED|WebSocket/);
      await seat.page.context().setOffline(true);
      const shown = await table.readShown(seat);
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
    async ({ seat }) => {
      await tap(seat, { row: 0, col: 0 });
      await tap(seat, { row: 0, col: 0 });
      await tap(seat, { row: 2, col: 2 });
    },
  ],
  [
    'a move arrives twice, and one more on the old state',
    ({ seat, matchId, version }) => {
      const move = { matchId, type: 'tic_tac_toe:place', payload: { row: 1, col: 1 }, baseVersion: version };
      const first = { ...move, actionId: 'first' };
      const late = { ...move, payload: { row: 0, col: 1 }, actionId: 'late' };
      return table.command(
        seat.player,
        [socketEvents.gameAction, first],
        [socketEvents.gameAction, first],
        [socketEvents.gameAction, late],
      );
    },
  ],
];

it.each(faults)('goes on when %s', async (_, happens) => {
  await table.start({ rounds: 1 });
  const turn = await waitForTurn();
  if (turn === 'over') throw new Error('The match never began');
  await happens(turn);
  await expectSameBoards();
  await playOn();
  await expectLobby();
});

it('ends once when a player leaves at the moment of the last move', async () => {
  await table.start({ rounds: 1 });
  const [owner, guest] = table.seats;
  const moves: BoardCell[] = [
    { row: 0, col: 0 },
    { row: 1, col: 1 },
    { row: 0, col: 1 },
    { row: 1, col: 2 },
  ];
  for (const cell of moves) {
    const turn = await waitForTurn();
    if (turn === 'over') throw new Error('The match ended early');
    await tap(turn.seat, cell);
    await waitFor('the move', async () => (await table.readMatch())?.version !== turn.version);
  }
  await guest.page.getByRole('button', { name: 'منوی بازی' }).tap();
  await guest.page.getByText('کنسل بازی').tap();
  const confirm = guest.page.getByRole('button', { name: 'تأیید خروج' });
  await confirm.waitFor();
  await Promise.all([tap(owner, { row: 0, col: 2 }), confirm.tap()]);
  await Promise.all([owner.page.waitForURL(`**/rooms/${table.roomId}`), guest.page.waitForURL('**/games')]);
  const outcomes = await Promise.all(
    table.seats.map(async ({ player }) => {
      const { body } = await player.call<{ outcome: string }[]>('GET', '/games/results/recent');
      return body.map(({ outcome }) => outcome);
    }),
  );
  expect(outcomes[0]).toEqual(['won']);
  expect(['lost', 'cancelled']).toContain(outcomes[1]?.join());
});
