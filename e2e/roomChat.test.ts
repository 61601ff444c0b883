/*
 * Lets two players write to each other in a room, first in the lobby and then during a match, and
 * finally pays for voice. What one phone does is checked on the other wherever the partner should
 * see it. It is one long test whose steps share the messages, the table and the match, so their
 * order matters.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { socketEvents } from '#rules/socketEvents.ts';
import { getEmptyCells, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import type { TestServer } from '#server/testPlayer.ts';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { boardOf, MatchTable, waitFor } from './kit/matchTable.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
});
afterAll(async () => {
  // The question marks matter when the setup failed before the variable was set.
  await browser?.close();
  await server?.close();
});

const field = (page: Page) => page.getByRole('textbox', { name: 'پیام' });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * hasText also matches part of a text: 'سلام' fits 'علیک سلام' too. Of several matches the one
 * that comes first in the page is taken.
 */
const bubble = (page: Page, text: string) =>
  page.locator('.message-bubble').filter({ hasText: text }).first();

async function write(page: Page, text: string) {
  await field(page).fill(text);
  await field(page).press('Enter');
}

/** Opens the actions of a message. */
async function holdMessage(page: Page, text: string) {
  const actions = page.getByRole('dialog', { name: 'پیام', exact: true });
  // The dialog of an earlier hold may still be closing. Without this wait it could be mistaken for
  // the new one, and the button would be released too early.
  await actions.waitFor({ state: 'detached' });
  await bubble(page, text).hover();
  await page.mouse.down();
  await actions.waitFor();
  await page.mouse.up();
}

async function swipe(page: Page, text: string) {
  // A new message slides in; this waits until it rests.
  await bubble(page, text).hover();
  const box = await bubble(page, text).boundingBox();
  if (!box) throw new Error(`No bubble with ${text}`);
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // The drag goes 80 pixels to the left in five moves and ends before the button is released.
  await page.mouse.move(x - 80, y, { steps: 5 });
  await page.mouse.up();
}

it('lets two players talk in the lobby and over the board', async () => {
  const table = await MatchTable.open<TicTacToeState>(browser, server, 'tic_tac_toe', '0912500100');
  const [{ page: arash }, sara] = table.seats;
  for (const { page } of table.seats) await goTo(page, `/rooms/${table.roomId}`);

  await write(arash, 'سلام');
  await bubble(sara.page, 'سلام').waitFor();
  await swipe(sara.page, 'سلام');
  await write(sara.page, 'علیک سلام');
  // The swipe turned the message into a reply: within its bubble Arash, who wrote the quoted
  // message, appears as 'شما'.
  await bubble(arash, 'علیک سلام').getByText('شما').waitFor();
  await holdMessage(arash, 'سلام');
  await button(arash, 'ویرایش').click();
  await write(arash, 'درود بر شما');
  await bubble(sara.page, 'درود بر شما').waitFor();
  await holdMessage(arash, 'درود بر شما');
  await button(arash, 'حذف').click();
  await bubble(sara.page, 'درود بر شما').waitFor({ state: 'detached' });

  await field(arash).fill('نیمه‌کاره');
  await arash.reload();
  // The draft has to outlive the reload. It is polled for because the field may be filled a moment
  // after it appears.
  await expect.poll(() => field(arash).inputValue()).toBe('نیمه‌کاره');
  await field(arash).press('Enter');
  await bubble(sara.page, 'نیمه‌کاره').waitFor();

  await table.start();
  await button(sara.page, 'یه چیزی بنویس...').click();
  await bubble(sara.page, 'علیک سلام').waitFor();
  await field(sara.page).fill('نوبت توست');
  // The match goes on behind the open chat, which keeps its text.
  const match = await waitFor('the match', () => table.readMatch());
  const { matchId, state, version } = match;
  const move = {
    matchId,
    type: 'tic_tac_toe:place',
    payload: getEmptyCells(state.board)[0],
    actionId: 'first',
  };
  // The move has to come from the player whose turn it is, whichever of the two that is.
  const mover = table.seats.find(({ player }) => player.id === state.currentTurnUserId) ?? sara;
  // The move goes to the server directly, as the open chat is in front of the board. It names the
  // version just read as the one it builds on.
  await table.command(mover.player, [socketEvents.gameAction, { ...move, baseVersion: version }]);
  // Once Sara's page shows a last move, the match has been updated behind her chat, and the text
  // can be compared.
  await waitFor('the move on the phone', async () => (await table.readShown(sara))?.lastMove);
  expect(await field(sara.page).inputValue()).toBe('نوبت توست');
  await field(sara.page).press('Enter');
  await arash.getByRole('tooltip').getByText('نوبت توست').waitFor();
  // Sending during a match closes the chat and gives the board back.
  await field(sara.page).waitFor({ state: 'detached' });
  expect(await boardOf(sara.page).isVisible()).toBe(true);

  // Voice needs a subscription. The payment leads back to the match.
  await button(arash, 'وویس با اشتراک فعال می‌شود').click();
  await button(arash, '45,000 تومان').click();
  await button(arash, 'پرداخت').click();
  // The address has to be that of the running match, not of the lobby.
  await arash.waitForURL(`**/rooms/${table.roomId}/game`);
  await arash.getByText('پرداخت با موفقیت انجام شد').waitFor();
  await button(arash, 'Hold to talk').waitFor();
  await table.close();
});
