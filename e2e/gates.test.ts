/*
 * Tests the dialogs that keep a player out of the app or interrupt it: updates, announcements,
 * lockdown, restriction, idleness and a lost connection. All tests share one page, one server and
 * one user, and they run in order, so mocked routes and the page's clock carry over from one to
 * the next. Settings are changed by mocking their response, and time passes by moving the page's
 * clock, while the server stays on real time.
 */
import type { Page, Request } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ServerSettings } from '#rules/records/account.ts';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { waitFor } from './kit/matchTable.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let phone: Phone;
let page: Page;
/**
 * Kept by the page's listeners; time is moved on only when it is empty.
 */
const openRequests = new Set<Request>();
/** The signed-in user's record, from the server's response. */
let user: object;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  const player = await signIn(server, '09121234567', 'آرش');
  // The app itself is opened further down, once the request listeners and the clock are in place.
  phone = await openAs(browser, server, player, '/empty');
  page = phone.page;
  page.on('request', (request) => openRequests.add(request));
  page.on('requestfinished', (request) => openRequests.delete(request));
  page.on('requestfailed', (request) => openRequests.delete(request));
  await page.clock.install();
  // Listening starts before the navigation, or the response could be missed.
  const answer = page.waitForResponse('**/api/auth/me');
  await page.goto(`${server.url}/games`);
  user = await (await answer).json();
});

afterAll(async () => {
  // After a failed setup some of these are still undefined.
  await phone?.close();
  await browser?.close();
  await server?.close();
});

const dialog = (name: string) => page.getByRole('dialog', { name });

/** Presses a gate's button by keyboard. */
async function press(name: string) {
  // Tab is pressed up to five times until the button has the focus, so this also shows that the
  // keyboard can reach it.
  const button = page.getByRole('button', { name, exact: true });
  await button.waitFor();
  const isFocused = () => button.evaluate((element) => element === document.activeElement);
  for (let step = 0; step < 5 && !(await isFocused()); step += 1) await page.keyboard.press('Tab');
  expect(await isFocused()).toBe(true);
  await page.keyboard.press('Enter');
}

async function answerSettings(change: Partial<ServerSettings>) {
  // Replaces the earlier mock. The real response is fetched and only the given top-level fields
  // are changed, so an empty change brings back the server's own settings.
  await page.unroute('**/api/settings');
  await page.route('**/api/settings', async (route) => {
    const answer = await route.fetch();
    await route.fulfill({ response: answer, json: { ...(await answer.json()), ...change } });
  });
}

/** The staff panel fires this event after saving a release, and the shell then requests the settings at once. */
const announceRelease = () => page.evaluate(() => dispatchEvent(new Event('nuvaro:appReleaseUpdated')));

it('locks out an old version until the server knows it again', async () => {
  await answerSettings({ version: '9.0.0', softUpdateEnabled: false });
  await announceRelease();
  await dialog('بروزرسانی لازم است').waitFor();
  expect(await page.getByRole('main').count()).toBe(0);
  await page.keyboard.press('Escape');
  expect(await dialog('بروزرسانی لازم است').isVisible()).toBe(true);
  await answerSettings({});
  await announceRelease();
  await dialog('بروزرسانی لازم است').waitFor({ state: 'hidden' });
  await page.getByRole('main').waitFor();
});

it('offers a soft update once for each version', async () => {
  const gate = dialog('بروزرسانی موجود است');
  await answerSettings({ version: '9.0.0', softUpdateEnabled: true });
  await announceRelease();
  await gate.waitFor();
  await press('بعداً');
  await gate.waitFor({ state: 'hidden' });
  await announceRelease();
  // Nothing signals that a dialog will stay away, so the test gives it time to appear.
  await page.waitForTimeout(300);
  expect(await gate.count()).toBe(0);
  // Another version number makes the offer appear again, although the last one was put off.
  await answerSettings({ version: '9.0.1', softUpdateEnabled: true });
  await announceRelease();
  await gate.waitFor();
  await press('بعداً');
});

it('shows an announcement once', async () => {
  await answerSettings({ announcement: { enabled: true, message: 'مسابقهٔ جمعه' } });
  await announceRelease();
  await page.getByText('مسابقهٔ جمعه').waitFor();
  await press('متوجه شدم');
  await dialog('اطلاع‌رسانی').waitFor({ state: 'hidden' });
  // The mocked announcement is still being served, so its absence after the reload shows that the
  // page remembers it.
  await page.reload();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  expect(await dialog('اطلاع‌رسانی').count()).toBe(0);
});

/**
 * Advances the page's timers. Its clock returns after each step, because the server refuses proofs from the future.
 * The user's record is mocked during that time.
 */
async function letTimePass(ms: number, timeoutUntil: string | null = null) {
  // The route added last is asked first, so each call overrides the record of the one before.
  await page.route('**/api/auth/me', (route) => route.fulfill({ json: { ...user, timeoutUntil } }));
  // The steps are shorter than the time limit of a request, and none is made while a request is pending.
  for (let left = ms; left > 0; left -= 20_000) {
    // 310 seconds, for example, become fifteen steps of 20 seconds and one of 10.
    await page.clock.runFor(Math.min(left, 20_000));
    // A real pause, in which requests started by the timers can reach the set before it is
    // checked.
    await new Promise((resolve) => setTimeout(resolve, 30));
    await expect.poll(() => openRequests.size).toBe(0);
    await page.clock.setSystemTime(new Date());
  }
}

it('closes the app for players, idle ones too, and opens it again by itself', async () => {
  await answerSettings({ lockdown: { enabled: true, message: 'تا ساعت نه بسته‌ایم' } });
  await announceRelease();
  await page.getByText('تا ساعت نه بسته‌ایم').waitFor();
  // Longer than the five minutes after which an idle player is let go, yet the lockdown must
  // remain the only dialog.
  await letTimePass(310_000);
  expect(await page.getByRole('dialog').count()).toBe(1);
  await answerSettings({});
  // No event is fired this time: the app has to ask for the settings by itself.
  await letTimePass(61_000);
  await dialog('برنامه موقتاً بسته است').waitFor({ state: 'hidden' });
});

/** The server is out of reach until the dialog about it has reloaded the page. */
async function loseServerUntilReload() {
  const gate = dialog('شما آفلاین هستید');
  phone.expectedErrors.push(/ERR_FAILED/);
  let isReloaded = false;
  // The route and the socket middleware below both read this flag, so the reload itself opens the
  // way to the server again.
  page.once('framenavigated', () => {
    isReloaded = true;
  });
  // Also drops a mocked restriction, so the reloaded page gets the real user record.
  await page.unroute('**/api/auth/me');
  await page.route('**/api/auth/me', (route) => (isReloaded ? route.continue() : route.abort()));
  const { io } = server.context;
  // Closes new connections while the server counts as lost. The middleware stays installed, but
  // lets everything through after the reload.
  io.use(({ conn }, next) => {
    if (!isReloaded) conn.close();
    next();
  });
  // The middleware sees only new connections; existing ones are cut here.
  for (const { conn } of io.of('/').sockets.values()) conn.close();
  await page.clock.runFor(46_000);
  await gate.waitFor();
  await page.clock.setSystemTime(new Date());
  const reloaded = page.waitForEvent('load');
  await gate.getByRole('button', { name: 'تلاش مجدد' }).click();
  await reloaded;
  await page.getByRole('main').waitFor();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await page.getByRole('dialog').count()).toBe(0);
}

it('lets a restricted player leave the app, and try again after a lost connection', async () => {
  await letTimePass(46_000, new Date(Date.now() + 3_600_000).toISOString());
  await dialog('دسترسی محدود شده').waitFor();
  // The handler of the back button reports true, and a dialog that asks about leaving opens; the
  // test declines.
  expect(await page.evaluate(() => window.__nuvaroBackHandler?.())).toBe(true);
  await dialog('خروج').getByRole('button', { name: 'خیر' }).click();
  await dialog('خروج').waitFor({ state: 'hidden' });

  await loseServerUntilReload();
});

it('holds a restricted player back until the restriction is over', async () => {
  const timeoutUntil = new Date(Date.now() + 3_600_000).toISOString();
  await letTimePass(46_000, timeoutUntil);
  await dialog('دسترسی محدود شده').waitFor();
  // Without a second argument the mocked record has no restriction.
  await letTimePass(46_000);
  await dialog('دسترسی محدود شده').waitFor({ state: 'hidden' });
});

it('lets go of the server after five idle minutes and comes back with a tap', async () => {
  const gate = dialog('هنوز در بازی هستید؟');
  // A key press counts as activity. Nine minutes pass in all, but only 270 seconds since the
  // second press; the last 31 bring that to 301, just over five minutes.
  await page.keyboard.press('Shift');
  // The page's clock also runs by itself: this leaves half a minute for a slow machine.
  await letTimePass(270_000);
  await page.keyboard.press('Shift');
  await letTimePass(270_000);
  expect(await gate.count()).toBe(0);
  await letTimePass(31_000);
  await gate.waitFor();
  // Even a request made directly by the page is refused while the dialog is open.
  const refused = await page.evaluate(() => fetch('/api/settings').catch((error: Error) => error.name));
  expect(refused).toBe('AbortError');
  await press('تلاش مجدد');
  await gate.waitFor({ state: 'hidden' });
});

it('stands in the way while the server is out of reach, and reloads into the same session', async () => {
  // Removes the mocks that earlier tests left behind.
  await page.unrouteAll();
  await loseServerUntilReload();
});

it('steps aside by itself once the channel is back', async () => {
  const gate = dialog('شما آفلاین هستید');
  phone.expectedErrors.push(/ERR_INTERNET_DISCONNECTED|WebSocket/);
  // Going offline in the middle of a request would make it fail, so open ones finish first.
  await expect.poll(() => openRequests.size).toBe(0);
  await page.context().setOffline(true);
  await page.clock.runFor(46_000);
  await gate.waitFor();
  await page.context().setOffline(false);
  await waitFor('the end of the dialog', async () => {
    // Reconnections wait longer and longer, by the page's clock.
    await page.clock.runFor(5000);
    return (await gate.count()) === 0;
  });
});
