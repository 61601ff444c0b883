/*
 * Tests single moments of a match by laying a prepared state on the server and watching two
 * phones. Before each test the board is emptied, the turn goes to the first player and its time
 * starts anew, so no test depends on the moves of the one before. The table is shared, and a match
 * that still runs is used again.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { firstTutorials } from '#rules/firstTutorials.ts';
import { createTicTacToeBoard, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { LayableTable, turnFrom } from './kit/layableTable.ts';
import { boardOf, type Seat, waitFor } from './kit/matchTable.ts';
import { readOutcomes, showsCross, tap } from './kit/ticTacToeBoard.ts';

let game: LayableTable<TicTacToeState>;

beforeAll(async () => {
  game = await LayableTable.open('tic_tac_toe');
});
afterAll(() => game?.close());
beforeEach(async () => {
  // With a single round, one completed line ends the whole match, which the last test needs.
  if (!(await game.table.readMatch())) await game.table.start({ rounds: 1 });
  // On a busy machine the first turns may have run out.
  await game.lay((state) => ({
    ...state,
    ...turnFrom(Date.now()),
    board: createTicTacToeBoard(),
    lastMove: null,
    currentTurnUserId: state.players[0]?.id ?? null,
  }));
});

it('shows a mark on both phones, and each player his own and the turn', async () => {
  const [owner, guest] = game.table.seats;
  const middle = { row: 1, col: 1 };
  const expectNote = ({ page }: Seat, mark: string, turn: string) =>
    page
      .getByRole('status')
      .filter({ hasText: 'علامت تو' })
      .filter({ hasText: mark })
      .getByText(turn)
      .waitFor();
  await expectNote(owner, 'X', 'نوبت توست');
  await expectNote(guest, 'O', 'نوبت حریف است');
  // Proves that the mark seen below comes from the tap.
  expect(await showsCross(owner, middle)).toBe(false);
  await tap(owner, middle);
  for (const seat of game.table.seats) await waitFor('the mark', () => showsCross(seat, middle));
  await expectNote(guest, 'O', 'نوبت توست');
});

it('does not open the tutorial over a match that has begun while the page was closed', async () => {
  const [{ page }] = game.table.seats;
  let connect = () => {};
  const connection = new Promise<void>((resolve) => {
    connect = resolve;
  });
  // Holds the page's connection back, so that after the reload it first has only its stored match
  // to go by.
  await page.routeWebSocket(/socket\.io/, async (socket) => {
    await connection;
    socket.connectToServer();
  });
  // Puts the page back to before the start: the tutorial counts as unseen and the stored match as
  // still loading, while on the server it has begun.
  await page.evaluate((seenKey) => {
    localStorage.removeItem(seenKey);
    const match = JSON.parse(localStorage.getItem('nuvaro:active-game') ?? 'null');
    localStorage.setItem('nuvaro:active-game', JSON.stringify({ ...match, loadingGate: true }));
  }, firstTutorials.tic_tac_toe);
  await page.reload();
  await boardOf(page).waitFor();
  connect();
  await page.getByText('در حال آماده‌سازی بازی').waitFor({ state: 'hidden' });
  // `count` does not wait, so it has to come after the loading text has gone.
  expect(await page.getByRole('dialog').count()).toBe(0);
});

it('ends once when a player leaves at the moment of the last move', async () => {
  const [owner, guest] = game.table.seats;
  await game.lay((state) => ({
    ...state,
    board: [
      ['X', 'X', null],
      [null, 'O', 'O'],
      [null, null, null],
    ],
    currentTurnUserId: owner.player.id,
  }));
  // The guest goes as far as the last confirmation beforehand, so that one tap is left for each
  // player and the two can coincide.
  await guest.page.getByRole('button', { name: 'منوی بازی' }).tap();
  await guest.page.getByText('کنسل بازی').tap();
  const confirm = guest.page.getByRole('button', { name: 'تأیید خروج' });
  await confirm.waitFor();
  await Promise.all([tap(owner, { row: 0, col: 2 }), confirm.tap()]);
  await Promise.all([
    owner.page.waitForURL(`**/rooms/${game.table.roomId}`),
    guest.page.waitForURL('**/games'),
  ]);
  const [ownerOutcome, guestOutcome] = await readOutcomes(game.table);
  expect(ownerOutcome).toBe('won');
  // The owner wins in either order. The guest has lost if the move came first, and cancelled if
  // his leaving did.
  expect(['lost', 'cancelled']).toContain(guestOutcome);
});
