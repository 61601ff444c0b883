/*
 * Takes an administrator and then an observer through the panels and checks each change in the
 * server's store. Both tests work on the same player, and the second expects the XP and the Super
 * VIP that the first has given him, so their order matters. Edits are made while the data change
 * underneath, to show that a save touches only the edited fields.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { GameListItem } from '#rules/records/progression.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { becomeStaff, goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let player: TestPlayer;
let other: TestPlayer;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '+989351110001', 'آرش');
  other = await signIn(server, '+989351110002', 'مینا');
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/**
 * Finds a row by a part of its text, so a user is still found after a second word was added to his
 * name.
 */
const rowOf = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name });

/**
 * The menu button's name goes on after its first word, so only the beginning is compared. The
 * entry is matched exactly, because the word for deleting is also part of longer entries, and is
 * looked for in the whole page, not in the row.
 */
async function choose(page: Page, name: string, item: string) {
  await rowOf(page, name).getByRole('button', { name: /^منوی/ }).click();
  await page.getByRole('menuitem', { name: item, exact: true }).click();
}

const openTab = (page: Page, name: string) =>
  page.getByRole('navigation').first().getByRole('button', { name, exact: true }).click();

/**
 * Reads the store anew at each call and gives undefined once the user is deleted.
 */
const accountOf = ({ id }: TestPlayer) => server.context.store.users.get(id);

test('an administrator edits and deletes users, rooms and cities', async () => {
  const admin = await signIn(server, '+989351110003', 'همکار');
  server.give(admin, { role: 'admin' });
  const { page, close } = await openAs(browser, server, admin, '/panel');
  // Collects the text of each question that the page asks, so that the end of the test can check
  // that there were three.
  const questions: string[] = [];
  page.on('dialog', (question) => {
    questions.push(question.message());
    void question.accept();
  });

  await choose(page, 'آرش', 'ویرایش');
  const dialog = page.getByRole('dialog', { name: 'ویرایش کاربر' });
  await dialog.getByLabel('بیو').fill('شطرنج‌باز');
  // The number is typed in Persian digits and must be stored as the number 700.
  await dialog.getByLabel('XP', { exact: true }).fill('۷۰۰');
  // What the player or other staff change meanwhile stays, and is shown.
  server.give(player, { gem: 4321, fullName: 'آرش دوم' });
  // The open form has to take over the new name before it is saved. Afterwards bio and XP come
  // from the form, while gems and name are those that were set meanwhile.
  await expect.poll(() => dialog.getByLabel('نام کامل').inputValue()).toBe('آرش دوم');
  await dialog.getByRole('button', { name: 'ثبت تغییرات' }).click();
  await page.getByText('تغییرات کاربر ذخیره شد').waitFor();
  expect(accountOf(player)).toMatchObject({
    bio: 'شطرنج‌باز',
    xp: 700,
    gem: 4321,
    fullName: 'آرش دوم',
  });

  await choose(page, 'آرش', 'اعطای Super VIP');
  await rowOf(page, 'آرش').getByText('Super VIP').waitFor();
  await choose(page, 'آرش', 'فعال کردن بن بات');
  await rowOf(page, 'آرش').getByText('بن بات').waitFor();
  expect(accountOf(player)).toMatchObject({ superVip: true, botBanned: true });

  await page.getByRole('button', { name: 'فیلتر کاربران' }).click();
  // The number is typed with Persian digits, spaces and a leading 0, while the account was made
  // with +98 in place of that 0. The search has to bring both to one form.
  await page.getByLabel('جست‌وجو با شماره تماس').fill('۰۹۳۵ ۱۱۱ ۰۰۰۲');
  await page.getByRole('button', { name: 'اعمال فیلتر' }).click();
  // The other row must be gone before the next step, which shows that the filter is at work.
  // Deleting the one user left then empties the list.
  await rowOf(page, 'آرش').waitFor({ state: 'detached' });
  await choose(page, 'مینا', 'حذف');
  await page.getByText('کاربری با این فیلتر پیدا نشد.').waitFor();
  expect(accountOf(other)).toBeUndefined();

  // Only now: a room whose owner has not come is closed after a while.
  const games = (await player.call<GameListItem[]>('GET', '/games')).body;
  const chess = games.find(({ slug }) => slug === 'chess');
  await player.call('POST', `/games/${chess?.id}/rooms`);
  await openTab(page, 'Rooms');
  await choose(page, 'Chess', 'حذف اتاق');
  await page.getByText('No rooms found.').waitFor();

  await openTab(page, 'Locations');
  await page.getByLabel('Province').selectOption('تهران');
  await page.getByPlaceholder('City name').fill('آبادی نو');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  const cityNames = page.getByRole('textbox', { name: 'City name' });
  // The names are values of text fields, which a search for visible text does not find, so they
  // are read from the elements.
  const listed = () =>
    cityNames.evaluateAll((fields: HTMLInputElement[]) => fields.map(({ value }) => value));
  await expect.poll(listed).toContain('آبادی نو');
  // Once the field is filled anew the old name no longer leads to it, so its position is taken
  // beforehand.
  const place = (await listed()).indexOf('آبادی نو');
  await cityNames.nth(place).fill('آبادی کهن');
  // Of the buttons with this name, only an enabled one is meant: that of the city just changed.
  await page.getByRole('button', { name: 'Save' }).and(page.locator(':enabled')).click();
  const cities = () => [...server.context.store.cities.all()].map(({ name }) => name);
  await expect.poll(cities).toContain('آبادی کهن');

  expect(questions).toHaveLength(3);
  await close();
});

test('a player loads no script of the panels; as an observer he corrects names and has no other panel', async () => {
  const staff = await signIn(server, '+989351110004', 'همکار');
  const { page, close } = await openAs(browser, server, staff, '/panel');
  const scripts: string[] = [];
  page.on('request', (request) => scripts.push(request.url()));
  // Without a staff role, the address of the panel leads to the games.
  await page.waitForURL('**/games');
  // Everything that the app loads ahead.
  await page.waitForLoadState('networkidle');
  expect(scripts.filter((url) => /Panel/.test(url))).toEqual([]);

  await becomeStaff(page, server, staff, 'observer');
  // This address is for administrators, so an observer is sent away too and enters through the
  // button instead.
  await goTo(page, '/panel');
  await page.waitForURL('**/games');
  await page.getByRole('button', { name: 'Panel' }).click();
  await choose(page, 'آرش', 'ویرایش');
  const dialog = page.getByRole('dialog', { name: 'ویرایش کاربر' });
  await dialog.getByLabel('نام کامل').fill('آرش نو');
  await dialog.getByRole('button', { name: 'ثبت تغییرات' }).click();
  await rowOf(page, 'آرش نو').waitFor();
  // XP and Super VIP stem from the first test, and correcting the name must not disturb them.
  expect(accountOf(player)).toMatchObject({ fullName: 'آرش نو', xp: 700, superVip: true });
  await openTab(page, 'Rooms');
  await page.getByText('No rooms found.').waitFor();
  await close();
});
