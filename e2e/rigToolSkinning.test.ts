/*
 * Puts a generated body through the rig tool in a browser: the tool gives it weights, a brush
 * lowers those of the Head bone, and undo brings them back. The counts come from the status line
 * and are compared with the messages that follow. The steps build on one another, so a changed
 * step affects those after it.
 */
import { expect, test } from 'vitest';
import { prepareArtistTool } from './kit/artistTool.ts';
import { buildFineBody } from './kit/fineBody.ts';

const openTool = prepareArtistTool('model-rig-auto', 1000, 600);

test('an unskinned body is skinned, its weights are painted, and each stroke can be taken back', async () => {
  const { page, close } = await openTool('?model=sample');
  const buffer = await buildFineBody('pahlavan', 5000);
  await page
    .locator('#glb-file-input')
    .setInputFiles({ name: 'body.glb', mimeType: 'model/gltf-binary', buffer });
  await page.getByText('body.glb', { exact: true }).waitFor();
  await page.getByText('فعال — 1 مش با وزن‌های تقریبی جایگزین شد.').waitFor();

  await page.locator('.bone-row', { hasText: 'Head' }).first().click();
  await page.getByText('ابزار ویرایش وزن').click();
  await page.getByRole('button', { name: 'قلم‌مو' }).click();
  await page.getByRole('button', { name: 'کاهش' }).click();
  const status = page.locator('#vertex-edit-status');
  const undo = page.getByRole('button', { name: 'برگرداندن تغییر قبلی' });
  const canvas = (await page.locator('#stage').boundingBox())!;
  const [x, y] = [canvas.x + canvas.width / 2, canvas.y + canvas.height * 0.3];
  // The first run of Latin digits in the status is the count. A status without one gives 0, so
  // polling can begin before the stroke has shown.
  const painted = async () => Number(/\d+/.exec(await status.innerText())?.[0] ?? 0);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await expect.poll(painted).toBeGreaterThan(5);
  const first = await painted();
  await page.mouse.move(x + 30, y);
  await expect.poll(painted).toBeGreaterThan(first);
  const all = await painted();
  // On the way back every vertex has had its change.
  await page.mouse.move(x, y);
  await page.mouse.up();
  await status.getByText(`قلم‌مو: وزن ${all} رأس تغییر کرد.`).waitFor();
  await undo.click();
  await status.getByText(`تغییر ${all} رأس برگردانده شد.`).waitFor();
  expect(await undo.isDisabled()).toBe(true);

  // The changed meshes are gone: there is nothing to take back.
  await page.mouse.click(x, y);
  // No number is expected, as this click just has to leave a change that the reset then makes
  // void.
  await status.getByText('قلم‌مو: وزن').waitFor();
  await page.getByRole('button', { name: 'بازگشت به اصلی' }).click();
  await undo.click();
  expect(await undo.isDisabled()).toBe(true);

  // Another model would take the work away, and so would leaving the page.
  const asked: string[] = [];
  // With a listener in place a dialog stays open until it is answered. Dismissing it keeps the
  // model in the first case and the page in the second.
  page.on('dialog', (question) => {
    asked.push(question.type());
    void question.dismiss();
  });
  await page.getByLabel('کاراکتر بازی').selectOption('fireman');
  // With this option the call does not wait for the page to close, so the questions are polled
  // for.
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => asked).toEqual(['confirm', 'beforeunload']);
  await page.getByText('body.glb', { exact: true }).waitFor();
  await close();
});
