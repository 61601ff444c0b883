/*
 * Changes the server's settings in the staff panel on one phone and watches the effect on a
 * player's phone. The usual path is a change in a card, then save, which waits for the
 * confirmation and makes the player's page ask for the settings again. Server, phones and settings
 * are shared by the tests, so a switch that is turned on has to be turned off before the next test
 * begins. The daily limit is changed last and stays changed.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { RoomRecord } from '#rules/records/room.ts';
import { findGame, sit } from '#server/rooms/testTable.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import packageFile from '../package.json' with { type: 'json' };
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { boardOf } from './kit/matchTable.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let player: TestPlayer;
let staffPhone: Phone;
let playerPhone: Phone;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '+989351120001', 'آرش');
  const admin = await signIn(server, '+989351120002', 'مدیر');
  // The role has to be there before the panel is opened with this account.
  server.give(admin, { role: 'admin' });
  staffPhone = await openAs(browser, server, admin, '/panel');
  playerPhone = await openAs(browser, server, player, '/games');
  // The tests look for their cards in this section and do not open it themselves.
  await staffPhone.page.getByRole('button', { name: 'Server', exact: true }).click();
});
afterAll(async () => {
  await staffPhone?.close();
  await playerPhone?.close();
  await browser?.close();
  await server?.close();
});

const card = (title: string) => staffPhone.page.getByRole('region', { name: title, exact: true });
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name });

/**
 * Saves a card and waits for its toast before the player's phone is told, so that the phone reads
 * the new settings and not the old ones.
 */
async function save(title: string, toast: string) {
  await card(title).getByRole('button', { name: 'ذخیره', exact: true }).click();
  // The same toast can still be there from an earlier save, as with the version, which is saved
  // more than once. Without last, two matches would be an error.
  await staffPhone.page.getByText(toast, { exact: true }).last().waitFor();
  // The phone asks once a minute; the test does not wait that long.
  await playerPhone.page.evaluate(() => dispatchEvent(new Event('nuvaro:appReleaseUpdated')));
}

/** The player's phone shows the lobby of a new room, where a guest is ready. */
async function openRoomWithGuest(guestPhone: string) {
  const sara = await signIn(server, guestPhone, 'سارا');
  const game = await findGame(player, 'tic_tac_toe');
  // The player creates the room and is its host; Sara can join and report ready only after that.
  // The caller has to close the guest's socket.
  const { id } = (await player.call<RoomRecord>('POST', `/games/${game.id}/rooms`)).body;
  await sara.call('POST', `/rooms/${id}/join`, {});
  await playerPhone.page.goto(`${server.url}/rooms/${id}`);
  const guest = sit(sara, id);
  guest.socket.emit('room:ready', { roomId: id });
  return { guest, id };
}

test('closes the app for players and opens it again', async () => {
  const title = 'بستن موقت برنامه';
  const game = await findGame(player, 'chess');
  // A click flips the switch whatever its state, so the test relies on finding it off.
  await card(title).getByRole('switch').click();
  await card(title).getByRole('textbox').fill('تا ساعت نه بسته‌ایم');
  await save(title, 'بستن موقت برنامه فعال شد');
  await playerPhone.page.getByText('تا ساعت نه بسته‌ایم').waitFor();
  // The closure has to hold on the server too: a request that bypasses the page is refused with
  // the same message.
  expect(await player.call('POST', `/games/${game.id}/rooms`)).toMatchObject({
    status: 403,
    body: { message: 'تا ساعت نه بسته‌ایم' },
  });

  await card(title).getByRole('switch').click();
  await save(title, 'بستن موقت برنامه غیرفعال شد');
  await dialog(playerPhone.page, 'برنامه موقتاً بسته است').waitFor({ state: 'detached' });
});

test('cancels running matches when it closes, and tells the players', async () => {
  const title = 'بستن موقت برنامه';
  const { page } = playerPhone;
  const { guest, id } = await openRoomWithGuest('+989351120004');
  await page.getByRole('button', { name: 'Start game' }).click();
  await boardOf(page).waitFor();
  await card(title).getByRole('switch').click();
  // Saved without the helper, so the test sends the player's page no event. News of the cancelled
  // match has to arrive by itself.
  await card(title).getByRole('button', { name: 'ذخیره', exact: true }).click();
  await page.getByText('این بازی لغو شد').waitFor();
  await page.waitForURL(`**/rooms/${id}`);
  await card(title).getByRole('switch').click();
  await save(title, 'بستن موقت برنامه غیرفعال شد');
  guest.socket.close();
});

test('announces news', async () => {
  const title = 'اطلاع‌رسانی کاربران';
  await card(title).getByRole('switch').click();
  // There is no text yet, so the card answers with an alert. The text is filled in afterwards and
  // the save repeated.
  await card(title).getByRole('button', { name: 'ذخیره' }).click();
  await card(title).getByRole('alert').waitFor();
  await card(title).getByRole('textbox').fill('مسابقهٔ جمعه');
  await save(title, 'اطلاع‌رسانی فعال شد');
  const news = dialog(playerPhone.page, 'اطلاع‌رسانی');
  await news.getByText('مسابقهٔ جمعه').waitFor();
  await news.getByRole('button', { name: 'متوجه شدم' }).click();
  await card(title).getByRole('switch').click();
  await save(title, 'اطلاع‌رسانی غیرفعال شد');
});

test('asks for an update, demands it, and lets an administrator correct the version', async () => {
  const title = 'نسخه فعلی و آخرین تغییرات';
  const saved = 'نسخه و آخرین تغییرات ذخیره شد';
  const version = card(title).getByLabel('نسخه فعلی');
  const phones = [staffPhone.page, playerPhone.page];
  // A version other than that of the running app. With the switch on, the update can be put off;
  // with it off, it is demanded.
  await version.fill('9.0.0');
  await card(title).getByRole('switch').click();
  await save(title, saved);
  // The staff phone runs the same app, so it is asked as well and has to be cleared before the
  // panel can be used.
  for (const page of phones) {
    await dialog(page, 'بروزرسانی موجود است').getByRole('button', { name: 'بعداً' }).click();
    await dialog(page, 'بروزرسانی موجود است').waitFor({ state: 'detached' });
  }

  await card(title).getByRole('switch').click();
  // No event follows this save; the player's phone reads the new settings through its reload
  // below.
  await card(title).getByRole('button', { name: 'ذخیره', exact: true }).click();
  const demand = dialog(staffPhone.page, 'بروزرسانی لازم است');
  await demand.waitFor();
  // The panel must be within reach after a reload too.
  await staffPhone.page.reload();
  await playerPhone.page.reload();
  await dialog(playerPhone.page, 'بروزرسانی لازم است').waitFor();
  await demand.getByRole('button', { name: 'اصلاح نسخه در پنل' }).click();
  // The administrator has a button to the panel, while the player's dialog must offer a single
  // button and no such way around the update.
  expect(await dialog(playerPhone.page, 'بروزرسانی لازم است').getByRole('button').count()).toBe(1);
  // With the version of the running app announced again, the demand goes away on the player's
  // phone and the following tests can use it.
  await version.fill(packageFile.version);
  await save(title, saved);
  await playerPhone.page.getByRole('main').waitFor();
});

test('asks for an update during a match, and leads back into it', async () => {
  const { page } = playerPhone;
  const { guest, id } = await openRoomWithGuest('+989351120005');
  await page.getByRole('button', { name: 'Start game' }).click();
  await boardOf(page).waitFor();
  // Read from the server's store before and after the reload, to prove that the player returns to
  // the same match and not to a new one.
  const readMatchId = () => server.context.store.rooms.get(id)?.matchId;
  const matchId = readMatchId();
  let announced = { version: '9.1.0', softUpdateEnabled: true };
  // Changes the settings for this one page and leaves those of the server alone. The real answer
  // is fetched and the announced fields are laid over it. The variable is read at each request, so
  // assigning a new value is enough to change the next answer.
  await page.route('**/api/settings', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), ...announced } });
  });
  const announce = () => page.evaluate(() => dispatchEvent(new Event('nuvaro:appReleaseUpdated')));
  await announce();
  await dialog(page, 'بروزرسانی موجود است').getByRole('button', { name: 'بعداً' }).click();
  await dialog(page, 'بروزرسانی موجود است').waitFor({ state: 'detached' });
  expect(await boardOf(page).isVisible()).toBe(true);

  announced = { version: '9.1.0', softUpdateEnabled: false };
  await announce();
  const demand = dialog(page, 'بروزرسانی لازم است');
  await demand.waitFor();
  // A demanded update takes the board off the page, while the one that can be put off left it in
  // place.
  expect(await boardOf(page).count()).toBe(0);
  // The reload brings the announced version.
  announced = { version: packageFile.version, softUpdateEnabled: false };
  await demand.getByRole('button', { name: 'بروزرسانی' }).click();
  // The reload adds a __v parameter to the address; its value does not matter here.
  await page.waitForURL(`**/rooms/${id}/game?__v=*`);
  await boardOf(page).waitFor();
  // Counting at once could find no dialog merely because the app was still starting.
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await page.getByRole('dialog').count()).toBe(0);
  expect(readMatchId()).toBe(matchId);
  // The next test needs the real settings on this page again.
  await page.unroute('**/api/settings');
  // Without an opponent the match ends.
  await guest.socket.emitWithAck('room:leave', { roomId: id });
  await page.waitForURL(`**/rooms/${id}`);
  guest.socket.close();
});

test('limits the free games of a day', async () => {
  const title = 'سقف روزانه بازی رایگان';
  // With 0 the first match of the day is already too many. The value is not put back, so a test
  // that starts a match has to come before this one.
  await card(title).getByLabel('تعداد بازی در روز').fill('0');
  await save(title, 'سقف روزانه بازی ذخیره شد');

  const { guest } = await openRoomWithGuest('+989351120003');
  await playerPhone.page.getByRole('button', { name: 'Start game' }).click();
  const limit = dialog(playerPhone.page, 'سهمیه امروزت تموم شد');
  await limit.waitFor();
  // Two and a half days, at 86,400,000 milliseconds a day. The half keeps the seconds that pass
  // during the test from turning the expected 02 into 01.
  const expiresAt = new Date(Date.now() + 2.5 * 86_400_000).toISOString();
  // The answer is made up: a subscription that is not active but has days left. It has to be in
  // place before the offer opens and asks for it.
  await playerPhone.page.route('**/subscriptions/me', (route) =>
    route.fulfill({ json: { active: false, expiresAt } }),
  );
  await limit.getByRole('button', { name: 'تهیه اشتراک' }).click();
  const offer = dialog(playerPhone.page, 'اشتراک ویژه');
  await offer.getByText('غیرفعال').waitFor();
  await offer.getByText(/^02\s*روز$/).waitFor();
  guest.socket.close();
});
