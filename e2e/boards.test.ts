/*
 * Opens scenes of a gallery on a phone and checks how boards load, free their resources and report
 * touches, and how a seat reacts to a finger. The helpers work on the shared `page`, so
 * `openPhone` has to run before them. The tests of the two kinds of board get a new phone each,
 * while the touch tests share one phone and one board. What those read of the presses is removed
 * at once, so that it doesn't show up in the next test.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { Phone } from './kit/browser.ts';
import { prepareGallery } from './kit/gallery.ts';
import { countResources, readResources } from './kit/resources.ts';
import { serveTestModel } from './kit/testModel.ts';

let phone: Phone;
let page: Page;

const gallery = prepareGallery();

async function openPhone() {
  phone = await gallery.openPhone();
  page = phone.page;
}
const closePhone = () => phone.close();

const open = (scene: string, query?: string) => page.goto(gallery.addressOf(scene, query));
/**
 * The model and the counting have to be set up before the scene opens, because an init script
 * doesn't reach a page that is already loaded.
 */
const openBoards = async (query = '') => {
  await serveTestModel(page);
  await page.addInitScript(countResources);
  await open('boards', query);
  await page.getByRole('status').waitFor();
};
/**
 * Without `exact`, a name would also match buttons that merely contain it.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Matches part of the text, so 'ready' also accepts 'optimized ready'.
 */
const waitForStatus = (text: string) => page.getByRole('status').getByText(text).waitFor();

describe.each(['flat', 'solid'])('a %s board', (board) => {
  beforeEach(openPhone);
  afterEach(closePhone);

  test('on a slow device steps its quality down and is ready', async () => {
    await openBoards('?slow');
    await press(board);
    // Seeing the high quality load first proves that the board stepped down and didn't start at
    // the lower one.
    await waitForStatus('high loading');
    await waitForStatus('optimized ready');
  });

  test('leaves nothing behind', async () => {
    await openBoards();
    // Read before any board is shown: the number of contexts has to come back to this after each
    // one.
    const empty = await readResources(page);
    const showAndLeave = async () => {
      await press(board);
      await waitForStatus('ready');
      await press('none');
      // Polled, because the resources may be freed a little after the board has left the page.
      await expect.poll(() => readResources(page)).toMatchObject({ canvases: 0, contexts: empty.contexts });
    };
    await showAndLeave();
    // The comparison starts after the first board, so what is loaded once and then kept doesn't
    // count as a leak.
    const afterFirst = await readResources(page);
    expect(afterFirst.sounds).toBe(0);
    // Measuring takes more than a second, so only the first and the last board do it.
    await page.getByLabel('measure').uncheck();
    // Eight boards here and one more below make ten with the first. A single object left behind by
    // each would add up to nine.
    for (let round = 1; round < 9; round += 1) await showAndLeave();
    // Back on for the last board, so that its figures can be compared with those of the first.
    await page.getByLabel('measure').check();
    await showAndLeave();
    await expect.poll(() => readResources(page)).toEqual(afterFirst);
  });
});

describe('a flat board hears', () => {
  /** The presses that the board has reported since the last call. */
  const readPresses = () =>
    page.evaluate(() => (window as unknown as { presses: string[] }).presses.splice(0));
  let left: number;
  let top: number;

  beforeAll(async () => {
    await openPhone();
    await openBoards();
    await page.evaluate(() => {
      const presses: unknown[] = [];
      window.addEventListener('board-press', (event) => presses.push((event as CustomEvent).detail));
      // The window gets the same array that the listener fills. `splice` empties it in place, so
      // later presses still arrive in it.
      Object.assign(window, { presses });
    });
    await press('flat');
    await waitForStatus('ready');
    const box = await page.locator('canvas').boundingBox();
    if (!box) throw new Error('There is no board');
    // The corner of the board; adding it turns the board's own coordinates, in which presses are
    // reported, into those of the page.
    left = box.x;
    top = box.y;
  });
  afterAll(closePhone);

  test('nothing of a tap that closes a menu over it', async () => {
    await press('menu');
    await page.touchscreen.tap(left + 50, top + 200);
    await page.getByRole('menu').waitFor({ state: 'detached' });
    // A second tap proves that the board does listen: its two events have to be the first ones
    // reported, with none from the tap that closed the menu.
    await page.touchscreen.tap(left + 60, top + 70);
    await expect.poll(readPresses).toEqual(['down 60,70', 'up 60,70']);
  });

  test('a mouse that is let go beside it', async () => {
    await page.mouse.move(left + 50, top + 60);
    await page.mouse.down();
    await page.mouse.move(left + 300, top + 60, { steps: 3 });
    await page.mouse.up();
    // The release counts although it is outside the board, or the board would believe that the
    // button is still down.
    expect(await readPresses()).toEqual(['down 50,60', 'up 300,60']);
    // The other way round: a press that starts beside the board and ends over it is not the
    // board's.
    await page.mouse.down();
    await page.mouse.move(left + 50, top + 60, { steps: 3 });
    await page.mouse.up();
    expect(await readPresses()).toEqual([]);
  });

  test('each of two fingers, also one that ends beside it', async () => {
    const devtools = await page.context().newCDPSession(page);
    // The place in the list becomes the finger's id, so the first finger is repeated in the later
    // calls to keep id 0 while the second gets 1.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [x: number, y: number][]) =>
      devtools.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: points.map(([x, y], id) => ({ x: left + x, y: top + y, id })),
      });
    await touch('touchStart', [40, 50]);
    await touch('touchStart', [40, 50], [120, 130]);
    await touch('touchMove', [40, 50], [300, 130]);
    await touch('touchEnd', [40, 50]);
    await touch('touchEnd');
    expect(await readPresses()).toEqual(['down 40,50', 'down 120,130', 'up 40,50', 'up 300,130']);
    // A normal tap afterwards shows that no finger is still taken as down.
    await page.touchscreen.tap(left + 60, top + 70);
    expect(await readPresses()).toEqual(['down 60,70', 'up 60,70']);
  });
});

/**
 * Sends the touch events itself, because a tap lifts the finger at once. It touches the middle: a
 * box at x 20 with a width of 100 is touched at 70.
 */
async function holdFinger(target: Locator, ms: number) {
  const box = await target.boundingBox();
  if (!box) throw new Error('Nothing to touch');
  const touchPoints = [{ x: box.x + box.width / 2, y: box.y + box.height / 2 }];
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await page.waitForTimeout(ms);
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test.each([470, 900])('a seat held for %d ms opens the menu of the owner, a tap the profile', async (ms) => {
  await openPhone();
  await open('seats');
  const seat = page.getByRole('button', { name: 'نگار' });
  await holdFinger(seat, ms);
  // Lifting the finger must not also count as a tap; the wait gives a wrongly opened profile time
  // to appear.
  await page.waitForTimeout(500);
  expect(await page.getByRole('dialog').count()).toBe(0);
  await page.getByRole('menuitem', { name: 'ترک اتاق' }).tap();
  expect(await page.getByTestId('chosen').textContent()).toBe('left');
  // The same seat then answers a short tap with the profile, so the hold has not left it waiting
  // for something.
  await seat.tap();
  await page.getByRole('dialog', { name: 'Profile' }).waitFor();
  await closePhone();
});
