import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBrowser, openPhone, TestServer } from './kit/browser.ts';
import { buildFineBody } from './kit/fineBody.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), TestServer.start()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** Small, as the graphics are drawn by the processor. */
const desktop = {
  viewport: { width: 1000, height: 600 },
  deviceScaleFactor: 1,
  hasTouch: false,
  isMobile: false,
};

/** Sends an event of the mouse to an element; returns how long the page's listeners work on it, in milliseconds. */
const send = (page: Page, selector: string, type: string, x = 0, y = 0) =>
  page.evaluate(
    ([selector, type, clientX, clientY]) => {
      const event = new PointerEvent(type, {
        pointerId: 1,
        clientX,
        clientY,
        bubbles: true,
        cancelable: true,
      });
      const start = performance.now();
      document.querySelector(selector)!.dispatchEvent(event);
      return performance.now() - start;
    },
    [selector, type, x, y] as const,
  );

test('a fine body is skinned and its weights are painted without a wait', async () => {
  const { page, close } = await openPhone(
    browser,
    `${server.address}/model-rig-auto/index.html?model=sample`,
    desktop,
  );
  const buffer = await buildFineBody('pahlavan', 50_000);
  await page
    .locator('#glb-file-input')
    .setInputFiles({ name: 'fine.glb', mimeType: 'model/gltf-binary', buffer });
  await page.getByText('fine.glb', { exact: true }).waitFor();
  await page.getByText('فعال — 1 مش با وزن‌های تقریبی جایگزین شد.').waitFor();
  const status = page.locator('#vertex-edit-status');
  const undo = page.getByRole('button', { name: 'برگرداندن تغییر قبلی' });
  const times: Record<string, number> = {};

  times.skin = await send(page, '#auto-skin-btn', 'click');

  await page.locator('#bone-tree').getByText('Head', { exact: false }).first().click();
  await page.getByText('ابزار ویرایش وزن').click();
  await page.getByRole('button', { name: 'قلم‌مو' }).click();
  await page.getByRole('button', { name: 'کاهش' }).click();
  const canvas = (await page.locator('#stage').boundingBox())!;
  const [x, y] = [canvas.x + canvas.width / 2, canvas.y + canvas.height * 0.3];
  const painted = async () => Number(/\d+/.exec((await status.textContent())!)![0]);
  // The page asks the browser for the pointer, which must exist.
  await page.mouse.move(x, y);
  times.touch = await send(page, '#stage', 'pointerdown', x, y);
  const first = await painted();
  expect(first).toBeGreaterThan(20);
  times.stroke = await send(page, '#stage', 'pointermove', x + 30, y);
  const all = await painted();
  expect(all).toBeGreaterThan(first);
  // On the way back every vertex has had its change.
  await send(page, '#stage', 'pointermove', x, y);
  expect(await painted()).toBe(all);
  times.end = await send(page, '#stage', 'pointerup', x, y);
  await status.getByText(`قلم‌مو: وزن ${all} رأس تغییر کرد.`).waitFor();
  await undo.click();
  await status.getByText(`تغییر ${all} رأس برگردانده شد.`).waitFor();
  expect(await undo.isDisabled()).toBe(true);

  console.log('Milliseconds for a body of 50,000 vertices:', times);
  // An idle machine needs a fraction of it.
  expect(times.skin).toBeLessThan(5000);
  expect(times.touch).toBeLessThan(2000);
  expect(times.stroke).toBeLessThan(1000);

  // A click after edits whose meshes are gone: nothing to take back.
  await page.mouse.click(x, y);
  await page.getByRole('button', { name: 'بازگشت به اصلی' }).click();
  await undo.click();
  expect(await undo.isDisabled()).toBe(true);
  await close();
}, 240_000);
