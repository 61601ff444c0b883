/*
 * Compares screenshots of the stage to see whether motions and display options of the rigging page
 * have a visible effect. Pictures are compared as exact base64 text, so a single changed pixel
 * makes them differ, and equality means that everything is back as it was. openTool therefore
 * returns only when the clips are listed and loading has ended.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { prepareArtistTool } from './kit/artistTool.ts';
import { triangleModel } from './kit/testModel.ts';

const openPage = prepareArtistTool('model-rig-auto', 900, 450);

async function openTool(query = '') {
  const phone = await openPage(query);
  await phone.page.getByRole('button', { name: 'ArenaWalk' }).waitFor();
  await phone.page.locator('#loading').waitFor({ state: 'hidden' });
  return phone;
}

/** What the stage shows, without the texts over it. */
const pictureOf = async (page: Page) =>
  (await page.locator('#stage').screenshot({ style: '#hud, #bone-labels { visibility: hidden }' })).toString(
    'base64',
  );

const expectState = (page: Page, state: string) =>
  page.getByText(`حالت: ${state}`, { exact: true }).waitFor();

test("test motions and the game's clips move a character, and a foreign model shows them on the default one", async () => {
  const { page, close } = await openTool();
  await expectState(page, 'reset');
  const walk = page.getByRole('button', { name: 'راه رفتن' });
  const clip = page.getByRole('button', { name: 'ArenaWalk' });
  await walk.click();
  await expectState(page, 'راه رفتن');
  // Taken while the walk is running; a later picture that differs proves that the character moves.
  const before = await pictureOf(page);
  await expect.poll(async () => (await pictureOf(page)) !== before).toBe(true);

  await clip.click();
  await expectState(page, 'ArenaWalk');
  expect(await clip.getAttribute('aria-pressed')).toBe('true');
  expect(await walk.getAttribute('class')).not.toContain('active');
  await page.getByLabel('کاراکتر بازی').selectOption('fireman');
  await page.locator('#loading').waitFor({ state: 'hidden' });
  // A change of character keeps the running clip, and further down a change after the reset stays
  // at rest.
  await expectState(page, 'ArenaWalk');
  await page.getByRole('button', { name: 'توقف و ریست' }).click();
  await expectState(page, 'ایستا');
  expect(await clip.getAttribute('aria-pressed')).toBe('false');
  await page.getByLabel('کاراکتر بازی').selectOption({ label: 'ملوان' });
  await page.locator('#model-status').getByText('ملوان').waitFor();
  await expectState(page, 'ایستا');

  const file = { name: 'triangle.glb', mimeType: 'model/gltf-binary', buffer: triangleModel() };
  await page.locator('#glb-file-input').setInputFiles(file);
  await page.locator('#model-status').getByText('triangle.glb').waitFor();
  // The picture to return to: the clip replaces the triangle by the default character, and the
  // reset must bring back exactly this.
  const triangle = await pictureOf(page);
  expect(await walk.isDisabled()).toBe(true);
  await clip.click();
  const hint = page.getByText('انیمیشن روی کاراکتر پیش‌فرض پخش می‌شود.');
  await hint.waitFor();
  await expect.poll(async () => (await pictureOf(page)) !== triangle).toBe(true);
  await page.getByRole('button', { name: 'توقف و ریست' }).click();
  await hint.waitFor({ state: 'hidden' });
  await expect.poll(() => pictureOf(page)).toBe(triangle);
  await close();
});

test('every display option changes the picture, and switched off it leaves no trace', async () => {
  const { page, close } = await openTool('?model=sample');
  // Selected before the first picture, so that the selection is the same in all that are compared.
  await page.locator('.bone-row', { hasText: 'L UpperArm' }).click();
  const plain = await pictureOf(page);
  const options = [
    'مش شفاف (X-Ray)',
    'وایرفریم',
    'نمایش گرید',
    'Weight Paint',
    'موج آب شماره‌دار (X-Ray)',
    'نمایش استخوان‌ها',
    'نمایش مش',
  ].map((name) => page.getByLabel(name, { exact: true }));
  // The options add up, so each picture is compared with the one before it and not with the plain
  // one. Hiding the mesh comes last, since the options that change its look could not be seen
  // without it.
  let shown = plain;
  for (const option of options) {
    await option.click();
    const message = `after a click on ${option}`;
    await expect.poll(async () => (await pictureOf(page)) !== shown, { message }).toBe(true);
    shown = await pictureOf(page);
  }
  // A second click on each undoes the first, whether the option was on or off at the start.
  for (const option of options) await option.click();
  await expect.poll(async () => (await pictureOf(page)) === plain).toBe(true);

  await page.getByLabel('نام استخوان‌ها', { exact: true }).click();
  await page.locator('.bone-label', { hasText: 'L ForeArm' }).waitFor();
  expect(await page.locator('.bone-label', { hasText: 'Pelvis' }).isVisible()).toBe(false);
  // The labels belong to the bones: hiding these removes them, although the option for names stays
  // on.
  await page.getByLabel('نمایش استخوان‌ها', { exact: true }).click();
  await page.locator('.bone-label').first().waitFor({ state: 'detached' });
  await close();
});
