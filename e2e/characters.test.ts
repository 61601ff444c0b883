/*
 * Measures what a crowd of 3D characters costs to draw, and whether showing and hiding it leaks
 * graphics memory. The tests share one page of the gallery, whose pressed buttons say what is
 * shown, and each test begins with all of them released.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Phone } from './kit/browser.ts';
import { prepareGallery } from './kit/gallery.ts';
import { countResources, readResources } from './kit/resources.ts';

let phone: Phone;
let page: Page;

const gallery = prepareGallery();

beforeAll(async () => {
  // Pixels do not count here, and the software renderer is slow.
  phone = await gallery.openPhone('about:blank', { deviceScaleFactor: 1 });
  page = phone.page;
  // The counter has to be installed before the page loads, or it would miss what the page creates
  // first.
  await page.addInitScript(countResources);
  await page.goto(gallery.addressOf('crowd'));
});
afterAll(() => phone?.close());
beforeEach(async () => {
  // Each test begins without people and scene.
  const shown = page.getByRole('button', { pressed: true });
  // A click releases the button, which then drops out of the locator, so the first match is a new
  // one in each round.
  while ((await shown.count()) > 0) await shown.first().click();
});

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const readCosts = async () => {
  const output = page.getByRole('status').getByText('triangles');
  await output.waitFor();
  return JSON.parse(await output.innerText());
};

test('eight dressed characters are light enough for a phone', async () => {
  await press('scene');
  await press('people');
  const { triangles, calls, textureMegabytes, dressing } = await readCosts();
  expect(triangles).toBeLessThanOrEqual(120_000);
  expect(calls).toBeLessThanOrEqual(60);
  expect(textureMegabytes).toBeLessThanOrEqual(32);
  // The last entry is held against the second: if that is 40, the last has to stay below 80.
  expect(dressing).toHaveLength(8);
  // Tolerance for other programs that run at the same time.
  expect(dressing[7]).toBeLessThan(dressing[1] * 1.5 + 20);
});

test.each(['people', 'scene'])(
  '%s that come and go ten times leave nothing on the graphics card',
  async (what) => {
    await press(what === 'people' ? 'scene' : 'people');
    const showAndLeave = async () => {
      await press(what);
      // The costs appear once something is drawn, so nothing is hidden before it was really shown.
      await readCosts();
      await press(what);
      await page.waitForTimeout(100);
    };
    // What is loaded once and then kept is no leak, so the first round comes before the
    // measurement.
    await showAndLeave();
    const settled = async () => {
      await page.waitForTimeout(1000);
      return readResources(page);
    };
    const afterFirst = await settled();
    // Rounds 1 to 9 follow the first one, which makes ten.
    for (let round = 1; round < 10; round += 1) await showAndLeave();
    await expect.poll(settled).toEqual(afterFirst);
  },
);
