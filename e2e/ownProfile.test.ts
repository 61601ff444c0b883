/*
 * Takes one player through the own profile: form, pictures, frame, and signing out. The tests
 * share a page and an account and build on each other: the picture uploaded in the first is the
 * older one in the second, and the last replaces the player by another. Actions go through the
 * page, while `account` shows what the server has stored. A test closes its dialogs before it
 * ends, because the next one starts with a click in the header.
 */
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { deleteAccount } from '#server/staff/deleteUser.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let player: TestPlayer;
let phone: Phone;
let page: Page;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '+989160000001', 'آرش');
  // The gems appear as 4,321 on the page, a number that the last test searches for. The
  // subscription lasts an hour, long enough for the frame test.
  server.give(player, { gem: 4321, subscriptionUntil: new Date(Date.now() + 3_600_000).toISOString() });
  phone = await openAs(browser, server, player, '/games');
  page = phone.page;
});
afterAll(async () => {
  await phone?.close();
  await browser?.close();
  await server?.close();
});

/**
 * Looks the player up at each call, so polls see later changes.
 */
const account = () => server.context.store.users.get(player.id);

const openOwnProfile = async () => {
  await page.locator('header').getByRole('button').first().click();
  await page.getByRole('dialog', { name: 'نمایه پروفایل' }).waitFor();
};

/** A photo of 600 by 400 pixels. */
const photo = (background: string) =>
  sharp({ create: { width: 600, height: 400, channels: 3, background } })
    .png()
    .toBuffer();

test('all data can be changed, and a picture uploaded meanwhile wipes nothing', async () => {
  await openOwnProfile();
  await page.getByRole('button', { name: 'ویرایش اطلاعات' }).click();
  const form = page.getByRole('dialog', { name: 'ویرایش پروفایل' });
  // The label is matched only at the start, so the accessible name may go on after it.
  const choice = (label: string) => form.getByRole('combobox', { name: new RegExp(`^${label}`) });
  // Announced before the click, since the incomplete form is answered with an error that the phone
  // would otherwise not expect.
  phone.expectedErrors.push(/400/);
  await form.getByRole('button', { name: 'ذخیره تغییرات' }).click();
  const faults = form.getByRole('alert');
  for (const field of ['تاریخ تولد', 'استان', 'شهر']) await faults.getByText(field).waitFor();

  // The size is put back after the loop; the numbers serve only when the page has no fixed size.
  const screen = page.viewportSize() ?? { width: 390, height: 844 };
  // Keyboards of several heights: the button scrolls above the first, and stays in place above the second.
  for (const height of [370, 500]) {
    await page.setViewportSize({ width: 360, height });
    for (const label of ['نام و نام خانوادگی', 'تاریخ تولد', 'بیوگرافی']) {
      const isUncovered = () =>
        form.getByLabel(label).evaluate((field) => {
          // Focusing a field that already has the focus does nothing, so it is blurred first and
          // every poll brings the page to scroll again.
          field.blur();
          field.focus();
          const { x, y, width, height } = field.getBoundingClientRect();
          // Gives the topmost element at the middle of the field: the button if it lies above, or
          // null if the point is off the screen.
          return document.elementFromPoint(x + width / 2, y + height / 2) === field;
        });
      await expect.poll(isUncovered, { message: `${label} at ${height}` }).toBe(true);
    }
  }
  await page.setViewportSize(screen);

  // These three entries are still unsaved when the picture is uploaded, which is what puts them at
  // risk.
  await form.getByLabel('نام و نام خانوادگی').fill('آرش کمانگیر');
  // Typed in Persian digits, but stored as 1380/01/01.
  await form.getByLabel('تاریخ تولد').fill('۱۳۸۰/۰۱/۰۱');
  await form.getByLabel('بیوگرافی').fill('سلام');
  const file = { name: 'me.png', mimeType: 'image/png', buffer: await photo('teal') };
  await form.locator('input[type=file]').setInputFiles(file);
  await form.getByText('تصویر با موفقیت آپلود و ذخیره شد.').waitFor();
  // The upload stores the picture alone: the server still has the old name, while the form keeps
  // the new one until it is saved.
  expect(account()?.fullName).toBe('آرش');
  await choice('جنسیت').selectOption('زن');
  await choice('استان').selectOption('فارس');
  await choice('شهر').selectOption('شیراز');
  // The province is changed after a city was chosen, so the city has to be chosen again from those
  // of the new province.
  await choice('استان').selectOption('یزد');
  await choice('شهر').selectOption('میبد');
  await form.getByRole('button', { name: 'ذخیره تغییرات' }).click();
  await form.waitFor({ state: 'detached' });
  // Shows that the typed values outlived the upload, and that the city belongs to the second
  // province.
  expect(account()).toMatchObject({
    fullName: 'آرش کمانگیر',
    birthDateShamsi: '1380/01/01',
    gender: 'female',
    province: 'یزد',
    city: 'میبد',
    bio: 'سلام',
  });
});

test('pictures are deleted in the gallery, the current one first', async () => {
  const red = await photo('red');
  await openOwnProfile();
  const sheet = page.getByRole('dialog', { name: 'نمایه پروفایل' });
  await sheet
    .locator('input[type=file]')
    .setInputFiles({ name: 'red.png', mimeType: 'image/png', buffer: red });
  // The addresses are stored in one string, separated by commas, the newest first. There are two
  // because the picture of the test before is still there.
  await expect.poll(() => account()?.avatarUrl?.split(',').length).toBe(2);
  const [newest, oldest] = account()?.avatarUrl?.split(',') ?? [];
  await sheet.getByRole('button', { name: 'ویرایش اطلاعات' }).click();
  await page.getByRole('button', { name: 'تصاویر پروفایل' }).click();
  const gallery = page.getByRole('dialog', { name: 'تصاویر پروفایل' });
  const picture = gallery.getByAltText('Profile 1');
  await picture.dblclick();
  // The drag goes 370 pixels to the right and 300 down, so the left and the top edge are those
  // that could come loose.
  await page.mouse.move(10, 300);
  await page.mouse.down();
  await page.mouse.move(380, 600, { steps: 4 });
  await page.mouse.up();
  // However far it is dragged, the picture leaves no gap at the edges of its area.
  const { height, width, x, y } = (await picture.boundingBox()) ?? { height: 0, width: 0, x: 0, y: 0 };
  const area = await picture.evaluate((image) =>
    image.closest('.touch-none')?.getBoundingClientRect().toJSON(),
  );
  // Precision 0 tolerates less than half a pixel. For the top, half the difference of the sides is
  // added: in an element 600 high and 400 wide, the square begins 100 pixels below its upper edge.
  expect(x).toBeCloseTo(area.x, 0);
  // It is a square in the middle of a higher element.
  expect(y + (height - width) / 2).toBeCloseTo(area.y, 0);
  // Has to be set before the click: Playwright dismisses a dialog that nobody listens for, and the
  // picture would stay. `once` covers a single question, so the second deletion sets its own.
  page.once('dialog', (question) => question.accept());
  await gallery.getByRole('button', { name: 'حذف تصویر' }).click();
  await gallery.getByText('1 / 1').waitFor();
  // With one picture left the string is just its address, without a comma.
  expect(account()?.avatarUrl).toBe(oldest);
  // The file itself must go too, not only its address in the account.
  expect(server.context.uploads.find(newest ?? '')).toBeUndefined();
  page.once('dialog', (question) => question.accept());
  await gallery.getByRole('button', { name: 'حذف تصویر' }).click();
  await gallery.waitFor({ state: 'detached' });
  // After the last picture the field is null, and the gallery has closed by itself.
  expect(account()?.avatarUrl).toBeNull();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

test('a subscriber chooses another frame', async () => {
  await openOwnProfile();
  const current = page.getByRole('button', { name: /انتخاب فریم آواتار/ });
  // A subscriber starts with the special frame. The button's name tells the current frame, so the
  // same button shows the change below.
  await page.getByRole('button', { name: /فریم فعلی فریم ویژه/ }).waitFor();
  await current.click();
  const picker = page.getByRole('dialog', { name: 'انتخاب فریم آواتار' });
  expect(
    await picker
      .getByRole('button', { name: /در فروشگاه/ })
      .first()
      .isDisabled(),
  ).toBe(true);
  // Choosing closes the picker without another button, but leaves the profile open.
  await picker.getByRole('button', { name: /فریم پیش‌فرض/ }).click();
  await picker.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: /فریم فعلی فریم پیش‌فرض/ }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

test('after signing out nothing of the first player is left for the second, who learns that he was deleted', async () => {
  const second = await signIn(server, '+989160000002', 'نفر دوم');
  server.give(second, { hasCompletedAppTutorial: true });
  const friend = await signIn(server, '+989160000003', 'دوست اول');
  // His own name, his friend's name and his gems.
  const traces = [/آرش/, /دوست اول/, /4,321/];
  // The request is sent through the API but accepted on the page, so that the friend gets into the
  // lists the page holds.
  await friend.call('POST', '/friends/requests', { receiverId: player.id });
  await page.getByRole('button', { name: 'Chat' }).click();
  await page.getByRole('tab', { name: /درخواست/ }).click();
  await page.getByRole('button', { name: 'قبول' }).click();
  await page.getByRole('tab', { name: /پیام/ }).click();
  await page.getByRole('link', { name: 'دوست اول' }).waitFor();

  await openOwnProfile();
  // All main pages are in the document, side by side.
  const text = () => page.locator('body').innerText();
  // Each trace must be found first, or its absence after signing out would prove nothing.
  for (const trace of traces) expect(await text()).toMatch(trace);
  await page.getByRole('button', { name: 'خروج' }).click();
  await page.getByRole('button', { name: 'بله' }).click();
  // The form takes the number in its local form, while the server knows it with +98 in place of
  // the 0.
  await page.getByLabel('شماره موبایل').fill('09160000002');
  await page.getByRole('button', { name: 'ارسال کد' }).click();
  await page.getByLabel('کد 6 رقمی').waitFor();
  await page.getByLabel('کد 6 رقمی').fill(await server.readCode('+989160000002'));
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Chat' }).click();
  // The link and the name below show that the second player's data have arrived. Without these
  // waits the traces could be missing only because nothing was loaded yet.
  await page.getByRole('link', { name: 'پشتیبانی' }).waitFor();
  await openOwnProfile();
  await page.getByRole('dialog').getByText('نفر دوم').first().waitFor();
  for (const trace of traces) expect(await text()).not.toMatch(trace);

  // Announced before the account is deleted, because from then on requests with its session are
  // refused.
  phone.expectedErrors.push(/401/);
  const user = server.context.store.users.get(second.id);
  if (user) await deleteAccount(server.context, user);
  // The account was deleted on the server behind the page's back; the reload makes the page ask
  // again, and it must give the reason along with the sign-in form.
  await page.reload();
  await page.getByRole('status').getByText('حساب شما حذف شده است.').waitFor();
  await page.getByLabel('شماره موبایل').waitFor();
});
