/*
 * Tries the interface's widgets in a gallery of scenes, with the mouse, the keyboard and drawn
 * fingers. One phone and one page serve all the tests, so each test first opens its scene afresh,
 * and whatever it changes on the page itself, such as the text size or the viewport, has to be put
 * back for the tests after it. Where nothing should happen, a test waits a moment before it looks,
 * because an immediate check would pass before a wrong reaction could show.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { Phone } from './kit/browser.ts';
import { drawFinger } from './kit/finger.ts';
import { prepareGallery } from './kit/gallery.ts';

let phone: Phone;
let page: Page;

const gallery = prepareGallery();

beforeAll(async () => {
  phone = await gallery.openPhone(gallery.addressOf(''));
  page = phone.page;
});
afterAll(() => phone?.close());

/** Shows a scene in its first state, without a new load of the page. */
async function open(scene: string) {
  // The links to the scenes are on this first page, so it is visited even when the wanted scene is
  // already open.
  await page.goto(gallery.addressOf(''));
  await page.getByRole('link', { name: scene, exact: true }).click();
}
const dialog = (name: string) => page.getByRole('dialog', { name });
/**
 * Reads the inline style, not the computed one: an empty string means that no lock is set on the
 * body.
 */
const bodyOverflow = () => page.evaluate(() => document.body.style.overflow);

test('the background cannot be scrolled aside', async () => {
  await open('frame');
  // Tries both directions on both axes and reads back where the element really went, which gives
  // four numbers.
  const places = await page.locator('.app-background').evaluate((background) =>
    [-300, 300].map((place) => {
      background.scrollTo(place, place);
      return [background.scrollLeft, background.scrollTop];
    }),
  );
  // `toEqual` tells -0 from 0, so the signs are removed; a real offset such as -300 would still
  // fail.
  expect(places.flat().map(Math.abs)).toEqual([0, 0, 0, 0]);
});

test('buttons show their whole labels in large letters', async () => {
  await open('buttons');
  const enlarge = (textSize: string) =>
    page.evaluate((size) => {
      document.documentElement.style.webkitTextSizeAdjust = size;
    }, textSize);
  await enlarge('200%');
  // Buttons without text, such as those with just an icon, have no label that could be cut.
  const labels = page.locator('button > .raised-face > .relative', { hasText: /\S/ });
  // `evaluateAll` does not wait and would accept an empty list, so the first label must be there
  // before.
  await labels.first().waitFor();
  // A label higher than its face is cut: 50 px of text in a face of 44 px would be listed.
  // Collecting the texts lets a failure name the buttons.
  const cutLabels = await labels.evaluateAll((all) =>
    all
      .filter((label) => label.clientHeight > (label.parentElement?.clientHeight ?? 0))
      .map((label) => label.textContent),
  );
  // Put back before the check, so that a failure here does not leave large letters to the next
  // tests.
  await enlarge('');
  expect(cutLabels).toEqual([]);
});

describe('dialogs', () => {
  beforeEach(async () => {
    await open('dialog');
    await dialog('گزارش کاربر').waitFor();
  });

  test('Escape closes the top one only, and the page scrolls again after the last', async () => {
    await page.getByRole('button', { name: 'ثبت گزارش' }).click();
    await dialog('خروج').waitFor();
    expect(await bodyOverflow()).toBe('hidden');

    await page.keyboard.press('Escape');
    await dialog('خروج').waitFor({ state: 'detached' });
    expect(await dialog('گزارش کاربر').isVisible()).toBe(true);
    // Closing the upper dialog must not free the page while the lower one still covers it.
    expect(await bodyOverflow()).toBe('hidden');

    await page.keyboard.press('Escape');
    await dialog('گزارش کاربر').waitFor({ state: 'detached' });
    expect(await bodyOverflow()).toBe('');
  });

  test('Tab goes round inside, and closing gives the focus back', async () => {
    // The scene starts with its dialog open. It is closed and opened again from a focused button,
    // so that there is a known element for the focus to return to.
    await page.keyboard.press('Escape');
    await dialog('گزارش کاربر').waitFor({ state: 'detached' });
    const opener = page.getByRole('button', { name: 'باز کن' });
    await opener.focus();
    await page.keyboard.press('Enter');
    const isInside = () => page.evaluate(() => document.activeElement?.closest('[role="dialog"]') !== null);
    await dialog('گزارش کاربر').waitFor();
    for (let step = 0; step < 6; step += 1) {
      await page.keyboard.press('Tab');
      // Checked after each step, as the focus could leave the dialog and be back by the last one.
      expect(await isInside()).toBe(true);
    }
    await page.keyboard.press('Escape');
    await expect.poll(() => opener.evaluate((button) => button === document.activeElement)).toBe(true);
  });

  test('a dialog that must be answered has no other way out', async () => {
    await page.getByRole('button', { name: 'بدون راه فرار' }).click();
    const locked = dialog('بسته');
    await locked.waitFor();
    await page.keyboard.press('Escape');
    await locked.click({ position: { x: 5, y: 5 } });
    expect(await locked.getByRole('button', { name: 'بستن' }).count()).toBe(0);
    // Gives a wrong closing time to finish; without the pause the dialog could still be visible
    // while on its way out.
    await page.waitForTimeout(250);
    expect(await locked.isVisible()).toBe(true);
    await locked.getByRole('button', { name: 'فهمیدم' }).click();
    await locked.waitFor({ state: 'detached' });
  });
});

test.each(['تک‌نفره', 'تیمی', 'مساوی', 'لغو'])(
  'the result of four players (%s) fits a small phone',
  async (result) => {
    // The page is shared, so its size is kept here and restored at the end; it is null when the
    // page has no fixed viewport.
    const size = page.viewportSize();
    await page.setViewportSize({ width: 360, height: 640 });
    await open('result');
    await page.getByRole('button', { name: result }).click();
    // What does not fit is the content's height less the visible height: 600 px in a body of 560
    // px would give 40, and the player would have to scroll.
    const hidden = await dialog('نتیجه‌ی بازی')
      .locator('.dialog-body')
      .evaluate((body) => body.scrollHeight - body.clientHeight);
    expect(hidden).toBe(0);
    if (size) await page.setViewportSize(size);
  },
);

/** Waits for the sheet's opening animation: a trial click requires an element at rest and does not click. */
const waitForRest = (element: Locator) => element.click({ trial: true });

/**
 * Drags the sheet by its head, 20 px below the top edge, and returns it for the checks. The box is
 * measured after the opening animation, since the mouse would otherwise go to a place that the
 * sheet has already left. The way down is split into four moves, so that the page sees a drag and
 * not one jump.
 */
async function dragSheet(distance: number) {
  const sheet = dialog('ورود');
  await sheet.waitFor();
  await waitForRest(sheet);
  const box = await sheet.boundingBox();
  if (!box) throw new Error('The sheet is not drawn');
  await page.mouse.move(box.x + box.width / 2, box.y + 20);
  await page.mouse.down();
  await page.mouse.move(box.x + box.width / 2, box.y + 20 + distance, { steps: 4 });
  await page.mouse.up();
  return sheet;
}

test("a sheet's head spans its whole width and stays flat", async () => {
  await open('sheet');
  const head = await dialog('ورود').locator('.sheet-handle img').boundingBox();
  const sheet = await dialog('ورود').boundingBox();
  expect(head?.width).toBe(sheet?.width);
  // The head keeps the proportion 88 to 480: a sheet 360 px wide needs a head of 66 px, give or
  // take less than half a pixel.
  expect(head?.height).toBeCloseTo(((sheet?.width ?? 0) * 88) / 480, 0);
});

// The two distances enclose the limit: it lies above 130 px and at or below 150 px.
test.each([
  [130, true],
  [150, false],
])('a high sheet dragged down by %d px stays open: %s', async (distance, staysOpen) => {
  await open('sheet');
  const sheet = await dragSheet(distance);
  if (!staysOpen) return sheet.waitFor({ state: 'hidden' });
  // Long enough for a closing to show, as a sheet that is just starting to slide away still counts
  // as visible.
  await page.waitForTimeout(450);
  expect(await sheet.isVisible()).toBe(true);
});

test('a menu runs the chosen item, and nothing when it is left', async () => {
  await open('bars');
  const trigger = page.getByRole('button', { name: 'منو', exact: true });
  const menu = page.getByRole('menu');
  await trigger.click();
  await menu.waitFor();
  await page.mouse.click(10, 10);
  await menu.waitFor({ state: 'detached' });
  await trigger.click();
  await page.keyboard.press('Escape');
  await menu.waitFor({ state: 'detached' });
  // Checked after both ways out, a click elsewhere and Escape, so neither may have run an item.
  expect(await page.getByTestId('chosen').textContent()).toBe('');

  await trigger.click();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await menu.waitFor({ state: 'detached' });
  expect(await page.getByTestId('chosen').textContent()).toBe('دعوت به بازی');
});

test('a collected miner sends its icons to the counter and then tells the time left', async () => {
  await open('castle');
  // The name with the time left begins with the same words, so without `exact` it would match here
  // as well.
  await page.getByRole('button', { name: 'جمع کردن XP', exact: true }).click();
  await page.getByRole('button', { name: 'جمع کردن XP: 40 ثانیه' }).click();
  await page.getByText('40s').waitFor();
  // Touching a miner that is not full must not open the castle's upgrade.
  expect(await page.getByTestId('upgrades').textContent()).toBe('0');
  // The same counter must rise when the castle itself is used; this shows that the 0 above was not
  // just a dead counter.
  await page.getByRole('button', { name: 'ارتقای قلعه' }).focus();
  await page.keyboard.press('Enter');
  expect(await page.getByTestId('upgrades').textContent()).toBe('1');
});

test('the report dialog takes the place of the profile sheet', async () => {
  await open('profile');
  await page.getByRole('button', { name: 'گزارش کاربر' }).click();
  await dialog('Profile').waitFor({ state: 'detached' });
  const send = dialog('گزارش کاربر').getByRole('button', { name: 'ثبت گزارش' });
  const reason = page.getByPlaceholder('توضیحات گزارش...');
  // Spaces alone are no reason, so the report cannot be sent yet.
  await reason.fill('   ');
  expect(await send.isDisabled()).toBe(true);
  // Of 600 letters the field keeps 500, and the shortened text can still be sent.
  await reason.fill('x'.repeat(600));
  expect(await reason.inputValue()).toHaveLength(500);
  expect(await send.isEnabled()).toBe(true);
});

test('volume sliders follow the keyboard from right to left', async () => {
  await open('settings');
  const slider = page.getByRole('slider', { name: 'میزان صدای بازیکنان' });
  await slider.focus();
  await page.keyboard.press('ArrowRight');
  expect(await slider.getAttribute('aria-valuetext')).toBe('95 درصد');
  await page.keyboard.press('Home');
  await page.getByAltText('قطع صدا').waitFor();
});

test('a tap right after a quick drag counts', async () => {
  await open('settings');
  const slider = page.getByRole('slider', { name: 'میزان صدای بازیکنان' });
  await waitForRest(slider);
  const box = await slider.boundingBox();
  if (!box) throw new Error('There is no slider');
  const y = box.y + box.height / 2;
  // The drag stops at 80% of the width and not at the end, so the button still has room to raise
  // the value.
  await drawFinger(page, { x: box.x + box.width * 0.2, y }, { x: box.x + box.width * 0.8, y });
  const dragged = await slider.getAttribute('aria-valuenow');
  await page.getByRole('button', { name: 'زیاد کردن میزان صدای بازیکنان' }).tap();
  // If the tap were swallowed as part of the drag, the value would stay as the finger left it.
  await expect.poll(() => slider.getAttribute('aria-valuenow')).not.toBe(dragged);
});

test('a message is answered by a swipe, after which taps count at once, and scrolls with the finger', async () => {
  // Nobody serves the files of the messages.
  phone.expectedErrors.push(/404/);
  await open('messages');
  const list = page.getByTestId('messages');
  const report = page.getByRole('status');
  const scrolled = () => list.evaluate((element) => element.scrollTop);
  const place = await page.getByText('رضا و مینا هم هستن').first().boundingBox();
  const start = { x: 300, y: (place?.y ?? 0) + 10 };

  // 100 px to the left and 60 px up: a slanted swipe that must count as a reply and must not
  // scroll the list as well.
  await drawFinger(page, start, { x: 200, y: start.y - 60 });
  expect(await report.textContent()).toBe('reply 2');
  expect(await scrolled()).toBe(0);
  await page.getByRole('button', { name: 'فرستادن' }).tap();
  await dialog('اشتراک‌گذاری').waitFor();
  await page.keyboard.press('Escape');
  // The overlay must be gone first, or it would catch the next finger instead of the list.
  await page.locator('.dialog-overlay').waitFor({ state: 'detached' });

  // Now 200 px up and 10 px aside: this one scrolls, and the report must still name the earlier
  // reply.
  await drawFinger(page, { x: 300, y: 600 }, { x: 290, y: 400 });
  await expect.poll(scrolled).toBeGreaterThan(100);
  expect(await report.textContent()).toBe('reply 2');
});
