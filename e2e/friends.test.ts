/*
 * Follows two players on two phones through requests, friendship, removal and the search in the
 * address book, against one real server. What one of them does has to show on the other's page
 * without a reload. The tests build on each other: the friendship made in the first is removed in
 * the second, and only then can the last one send a request again.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
let atSara: Phone;
let atReza: Phone;

beforeAll(async () => {
  // Browser and server don't depend on each other and start together, but signing in needs the
  // server.
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  sara = await signIn(server, '+989150000001', 'سارا');
  reza = await signIn(server, '+989150000002', 'رضا');
  [atSara, atReza] = await Promise.all([
    openAs(browser, server, sara, '/chat'),
    openAs(browser, server, reza, '/chat'),
  ]);
});
afterAll(async () => {
  await atSara?.close();
  await atReza?.close();
  await browser?.close();
  await server?.close();
});

/**
 * The public handle is another field than the record's `id`, so it is looked up in the server's
 * store.
 */
const handleOf = ({ id }: TestPlayer) => server.context.store.users.get(id)?.userId ?? '';

const openTab = ({ page }: Phone, name: RegExp) => page.getByRole('tab', { name }).click();

async function ask({ page }: Phone, text: string) {
  await page.getByRole('button', { name: 'ارسال درخواست دوستی' }).click();
  const dialog = page.getByRole('dialog', { name: 'درخواست دوستی' });
  await dialog.getByRole('textbox').fill(text);
  // The page's own button bears the same name, so the search is limited to the dialog.
  await dialog.getByRole('button', { name: 'ارسال درخواست دوستی' }).click();
  // The dialog closes once the request is sent, so callers can go on at once.
  await dialog.waitFor({ state: 'detached' });
}

const cardOf = ({ page }: Phone, name: string) => page.getByRole('link', { name });

async function pressLong(phone: Phone, name: string) {
  const { page } = phone;
  const box = await cardOf(phone, name).boundingBox();
  if (!box) throw new Error(`${name} is not in the list`);
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
  await page.mouse.down();
  // Holds the button until the dialog is there, instead of for a fixed time.
  await page.getByRole('dialog').waitFor();
  await page.mouse.up();
}

test('two players become friends, live on both phones', async () => {
  // Reza's number as people type it: Persian digits, spaces, and a leading 0 in place of +98.
  await ask(atSara, '۰۹۱۵ ۰۰۰ ۰۰۰۲');
  await openTab(atSara, /درخواست/);
  await openTab(atReza, /درخواست/);
  await atReza.page.getByText('سارا').waitFor();
  // Withdrawing the request takes it off Reza's open list too.
  await atSara.page.getByRole('button', { name: 'کنسل' }).click();
  await atReza.page.getByText('سارا').waitFor({ state: 'detached' });

  await ask(atReza, `@${handleOf(sara)}`);
  await atSara.page.getByRole('button', { name: 'قبول' }).click();
  await openTab(atSara, /پیام/);
  await openTab(atReza, /پیام/);
  await cardOf(atSara, 'رضا').waitFor();
  await cardOf(atReza, 'سارا').waitFor();
});

test('a long press removes a friend, who comes back when the server refuses', async () => {
  const { page } = atSara;
  const confirmRemoval = async () => {
    await pressLong(atSara, 'رضا');
    // The card is a link, so letting go after a long press could open the chat; the path shows
    // that it didn't.
    expect(new URL(page.url()).pathname).toBe('/chat');
    await page.getByRole('button', { name: 'تایید حذف' }).click();
    await cardOf(atSara, 'رضا').waitFor({ state: 'detached' });
  };
  let refuse = () => {};
  // Holds the server's answer back until `refuse` is called, so the page's behaviour before and
  // after the answer can be told apart.
  const isAsked = new Promise<void>((resolve) => {
    refuse = resolve;
  });
  const path = `**/api/friends/${reza.id}`;
  await page.route(path, async (route) => {
    await isAsked;
    await route.fulfill({ status: 500, json: { message: 'امروز نه' } });
  });
  // The browser logs the refused request as an error, which is expected here.
  atSara.expectedErrors.push(/500/);
  // Passes while the answer is still held back, so the card goes away before the server has
  // agreed.
  await confirmRemoval();
  refuse();
  await cardOf(atSara, 'رضا').waitFor();
  await page.getByText('امروز نه').waitFor();

  // Without the route the request reaches the real server, and now the removal lasts and shows on
  // Reza's phone.
  await page.unroute(path);
  await confirmRemoval();
  await cardOf(atReza, 'سارا').waitFor({ state: 'detached' });
});

test('the support account can be removed and put back', async () => {
  const { page } = atSara;
  await pressLong(atSara, 'پشتیبانی');
  await page.getByRole('button', { name: 'تایید حذف' }).click();
  await page.getByText('هنوز دوستی اضافه نشده').waitFor();
  const putBack = page.getByRole('button', { name: 'افزودن دوباره پشتیبانی' });
  await putBack.click();
  await cardOf(atSara, 'پشتیبانی').waitFor();
  // The button is offered only while the support account is missing.
  await putBack.waitFor({ state: 'detached' });
});

/** Runs in the page: the Android wrapper with an address book, whose owner first has to permit it. */
function installContacts(phones: string[]) {
  let contacts = 'prompt';
  // The first request is turned down and the second granted; after these two, every further one is
  // granted.
  const answers = ['denied', 'granted'];
  const plugin = {
    checkPermissions: async () => ({ contacts }),
    requestPermissions: async () => {
      contacts = answers.shift() ?? 'granted';
      return { contacts };
    },
    readPhoneContacts: async () => ({
      contacts: phones.map((phone, index) => ({ name: `مخاطب ${index}`, phone })),
    }),
  };
  window.NuvaroNative = { getPlatform: () => 'android', Plugins: { NuvaroContacts: plugin } };
}

test('the address book finds players, once it may be read', async () => {
  const { page } = atReza;
  // One more than two slices of 500 hold, with Sara's number in the last place, so she is found
  // only if the third slice is sent as well.
  const phones = Array.from({ length: 1001 }, (_, index) => `021 ${index}`);
  phones[1000] = '0915 000 0001';
  // The function is sent to the page as text, so it can use only its argument and the page's
  // globals.
  await page.evaluate(installContacts, phones);
  const slices: number[] = [];
  // Listens before the dialog opens, so no slice can slip by.
  page.on('request', (request) => {
    if (request.url().endsWith('/contacts/match')) slices.push(request.postDataJSON().phones.length);
  });
  await page.getByRole('button', { name: 'ارسال درخواست دوستی' }).click();
  const permit = page.getByRole('button', { name: 'اجازهٔ دسترسی به مخاطبان' });
  await permit.click();
  // After the refusal the page points to the Android settings, yet the button stays and may ask
  // again.
  await page.getByText('در تنظیمات برنامه در اندروید').waitFor();
  await permit.click();
  const row = page.getByRole('listitem').filter({ hasText: 'مخاطب 1000' });
  await row.getByText('سارا').waitFor();
  expect(slices).toEqual([500, 500, 1]);
  // Sara is no longer a friend since the second test, so her row offers a request.
  await row.getByRole('button', { name: 'ارسال درخواست' }).click();
  await row.getByText('درخواست ارسال شد').waitFor();
  // The phone's back button closes the dialog before it asks about leaving the app.
  expect(await page.evaluate(() => window.__nuvaroBackHandler?.())).toBe(true);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});
