/*
 * Plays on two phones against a server in its own process and disturbs the match in a different
 * way in each case. A case waits for a turn, lets the fault happen, waits until both phones show
 * the server's state, and then makes one more move to prove that the match goes on. Browser,
 * server and table are shared, so a match usually runs on from case to case. The last test cancels
 * what is left and plays a short match to its end.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { BoardCell } from '#rules/boardCell.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { getEmptyCells, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { ServerProcess } from '#server/serverProcess.ts';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { MatchTable, type Seat, type ServerMatch, waitFor } from './kit/matchTable.ts';
import { readOutcomes, tap } from './kit/ticTacToeBoard.ts';

let browser: Browser;
let server: ServerProcess;
let table: MatchTable<TicTacToeState>;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), ServerProcess.start()]);
  table = await MatchTable.open(browser, server, 'tic_tac_toe', '0912000000');
});
// The optional calls matter when the setup failed before all three were assigned.
afterAll(async () => {
  await table?.close();
  await browser?.close();
  await server?.close();
});

/**
 * A snapshot from the moment the turn was found. Its version and board grow old as soon as
 * somebody moves, and the faults make use of that.
 */
interface Turn extends ServerMatch<TicTacToeState> {
  seat: Seat;
}

/** Waits until a player may move; null when the match has ended. */
async function waitForTurn(): Promise<Turn | null> {
  // Null means "not yet" and keeps the wait going, so an ended match needs the value 'none', which
  // becomes null at the end.
  const turn = await waitFor('a turn', async (): Promise<Turn | 'none' | null> => {
    const match = await table.readMatch();
    if (!match) return 'none';
    const { currentTurnUserId, turnStartedAt } = match.state;
    const seat = table.seats.find(({ player }) => player.id === currentTurnUserId);
    // The start of a turn can lie in the future: if it is two seconds ahead, the seat is not
    // returned until they have passed.
    return seat && turnStartedAt && Date.parse(turnStartedAt) <= Date.now() ? { ...match, seat } : null;
  });
  return turn === 'none' ? null : turn;
}

/** Both phones show the server's state, after dialogs over the board have been closed. */
const expectSameBoards = () =>
  waitFor('equal boards', async () => {
    for (const { page } of table.seats) {
      const retry = page.getByRole('button', { name: 'تلاش مجدد' });
      // The dialog also closes by itself, maybe just before the tap.
      if (await retry.isVisible()) await Promise.any([retry.waitFor({ state: 'hidden' }), retry.tap()]);
    }
    // A move between this reading and the next one makes the states differ, which only leads to
    // another try. Without a match both phones must show null.
    const match = await table.readMatch();
    const shown = await Promise.all(table.seats.map((seat) => table.readShown(seat)));
    return shown.every((state) => JSON.stringify(state) === JSON.stringify(match?.state ?? null));
  });

/** Taps a cell for the player on turn, by default the first empty one; false when the match is over. */
async function playNext(cell?: BoardCell): Promise<boolean> {
  const turn = await waitForTurn();
  // Without a turn the list is empty and so is the target, which ends in false.
  const target = cell ?? getEmptyCells(turn?.state.board ?? [])[0];
  if (!turn || !target) return false;
  await tap(turn.seat, target);
  // A match that has ended has no version, so the last move also counts as made.
  await waitFor('the move', async () => (await table.readMatch())?.version !== turn.version);
  return true;
}

const faults: [what: string, happens: (turn: Turn) => Promise<unknown>][] = [
  ['a phone reloads the page', ({ seat }) => seat.page.reload()],
  [
    'a phone is offline until its turn is over',
    async ({ seat, state, version }) => {
      seat.phone.expectedErrors.push(/ERR_INTERNET_DISCONNECTED|WebSocket/);
      await seat.page.context().setOffline(true);
      // This move arrives after the player's turn.
      const [cell] = getEmptyCells(state.board);
      if (cell) await tap(seat, cell);
      await seat.page.getByText('اتصال قطع یا ضعیف است').waitFor();
      // Taken after the tap, to show that the phone keeps its picture while the server goes on
      // without it.
      const shown = await table.readShown(seat);
      await waitFor('the next turn', async () => (await table.readMatch())?.version !== version);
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
      // Near the end of a round there may be only one empty cell, and `second` is then undefined.
      for (const cell of [first, first, second]) if (cell) await tap(seat, cell);
    },
  ],
  [
    'a move arrives twice, and one more on the old state',
    ({ seat, matchId, version, state }) => {
      const [first, second] = getEmptyCells(state.board);
      // All three commands carry the version from before the move. If that is 7, the first raises
      // it, the second repeats its `actionId`, and the third still claims 7 for another cell.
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

describe('a match', () => {
  it.each(faults)('goes on when %s', async (_, happens) => {
    // The server moves for whoever is late: on a busy machine a shorter match would be over before the phone is back.
    if (!(await table.readMatch())) await table.start({ rounds: 10 });
    const turn = await waitForTurn();
    if (!turn) throw new Error('There is no match');
    await happens(turn);
    await expectSameBoards();
    // This also fails when the match was lost, for instance in the restart, since `playNext` then
    // returns false.
    expect(await playNext()).toBe(true);
    await expectSameBoards();
  });

  it('leads into the lobby', async () => {
    const match = await table.readMatch();
    // The cases above may have left a match of ten rounds; both players ask to cancel it. Without
    // a match the loop is empty.
    for (const { player } of match ? table.seats : []) {
      await table.command(player, [socketEvents.gameCancelRequest, { matchId: match?.matchId }]);
    }
    await table.start({ rounds: 2 });
    while (await playNext());
    await Promise.all(table.seats.map(({ page }) => page.waitForURL(`**/rooms/${table.roomId}`)));
    // The outcomes must fit together: 'won won' would mean that the phones disagree.
    expect(['lost won', 'won lost', 'draw draw']).toContain((await readOutcomes(table)).join(' '));
  });
});
