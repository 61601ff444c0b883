/*
 * Plays staff and player against each other on two phones that stay open through the tests: what
 * one side writes, renames or clears must reach the other side's screen without a reload. Each
 * test asks for the staff role it needs and then works in the panel, while bots, room messages and
 * conversations are put into the store directly where the way they arise does not matter. The
 * tests share one server, so the one that closes the app for players has to come last.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { createUser } from '#server/players/account.ts';
import { postRoomMessage } from '#server/rooms/roomChat.ts';
import { putMessages } from '#server/social/directMessages.ts';
import { supportAccount } from '#server/social/support.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { drawFinger } from './kit/finger.ts';
import { openAs } from './kit/player.ts';
import { becomeStaff, goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let player: TestPlayer;
let staff: TestPlayer;
let playerPhone: Phone;
let staffPhone: Phone;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '+989352220001', 'آرش');
  staff = await signIn(server, '+989352220002', 'همکار');
  // Promise.all keeps the order of its input, so the first phone is the player's. The cast is
  // needed because mapping an array loses its length in the type.
  [playerPhone, staffPhone] = (await Promise.all(
    [player, staff].map((owner) => openAs(browser, server, owner, '/notifications')),
  )) as [Phone, Phone];
  // Without a listener Playwright would dismiss the questions of the panel, and the action behind
  // them would not happen.
  staffPhone.page.on('dialog', (question) => void question.accept());
});
// The optional calls let the cleanup run even when the set-up failed before a variable was filled.
afterAll(async () => {
  await playerPhone?.close();
  await staffPhone?.close();
  await browser?.close();
  await server?.close();
});

/**
 * The tests share one staff page, which the one before may have left with another role and at
 * another address, so each test goes through here before it uses the panel.
 */
async function openPanel(role: 'admin' | 'observer') {
  await becomeStaff(staffPhone.page, server, staff, role);
  return staffPhone.page;
}

/** The app's own navigation also has a button "Chat". */
const openTab = (page: Page, name: string) =>
  page
    .getByRole('navigation')
    .filter({ hasText: 'Reports' })
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .click();
/**
 * The exact match keeps a short name from also hitting buttons that merely contain it; a click
 * fails when several elements match.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('an observer edits a bot that is playing, acts as it and comes back', async () => {
  const { users } = server.context.store;
  const bot = users.first('role', 'bot');
  if (!bot) throw new Error('The server has no bots');
  // The new name makes the row easy to find, and 100 XP is what the edit form will be opened with.
  server.give(bot, { fullName: 'ربات نمونه', xp: 100, createdAt: new Date().toISOString() });
  const page = await openPanel('observer');
  await openTab(page, 'Bots');
  const row = page.getByRole('article').filter({ hasText: 'ربات نمونه' });
  await row.getByRole('button', { name: 'منوی ربات' }).click();
  await page.getByRole('menuitem', { name: 'ویرایش' }).click();
  const dialog = page.getByRole('dialog', { name: 'ویرایش ربات' });
  await dialog.getByLabel('بیو').fill('همیشه آماده');
  await dialog.getByLabel('Super VIP').selectOption('on');
  // The bot gains XP while the form is open. The save must carry over only what was edited: a form
  // that wrote back everything it was opened with would return the bot from 130 to 100.
  server.give(bot, { xp: 130 });
  await press(page, 'ثبت تغییرات');
  await row.getByText('130 امتیاز').waitFor();
  expect(users.get(bot.id)).toMatchObject({ bio: 'همیشه آماده', superVip: true, xp: 130 });

  await row.getByRole('button', { name: 'سوئیچ به اکانت ربات' }).click();
  await press(page, 'بازگشت به پنل');
  // An observer comes back to his own panel, whereas an administrator returns to /panel.
  await page.waitForURL('**/observer-panel');
});

test('support answers a player under another name', async () => {
  const support = supportAccount(server.context);
  const { page: atPlayer } = playerPhone;
  await goTo(atPlayer, `/chat/${support.id}`);
  await atPlayer.getByLabel('متن پیام').fill('جم‌هایم نرسیده');
  // The wait begins before the click, since a quick answer could otherwise pass unnoticed.
  const sent = atPlayer.waitForResponse(
    (response) => response.request().method() === 'POST' && response.ok(),
  );
  await press(atPlayer, 'ارسال');
  await sent;
  // Afterwards: an open panel asks for support messages once a minute only.
  const page = await openPanel('admin');
  const dot = page.getByRole('img', { name: 'پیام خوانده‌نشده در پشتیبانی' });
  await dot.waitFor();

  await openTab(page, 'Support');
  await press(page, 'فیلتر گفت‌وگوهای پشتیبانی');
  const nameField = page.getByLabel('نام نمایشی ساپورتر');
  await nameField.and(page.locator(':enabled')).fill('نگار از پشتیبانی');
  await press(page, 'ذخیرهٔ نام');
  await page.getByText('نام نمایشی ذخیره شد.').waitFor();
  // The wider filter brings up conversations that hold nothing but the welcome message, and
  // clearing it must take them away again. Waiting for such a link to appear first gives its later
  // absence a meaning.
  await page.getByLabel('نمایش گفت‌وگوهای تک‌پیامِ خوش‌آمدگویی').check({ force: true });
  await press(page, 'اعمال فیلتر');
  await page
    .getByRole('link', { name: /خوش آمدی/ })
    .first()
    .waitFor();
  await press(page, 'فیلتر گفت‌وگوهای پشتیبانی');
  await press(page, 'پاک کردن');
  await page
    .getByRole('link', { name: /خوش آمدی/ })
    .first()
    .waitFor({ state: 'detached' });
  await page.getByRole('link', { name: /جم‌هایم نرسیده/ }).click();
  await page.getByLabel('متن پیام').fill('الان بررسی می‌کنم');
  await press(page, 'ارسال');
  // The player's chat has been open all along, so both the answer and the new name of the support
  // must arrive there live.
  await atPlayer.getByText('الان بررسی می‌کنم').waitFor();
  await atPlayer.getByText('نگار از پشتیبانی').waitFor();

  await press(page, 'بازگشت');
  await page.waitForURL('**/panel');
  // The list shows the last message of a conversation: the same row was found by the player's text
  // before, and is now found by the answer.
  await page.getByRole('link', { name: /الان بررسی می‌کنم/ }).waitFor();
  await dot.waitFor({ state: 'detached' });
});

test('an administrator reads a room chat page by page and clears it on the screens of its players', async () => {
  const { context } = server;
  const games = (await player.call<GameListItem[]>('GET', '/games')).body;
  const chess = games.find(({ slug }) => slug === 'chess');
  const { id } = (await player.call<RoomRecord>('POST', `/games/${chess?.id}/rooms`)).body;
  // Posting takes whole records, not ids. Either lookup may give undefined, so the check below
  // also narrows the types.
  const [room, author] = [context.store.rooms.get(id), context.store.users.get(player.id)];
  if (!room || !author) throw new Error('There is no room');
  // Numbers run from 1 to 50, and the array doubles as the expected reading order at the end.
  const texts = Array.from({ length: 50 }, (_, index) => `پیام شماره ${index + 1}`);
  for (const text of texts) postRoomMessage(context, room, author, text);
  await goTo(playerPhone.page, `/rooms/${id}`);
  // A locator searches anew at each use, so the same one serves at the end to see the message
  // vanish from the player's screen.
  const latest = playerPhone.page.getByText('پیام شماره 50').first();
  await latest.waitFor();

  const page = await openPanel('admin');
  await openTab(page, 'Chat');
  await page.getByRole('button', { name: /50 پیام/ }).click();
  const messages = page.getByRole('listitem').filter({ hasText: 'پیام شماره' });
  // The first page holds 20 of the 50 messages; the older ones come only when the list is pulled
  // down.
  await expect.poll(() => messages.count()).toBe(20);
  const pullDown = async () => {
    await drawFinger(page, { x: 200, y: 350 }, { x: 200, y: 700 });
    return messages.count();
  };
  // Polling repeats the pull itself, not just the count, so the test need not know how many pulls
  // lead from 20 to 50.
  await expect.poll(pullDown).toBe(50);
  const written = await messages.allInnerTexts();
  // The last line of a row is the message, whatever stands above it. Comparing the whole array
  // shows that no message is missing, doubled or out of order where two pages meet.
  expect(written.map((text) => text.split('\n').at(-1))).toEqual(texts);

  await press(page, 'حذف همه');
  // The button in the dialog has the same name as the one that opened it, so the search is limited
  // to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'حذف همه' }).click();
  await page.getByText('اتاقی با پیام پیدا نشد.').waitFor();
  await latest.waitFor({ state: 'detached' });
});

test('an administrator searches the conversations of players', async () => {
  const { store } = server.context;
  const people = ['نگین', 'پویا', 'شیوا'].map((fullName) => createUser(store, Date.now(), { fullName }));
  const [negin, pouya, shiva] = people.map(({ id }) => id) as [string, string, string];
  // Pouya takes part in both conversations and Negin in one. Searching for Pouya's name in the
  // rows thus gives 2, and filtering by Negin brings this down to 1.
  for (const [senderId, receiverId] of [
    [negin, pouya],
    [pouya, shiva],
  ] as const) {
    const text = { message: 'سلام', isSeen: true, createdAt: new Date().toISOString(), agentName: null };
    putMessages(store, [{ id: randomUUID(), senderId, receiverId, ...text }]);
  }
  const page = await openPanel('admin');
  await openTab(page, 'Chat');
  await press(page, 'Chat User');
  const rows = page.getByRole('button', { name: /پویا/ });
  await expect.poll(() => rows.count()).toBe(2);
  const field = page.getByLabel('جستجوی نام یا آیدی کاربر');
  await field.fill('نگین');
  await expect.poll(() => rows.count()).toBe(1);
  await field.fill('هیچ‌کس');
  await page.getByText('گفتگویی با این جستجو پیدا نشد.').waitFor();
  await field.fill('');
  await expect.poll(() => rows.count()).toBe(2);
  // The field must survive the empty result and the return of the rows. If it were built anew on
  // the way, it would lose the focus and the user could not type on.
  expect(await field.evaluate((input) => input === document.activeElement)).toBe(true);
});

// Last, because it closes the app for players.
test('leads staff back from a bot, though the app is closed and the bot restricted', async () => {
  const page = await openPanel('admin');
  const bot = server.context.store.users.first('role', 'bot');
  if (!bot) throw new Error('The server has no bots');
  // So many points put the bot on the leaderboard, where the administrator looks for it.
  server.give(bot, { xp: 1_000_000, fullName: 'ربات نمونه' });
  await staff.call('PATCH', '/admin/lockdown', { enabled: true, message: 'بسته‌ایم' });

  await goTo(page, '/games');
  await page.getByRole('button', { name: 'جدول امتیازات' }).click();
  await page
    .getByRole('button', { name: /ربات نمونه/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'وارد شدن به اکانت' }).click();
  const wayBack = page.getByRole('button', { name: 'بازگشت به پنل' });
  await wayBack.waitFor();
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  // The restriction lasts an hour, far beyond the test, and is set before the reload so that the
  // app starts directly with the gate.
  server.give(bot, { timeoutUntil: new Date(Date.now() + 3_600_000).toISOString() });
  await page.reload();
  const gate = page.getByRole('dialog', { name: 'دسترسی محدود شده' });
  await gate.waitFor();
  await page.keyboard.press('Tab');
  // The way back lies outside the open dialog, yet one press of Tab must reach it, or staff who
  // use the keyboard would be held in the bot's account.
  expect(await wayBack.evaluate((button) => button === document.activeElement)).toBe(true);
  await wayBack.click();
  await gate.waitFor({ state: 'detached' });
  await page.getByRole('navigation').filter({ hasText: 'Reports' }).waitFor();
  expect(new URL(page.url()).pathname).toBe('/panel');
});
