/*
 * Starts the app under bad conditions, such as lost media, a lost or hanging script, an old
 * browser or a locked database, and checks that the user gets a way on in place of a dead splash
 * screen. Most tests follow one pattern: open an empty page, break something before the app is
 * requested, wait for the offer, repair it and try again. The browser is launched for these tests
 * alone, because its switches contain the server's address.
 */
import type { Route } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { type Browser, launchBrowser, openPhone } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

/** On localhost the app starts without its media, so the test uses another host name. */
let address: string;

beforeAll(async () => {
  // The steps depend on each other: the address needs the server's port, and the browser needs the
  // address.
  server = await startServerWithoutBots();
  address = `http://play.test:${server.port}`;
  browser = await launchBrowser(
    '--host-resolver-rules=MAP play.test 127.0.0.1',
    // Browsers keep files only for safe addresses.
    `--unsafely-treat-insecure-origin-as-secure=${address}`,
  );
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** Runs in the page, which may still write its media when the start is over. */
async function areMediaStored(): Promise<boolean> {
  // The function is sent to the page as text, so it may use only what exists there, such as
  // caches, and nothing from this module. It looks through all caches, so their names do not
  // matter, and is true as soon as one bundle is stored.
  for (const name of await caches.keys()) {
    const stored = await (await caches.open(name)).keys();
    if (stored.some(({ url }) => url.endsWith('.bundle'))) return true;
  }
  return false;
}

it('offers another try when the media cannot be reached, and reads them from the device afterwards', async () => {
  // An empty page comes first, so that the route is in place before the app's first request.
  const phone = await openPhone(browser, 'about:blank');
  const { page } = phone;
  phone.expectedErrors.push(/ERR_FAILED/);
  await page.route('**/asset-manifest*.json', (route) => route.abort());
  await page.goto(address);
  const gate = page.getByRole('dialog', { name: 'اتصال برقرار نشد' });
  await gate.waitFor();
  expect(await page.locator('#app-splash').isVisible()).toBe(true);
  await page.unroute('**/asset-manifest*.json');
  await gate.getByRole('button', { name: 'تلاش مجدد' }).click();
  await page.getByRole('dialog', { name: 'ورود / ثبت نام' }).waitFor();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await gate.count()).toBe(0);
  // The reload below may come only when the media are stored, or it would fetch them again.
  await page.waitForFunction(areMediaStored);

  const bundles: string[] = [];
  // Listening starts after the first load, so only bundles requested by the reload are noted; none
  // may be.
  page.on('request', (request) => {
    if (request.url().endsWith('.bundle')) bundles.push(request.url());
  });
  await page.reload();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(bundles).toEqual([]);
  await phone.close();
});

// A handler that neither answers nor aborts leaves the request open for good, which is how the
// second case makes the script hang.
it.each([
  ['fails', (route: Route) => route.abort()],
  ['hangs', () => {}],
])('offers another try when the main script %s', async (_, loseScript) => {
  const phone = await openPhone(browser, 'about:blank');
  const { page } = phone;
  phone.expectedErrors.push(/ERR_FAILED/);
  // The clock is replaced before the page loads, so that timers set by the page obey it and half a
  // minute passes at once below.
  await page.clock.install();
  await page.route('**/assets/*.js', loseScript);
  // With a script that hangs, the load event would not come, so the test waits only until the page
  // has begun to arrive.
  await page.goto(address, { waitUntil: 'commit' });
  const bar = page.locator('#app-splash-progress');
  await bar.waitFor();
  await page.clock.runFor(30_000);
  const offer = page.getByText('اتصال برقرار نشد. برای تلاش دوباره صفحه را لمس کنید');
  await offer.waitFor();
  // The route is lifted before the tap, so the new try can succeed.
  await page.unroute('**/assets/*.js');
  await offer.click();
  await page.getByRole('dialog', { name: 'ورود / ثبت نام' }).waitFor();
  await phone.close();
});

it('tells a too old browser what to update, and starts nothing', async () => {
  const phone = await openPhone(browser, 'about:blank');
  const { page } = phone;
  // Runs before the page's own scripts, so the check at the start finds every CSS feature missing.
  await page.addInitScript(() => {
    CSS.supports = () => false;
  });
  await page.goto(address);
  await page.getByText('نوارو به نسخهٔ تازه‌تری از مرورگر شما نیاز دارد').waitFor();
  // A page that was stopped in its head would never be drawn.
  await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0);
  expect(await page.locator('script[type=module], #root').count()).toBe(0);
  await phone.close();
});

it('loads anew what the network has lost after the start', async () => {
  const player = await signIn(server, '+989180000012', 'رضا');
  const phone = await openAs(browser, server, player, '/empty');
  const { page } = phone;
  phone.expectedErrors.push(/ERR_FAILED/, /did not load/, /dynamically imported module/);
  // All but the main script.
  const laterScripts = /\/assets\/(?!index-)[^/]*\.js$/;
  let lost = 0;
  await page.route(laterScripts, (route) => {
    lost += 1;
    return route.abort();
  });
  await page.goto(`${server.url}/games`);
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  // Proves that scripts were really lost; otherwise the rest would pass without testing anything.
  await expect.poll(() => lost).toBeGreaterThan(0);
  await page.unroute(laterScripts);
  // Opening the shop must ask again for scripts whose loading has failed before.
  await page.getByRole('button', { name: 'Shop' }).click();
  await page.getByText('GEMS').waitFor();
  await phone.close();
});

it('offers another try while another page locks the session, and signs nobody out', async () => {
  const player = await signIn(server, '+989180000011', 'سارا');
  const phone = await openAs(browser, server, player, '/empty');
  // A page of the same context shares the database with the app. The plain text file belongs to
  // the same origin but does not start the app itself.
  const other = await phone.page.context().newPage();
  await other.goto(`${server.url}/robots.txt`);
  await other.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const opening = indexedDB.open('nuvaro-auth');
        opening.onsuccess = () => {
          const store = opening.result.transaction('keyval', 'readwrite').objectStore('keyval');
          // A transaction lives as long as requests follow one another, so each answered read
          // starts the next. Being readwrite, it keeps other transactions on this store waiting.
          // The repeated resolve does nothing after the first.
          const hold = () => {
            store.get('authToken').onsuccess = hold;
            resolve();
          };
          hold();
        };
      }),
  );
  const { page } = phone;
  await page.goto(server.url);
  const gate = page.getByRole('dialog', { name: 'اتصال برقرار نشد' });
  await gate.waitFor();
  // Closing the page ends its transaction and frees the store for the second try.
  await other.close();
  await gate.getByRole('button', { name: 'تلاش مجدد' }).click();
  await page.getByRole('button', { name: 'START' }).waitFor();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  // The player must still be signed in: a session that could not be read in time is not a missing
  // one.
  await page.getByText('Login').waitFor({ state: 'hidden' });
  await phone.close();
});
