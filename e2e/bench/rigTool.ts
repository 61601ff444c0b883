// Measures how long the page of the character rig tool is busy when it skins and paints a body of 50,000 vertices:
//   npx tsx e2e/bench/rigTool.ts
// Needs the built client. Starts its own server and browser, and ends by itself.

import { ServerProcess } from '#server/serverProcess.ts';
import { launchBrowser, openPhone } from '../kit/browser.ts';
import { buildFineBody } from '../kit/fineBody.ts';

const [browser, server] = await Promise.all([launchBrowser(), ServerProcess.start()]);
const { page, close } = await openPhone(
  browser,
  `${server.url}/model-rig-auto/index.html?model=sample`,
  // Small, as the graphics are drawn by the processor.
  { viewport: { width: 1000, height: 600 }, deviceScaleFactor: 1, hasTouch: false, isMobile: false },
);
const buffer = await buildFineBody('pahlavan', 50_000);
const file = { name: 'fine.glb', mimeType: 'model/gltf-binary', buffer };
await page.locator('#glb-file-input').setInputFiles(file);
await page.getByText('fine.glb', { exact: true }).waitFor();

/** Milliseconds for which the page's listeners work on an event of the mouse. */
const measure = (selector: string, type: string, x = 0, y = 0) =>
  page.locator(selector).evaluate(
    (element, [eventType, clientX, clientY]) => {
      const place = { pointerId: 1, clientX, clientY, bubbles: true, cancelable: true };
      const start = performance.now();
      element.dispatchEvent(new PointerEvent(eventType, place));
      return Math.round(performance.now() - start);
    },
    [type, x, y] as const,
  );

console.log(`Automatic skin: ${await measure('#auto-skin-btn', 'click')} ms, wanted 1000 ms.`);
await page.locator('.bone-row', { hasText: 'Head' }).first().click();
await page.getByText('ابزار ویرایش وزن').click();
await page.getByRole('button', { name: 'قلم‌مو' }).click();
await page.getByRole('button', { name: 'کاهش' }).click();
const canvas = (await page.locator('#stage').boundingBox())!;
const x = canvas.x + canvas.width / 2;
const y = canvas.y + canvas.height * 0.3;
// The page captures the pointer, which must exist.
await page.mouse.move(x, y);
console.log(`First touch of a stroke: ${await measure('#stage', 'pointerdown', x, y)} ms, wanted 200 ms.`);
console.log(`A later one: ${await measure('#stage', 'pointermove', x + 30, y)} ms, wanted 50 ms.`);
await close();
await browser.close();
await server.close();
