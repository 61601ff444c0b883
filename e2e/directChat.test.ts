/*
 * Lets two friends chat on two phones with text, pictures and voice, and checks that drafts
 * survive failures, that nothing is sent twice, and that the list keeps its place. The old
 * messages are put into the store before the phones open. The tests share both pages and run in
 * order: the last one looks for messages that the test before it has sent. Routes are lifted
 * again, or limited to one use, because a page outlives its test.
 */
import { randomUUID } from 'node:crypto';
import type { Locator, Page } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { putMessages } from '#server/social/directMessages.ts';
import { pairKey } from '#server/store/social.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, launchBrowser, type Phone } from './kit/browser.ts';
import { drawFinger } from './kit/finger.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
let saraPhone: Phone;
let rezaPhone: Phone;

/** Messages of the days before, a quarter of an hour apart. */
const oldCount = 130;

beforeAll(async () => {
  [browser, server] = await Promise.all([
    launchBrowser('--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'),
    startServerWithoutBots(),
  ]);
  sara = await signIn(server, '+989190000001', 'سارا');
  reza = await signIn(server, '+989190000002', 'رضا');
  const userIds: [string, string] = [sara.id, reza.id];
  // The friendship goes straight into the store, which spares the test the way through an
  // invitation.
  server.context.store.friendships.put({
    id: pairKey(...userIds),
    userIds,
    createdAt: new Date().toISOString(),
  });
  // Number 0 is the oldest, 130 quarters of an hour ago, and number 129 is 15 minutes old. Every
  // third one, beginning with 0, comes from the second player.
  const messages = Array.from({ length: oldCount }, (_, number) => ({
    id: randomUUID(),
    senderId: number % 3 ? sara.id : reza.id,
    receiverId: number % 3 ? reza.id : sara.id,
    message: `قدیمی ${number}`,
    isSeen: true,
    createdAt: new Date(Date.now() - (oldCount - number) * 900_000).toISOString(),
  }));
  putMessages(server.context.store, messages);
  saraPhone = await openAs(browser, server, sara, `/chat/${reza.id}`);
  rezaPhone = await openAs(browser, server, reza, `/chat/${sara.id}`);
});
afterAll(async () => {
  await saraPhone?.close();
  await rezaPhone?.close();
  await browser?.close();
  await server?.close();
});

const fieldOf = (page: Page) => page.getByLabel('متن پیام');
const listOf = (page: Page) => page.locator('.chat-list');
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function write(page: Page, text: string) {
  await fieldOf(page).fill(text);
  await press(page, 'ارسال');
}

async function middleOf(element: Locator) {
  // A new message slides in; a trial waits until it rests.
  await element.hover({ trial: true });
  const box = await element.boundingBox();
  if (!box) throw new Error('The element is not on the screen');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Opens the actions of a message. */
async function hold(page: Page, text: string) {
  // The last dialog may still be closing.
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  // The text may also be quoted in an answer, so the first match is taken.
  const place = await middleOf(listOf(page).getByText(text).first());
  // The finger goes down and up at the same place, and stays down until the actions have appeared.
  await drawFinger(page, place, place, () => page.getByRole('dialog').waitFor());
}

it('friends write, answer, edit and delete', async () => {
  const [atSara, atReza] = [saraPhone.page, rezaPhone.page];
  await write(atSara, 'سلام رضا! بازی 3 شروع شد');
  await listOf(atReza).getByText('سلام رضا! بازی 3 شروع شد').waitFor();

  const place = await middleOf(listOf(atReza).getByText('سلام رضا!'));
  // Pulling a message 80 pixels to the left starts an answer to it.
  await drawFinger(atReza, place, { x: place.x - 80, y: place.y });
  await atReza.getByText('پاسخ به سارا').waitFor();
  await write(atReza, 'الان می‌آیم');
  await listOf(atSara).getByText('الان می‌آیم').waitFor();
  // The quote above the answer names its author, and on her own phone that is "you".
  await listOf(atSara).getByText('شما', { exact: true }).waitFor();

  await hold(atSara, 'سلام رضا! بازی 3 شروع شد');
  await press(atSara, 'ویرایش');
  await fieldOf(atSara).fill('بازی 4 شروع شد');
  await press(atSara, 'ذخیره');
  // The exact text is asked for on the other phone, so the edit has to reach it without a reload.
  await listOf(atReza).getByText('بازی 4 شروع شد', { exact: true }).waitFor();

  await hold(atSara, 'بازی 4 شروع شد');
  await press(atSara, 'حذف');
  await listOf(atReza).getByText('بازی 4 شروع شد', { exact: true }).waitFor({ state: 'hidden' });
});

it('the typed text stays through everything but its own sending', async () => {
  const [atSara, atReza] = [saraPhone.page, rezaPhone.page];
  const field = fieldOf(atSara);
  // This draft is the subject of the whole test: after each step below it has to be unchanged,
  // until it is sent itself.
  await field.fill('نیمه‌کاره');

  const buffer = await sharp({ create: { width: 900, height: 600, channels: 3, background: 'tomato' } })
    .png()
    .toBuffer();
  // A name with a step up in the path and letters beyond ASCII has to get through the upload too.
  const file = { name: '../عکس.png', mimeType: 'image/png', buffer };
  saraPhone.expectedErrors.push(/ERR_FAILED/, /^Chat media upload error/);
  // Only the first upload fails, so that the retry reaches the server.
  await atSara.route('**/uploads/chat-image', (route) => route.abort(), { times: 1 });
  await atSara.locator('input[type=file]').setInputFiles(file);
  await atSara.getByText('ارسال نشد').waitFor();
  await press(atSara, 'ارسال دوباره');
  await listOf(atReza).getByAltText('عکس ارسالی').waitFor();
  await expect.poll(() => field.inputValue()).toBe('نیمه‌کاره');

  const picture = listOf(atReza).getByAltText('عکس ارسالی');
  const centre = await middleOf(picture);
  await drawFinger(atReza, centre, { x: centre.x - 80, y: centre.y });
  await atReza.getByText('پاسخ به سارا').waitFor();
  // Ends the answer that the swipe began, before the same picture is tried with a long press.
  await press(atReza, 'لغو پاسخ');
  await drawFinger(atReza, centre, centre, () => atReza.getByRole('dialog').waitFor());
  await atReza.keyboard.press('Escape');
  await atReza.getByRole('dialog').waitFor({ state: 'hidden' });
  // A tap on a covered picture would be tried again after scrolling.
  await expect.poll(() => atReza.locator('.second-tap-guard').count()).toBe(0);
  // The wait begins before the tap, as the new window could otherwise open unnoticed.
  const opened = atReza.waitForEvent('popup');
  await picture.tap();
  await (await opened).close();

  const microphone = atSara.getByRole('button', { name: 'ضبط ویس' });
  const place = await middleOf(microphone);
  // A press on a button that is still disabled would record nothing.
  await expect.poll(() => microphone.isEnabled()).toBe(true);
  await atSara.mouse.move(place.x, place.y);
  await atSara.mouse.down();
  // The recording lasts as long as the mouse is down, so it is held until the first second is
  // counted.
  await atSara.locator('footer').getByText('0:01').waitFor();
  await atSara.mouse.up();
  // The last digit of the length is left open: both 0:01 and 0:02 fit.
  await listOf(atReza).getByText('0:00 / 0:0').waitFor();
  await expect.poll(() => field.inputValue()).toBe('نیمه‌کاره');

  saraPhone.expectedErrors.push(/502|Bad Gateway|\[NuVaro\]\[api\]/);
  // The server never sees this message, so the draft is the only copy of the text.
  await atSara.route('**/messages', (route) => route.fulfill({ status: 502, json: { message: 'قطع شد' } }));
  await press(atSara, 'ارسال');
  await atSara.getByText('قطع شد').waitFor();
  expect(await field.inputValue()).toBe('نیمه‌کاره');
  await atSara.unroute('**/messages');

  // The user's record is loaded again after a jump of the device's clock, as it is every 45 seconds.
  const refreshed = atSara.waitForResponse('**/auth/me');
  await atSara.evaluate(() => {
    // The real function is kept aside, or the replacement would call itself without end.
    const { now } = Date;
    Date.now = () => now() + 5000;
  });
  await refreshed;
  expect(await field.inputValue()).toBe('نیمه‌کاره');
  // The reload clears the memory of the page, so the draft has to come from what the device has
  // stored.
  await atSara.reload();
  await expect.poll(() => field.inputValue()).toBe('نیمه‌کاره');
  await press(atSara, 'ارسال');
  await listOf(atReza).getByText('نیمه‌کاره').waitFor();
  await expect.poll(() => field.inputValue()).toBe('');
});

it('a text whose answer a reload has cut off is neither lost nor sent twice', async () => {
  const [atSara, atReza] = [saraPhone.page, rezaPhone.page];
  // First case: the request never gets to the server. After the reload the text has to be back in
  // the field.
  await atSara.route('**/messages', (route) => route.abort());
  await write(atSara, 'هنوز نرفته');
  await atSara.reload();
  await atSara.unroute('**/messages');
  await expect.poll(() => fieldOf(atSara).inputValue()).toBe('هنوز نرفته');

  const arrived = listOf(atReza).getByText('هنوز نرفته');
  // Second case: the request does reach the server, but the page never hears the answer, because
  // the route is not fulfilled.
  await atSara.route('**/messages', (route) => void route.fetch());
  await press(atSara, 'ارسال');
  // The reload has to come after the arrival, or this would be the first case again.
  await arrived.waitFor();
  await atSara.reload();
  await listOf(atSara).getByText('هنوز نرفته').waitFor();
  // The field is empty although no answer ever came: the text is already in the list, and keeping
  // it would invite a second sending.
  await expect.poll(() => fieldOf(atSara).inputValue()).toBe('');
  await atSara.unroute('**/messages');
  expect(await arrived.count()).toBe(1);
});

it('the keyboard covers neither the newest message nor the composer', async () => {
  const { page } = rezaPhone;
  for (let number = 1; number <= 12; number += 1) {
    // Sent one after the other, so that number 12 is surely the newest.
    await sara.call('POST', `/chat/${reza.id}/messages`, { message: `پیام ${number}` });
  }
  const newest = listOf(page).getByText('پیام 12', { exact: true });
  await newest.waitFor();
  await fieldOf(page).focus();
  // No real keyboard appears here. The visible height is cut by 320 pixels, so 800 becomes 480,
  // and the resize event is sent by hand because defining the property sends none.
  const keyboardTop = await page.evaluate(() => {
    const height = window.innerHeight - 320;
    Object.defineProperty(window.visualViewport, 'height', { value: height });
    window.visualViewport?.dispatchEvent(new Event('resize'));
    return height;
  });
  const bottomOf = async (element: Locator) => {
    const box = await element.boundingBox();
    // An element that is not shown counts as infinitely low, so it cannot pass as being above the
    // keyboard.
    return box ? box.y + box.height : Number.POSITIVE_INFINITY;
  };
  await expect.poll(() => bottomOf(fieldOf(page))).toBeLessThan(keyboardTop);
  // Read after the composer has moved up; before that its old place would be too easy a limit. A
  // missing footer gives 0, which the message cannot pass.
  const composerTop = (await page.locator('footer').boundingBox())?.y;
  await expect.poll(() => bottomOf(newest)).toBeLessThan(composerTop ?? 0);
});

it('older pages appear above what is being read, without gaps or doubles, and a new message moves nothing', async () => {
  const { page } = saraPhone;
  // The messages of the last test may still be sliding in.
  const countMotions = () => listOf(page).evaluate((list) => list.firstElementChild?.getAnimations().length);
  await listOf(page).getByText('پیام 12', { exact: true }).waitFor();
  await expect.poll(countMotions).toBe(0);
  // The whole reading runs inside the page, as single frames cannot be followed through calls from
  // outside.
  const read = await page.evaluate(async () => {
    const list = document.querySelector('.chat-list');
    if (!list) throw new Error('No list');
    const nextFrame = () => new Promise(requestAnimationFrame);
    const numbers = new Set<string>();
    let moved = 0;
    // Each round scrolls to the top and waits for the next older page, until the very first
    // message has been seen.
    while (!numbers.has('0')) {
      const height = list.scrollHeight;
      // The list counts from the newest message: 0 is the bottom and older ones lie at negative
      // offsets. The browser stops at the top if the value goes too far.
      list.scrollTop = -height;
      // The first row more than 200 pixels down stands for what is being read; its place is
      // compared before and after the new page arrives.
      const row = [...list.querySelectorAll('.message-row')].find(
        (candidate) => candidate.getBoundingClientRect().top > 200,
      );
      const top = row?.getBoundingClientRect().top ?? 0;
      // More than the line about loading.
      while (list.scrollHeight < height + 100 && !list.textContent?.includes('قدیمی 0')) await nextFrame();
      // What a new page moves is put back before it is painted, but after the callbacks of a frame.
      let distance = Number.POSITIVE_INFINITY;
      // Leaves as soon as the row is within one pixel of its old place. After 20 frames the
      // remaining distance counts as a real movement.
      for (let frame = 0; frame < 20 && distance > 1; frame += 1) {
        await nextFrame();
        distance = Math.abs((row?.getBoundingClientRect().top ?? 0) - top);
      }
      moved = Math.max(moved, distance);
      // The time follows the number without a space: in "قدیمی 12910:15" the shortest number with
      // two digits and a colon behind it is 129.
      const shown = [...(list.textContent ?? '').matchAll(/قدیمی (\d+?)(?=\d\d:)/g)].map(
        ([, number = '']) => number,
      );
      if (new Set(shown).size < shown.length) throw new Error('A message is shown twice');
      for (const number of shown) numbers.add(number);
    }
    // A gap between two pages would leave fewer than 130 numbers.
    return { isMoved: moved > 1, count: numbers.size };
  });
  expect(read).toEqual({ isMoved: false, count: oldCount });

  // 300 pixels above the newest message, so that a new one comes in below what is being read.
  await page.evaluate(() => document.querySelector('.chat-list')?.scrollTo({ top: -300 }));
  const shown = listOf(page).getByText('پیام 8', { exact: true });
  await shown.waitFor();
  const placeOf = async () => Math.round((await shown.boundingBox())?.y ?? 0);
  const before = await placeOf();
  await reza.call('POST', `/chat/${sara.id}/messages`, { message: 'تازه' });
  // It only has to be in the page, as it may lie outside the visible part of the list.
  await listOf(page).getByText('تازه', { exact: true }).waitFor({ state: 'attached' });
  await expect.poll(async () => Math.abs((await placeOf()) - before)).toBeLessThanOrEqual(1);
});
