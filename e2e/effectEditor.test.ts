/*
 * Works through the effect viewer as an artist would: drags a layer on the canvas, undoes that,
 * sets a keyframe, downloads the file and imports it again. The downloaded text is checked with
 * the same parser and pose evaluation that the board kit exports. That text is then the input of
 * the import half, so the steps can't change places.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { evaluateLayerPose } from '#board-kit/effects/layerPose.ts';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import { prepareArtistTool } from './kit/artistTool.ts';

const openEditor = prepareArtistTool('effect-viewer', 1280, 800);

test('an artist changes the explosion, saves it and opens the file again', async () => {
  const { page, close } = await openEditor();
  const position = page.getByLabel('موقعیت X', { exact: true });
  const canvas = page.locator('canvas');

  // Counts the tries across polls, since the callback runs anew each time and only the first may
  // skip the reload.
  let attempts = 0;
  await expect
    .poll(async () => {
      // A drag before the gizmo is ready moves the camera, so each further attempt starts anew.
      if (attempts > 0) await page.reload();
      attempts += 1;
      // Chosen in every attempt, as a reload may have reset the fields.
      await page.getByLabel('محیط افکت').selectOption('2d');
      await page.getByLabel('زمان پخش').fill('200');
      // Until it is laid out, a canvas is 300 pixels wide.
      await expect.poll(async () => (await canvas.boundingBox())?.width).toBeGreaterThan(300);
      const box = (await canvas.boundingBox())!;
      const middle = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
      // Takes hold 60 pixels right of the middle and pulls 100 pixels further right, so only X
      // should grow.
      await page.mouse.move(middle.x + 60, middle.y);
      await page.mouse.down();
      await page.mouse.move(middle.x + 160, middle.y, { steps: 5 });
      await page.mouse.up();
      return Number(await position.inputValue());
    })
    .toBeGreaterThan(0.2);
  await page.getByText('تغییر ثبت نشده').waitFor();
  await page.keyboard.press('Control+z');
  // Back at exactly 0, which shows that one undo takes back the whole drag and not just its last
  // step.
  await expect.poll(() => position.inputValue()).toBe('0');

  await position.fill('0.75');
  await position.press('Enter');
  await page.getByRole('button', { name: 'ثبت کیفریم', exact: true }).click();
  // The wait begins before the click, as a download that starts earlier would be missed.
  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: 'خروجی JSON' }).click();
  const download = await saved;
  expect(download.suggestedFilename()).toBe('bomb-explosion.json');
  const text = await readFile(await download.path(), 'utf8');
  const effect = parseEffectDocument(text);
  // The keyframe was set with the playback time at 200, so the pose at 200 must give the typed
  // 0.75 without any blending.
  expect(evaluateLayerPose(effect.layers[0]!, 200).x).toBe(0.75);

  const choose = page.getByLabel('ورود JSON');
  const effects = page.getByLabel('انتخاب افکت');
  const toFile = (content: string) => ({
    name: 'effect.json',
    mimeType: 'application/json',
    buffer: Buffer.from(content),
  });
  await choose.setInputFiles(toFile(text));
  await expect.poll(() => effects.inputValue()).toBe('imported-1');
  // Valid JSON but not an effect, so the refusal comes from the check of the structure and not
  // from the JSON parser.
  await choose.setInputFiles(toFile('{"asset": {"version": "2.0"}}'));
  await page.getByRole('alert').getByText('ساختار فایل افکت معتبر نیست.').waitFor();
  // A refused file leaves the earlier import selected.
  expect(await effects.inputValue()).toBe('imported-1');
  await close();
});
