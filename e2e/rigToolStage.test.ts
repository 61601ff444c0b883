/*
 * Works the 3D stage and the texture list of the rig tool with mouse and keyboard. To click a
 * joint, placeOf rebuilds the sample character and the camera in the test process and projects the
 * joint onto the stage; pickJoint then clicks that point until the page names the bone. The
 * scaling, the field of view and the camera positions here therefore have to match those of the
 * tool, or the clicks miss.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { Box3, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { buildSampleCharacter } from '../src/tools/rig-tool/loading/sampleCharacter.ts';
import { prepareArtistTool } from './kit/artistTool.ts';

const openTool = prepareArtistTool('model-rig-auto', 1100, 760);

/** Clicks a joint until its bone is selected: the view may still be on its way. */
async function pickJoint(page: Page, bone: string, { x, y }: { x: number; y: number }) {
  const selected = page.locator('#selected-bone-name');
  await expect
    .poll(async () => {
      await page.keyboard.press('Escape');
      await page.mouse.click(x, y);
      return selected.innerText();
    })
    .toBe(bone);
}

/** Where a joint of the sample character is seen from a camera. */
async function placeOf(page: Page, bone: string, cameraAt: [number, number, number]) {
  const { scene } = buildSampleCharacter();
  const size = new Box3().setFromObject(scene).getSize(new Vector3());
  // The longest side becomes 1.8 units: a figure 0.9 high is scaled by 2.
  scene.scale.setScalar(1.8 / Math.max(size.x, size.y, size.z));
  const box = new Box3().setFromObject(scene, true);
  // Takes the middle in x and z but the lowest point in y, so the figure stands on the ground at
  // the origin. The box has to be measured after the scaling.
  scene.position.sub(box.getCenter(new Vector3()).setY(box.min.y));
  scene.updateMatrixWorld(true);
  const { x, y, width, height } = (await page.locator('#stage').boundingBox())!;
  const camera = new PerspectiveCamera(45, width / height);
  camera.position.set(...cameraAt);
  camera.lookAt(0, 0.9, 0);
  // The camera is not part of the scene, so the update above does not reach it, and project needs
  // its current matrices.
  camera.updateMatrixWorld();
  const place = scene.getObjectByName(bone)!.getWorldPosition(new Vector3()).project(camera);
  // Projected coordinates run from -1 to 1 with y upwards, while the page counts y downwards. On a
  // stage 1000 wide and 600 high, (0, 0.5) becomes 500 from the left and 150 from the top.
  return { x: x + ((place.x + 1) / 2) * width, y: y + ((1 - place.y) / 2) * height };
}

const firstView: [number, number, number] = [2.2, 1.5, 3.2];
/**
 * About 3.93 units from the point looked at. The side view below is expected to keep this
 * distance.
 */
const distance = new Vector3(...firstView).distanceTo(new Vector3(0, 0.9, 0));

test('an artist picks, turns and resets bones, and changes the view', async () => {
  const { page, close } = await openTool('?model=sample');
  const selected = page.locator('#selected-bone-name');
  const angles = () => page.locator('[id^=rot-][id$=-val]').allInnerTexts();
  await page.locator('#model-status').getByText('sample_gta_character').waitFor();
  expect(await page.locator('#bone-count').innerText()).toBe('25');

  const arm = await placeOf(page, 'L UpperArm', firstView);
  await pickJoint(page, 'L UpperArm', arm);
  expect(await page.locator('.bone-row.selected').innerText()).toContain('L UpperArm');

  const x = page.locator('#rot-x');
  await x.fill('30');
  expect(await angles()).toEqual(['30°', '0°', '0°']);
  await page.getByRole('button', { name: 'ریست این استخوان' }).click();
  expect(await angles()).toEqual(['0°', '0°', '0°']);

  // Beside the joint lies a ring of the gizmo.
  await page.mouse.move(arm.x + 20, arm.y);
  await page.mouse.down();
  // Intermediate steps make this a drag with several moves instead of one jump.
  await page.mouse.move(arm.x + 60, arm.y + 30, { steps: 5 });
  await page.mouse.up();
  expect(await angles()).not.toEqual(['0°', '0°', '0°']);
  expect(await selected.innerText()).toBe('L UpperArm');
  await page.getByRole('button', { name: 'ریست این استخوان' }).click();

  const { x: left, y: top, height } = (await page.locator('#stage').boundingBox())!;
  // A corner of the stage that the figure must not reach, since a click here has to clear the
  // selection.
  const empty = { x: left + 40, y: top + height - 40 };
  // Escape pressed inside a text field must leave the selected bone alone.
  await page.getByLabel('آدرس فایل GLB').press('Escape');
  expect(await selected.innerText()).toBe('L UpperArm');
  await page.mouse.click(empty.x, empty.y);
  expect(await selected.innerText()).toBe('—');

  await page.keyboard.down('Alt');
  await page.mouse.move(empty.x, empty.y);
  await page.mouse.down();
  await page.mouse.move(empty.x + 47, empty.y);
  await page.mouse.move(empty.x + 48, empty.y);
  await page.mouse.up();
  await page.keyboard.up('Alt');
  // After the drag with Alt the camera is expected exactly on the negative x axis, level with the
  // point it looks at. Were the view a little off, the joint would not be found at the computed
  // place.
  const spine = await placeOf(page, 'Spine', [-distance, 0.9, 0]);
  await pickJoint(page, 'Spine', spine);

  await page.mouse.click(empty.x, empty.y);
  await page.keyboard.press('o');
  expect(await page.getByLabel('Orthographic').isChecked()).toBe(true);
  // What lies at the distance of the middle stays where it was.
  await pickJoint(page, 'Spine', spine);
  await close();
});

test('a texture of a game character is downloaded, replaced and animated', async () => {
  const { page, close } = await openTool();
  const row = page.locator('.texture-row');
  await row.first().waitFor();
  expect(await page.locator('#texture-count').innerText()).toBe('۱');
  const download = async () => {
    // Waiting starts before the click, so a quick download is not missed.
    const started = page.waitForEvent('download');
    await row.getByRole('button', { name: 'دانلود' }).click();
    const file = await started;
    return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
  };
  const stored = await download();
  expect(stored.name).toBe('texture-1.jpg');
  expect(stored.bytes.subarray(0, 3)).toEqual(Buffer.from([0xff, 0xd8, 0xff]));

  const choose = row.locator('input[type=file]');
  // Text under the name of a picture is refused, and the download afterwards must still give the
  // old bytes.
  await choose.setInputFiles({ name: 'notes.png', mimeType: 'image/png', buffer: Buffer.from('no picture') });
  await page.getByText('تصویر تکسچر قابل بارگذاری نبود.').waitFor();
  expect((await download()).bytes).toEqual(stored.bytes);

  // The bytes are the JPEG from before under a new name. Getting both back unchanged shows that
  // the chosen file is kept as it is, not encoded again.
  await choose.setInputFiles({ name: 'skin.png', mimeType: 'image/jpeg', buffer: stored.bytes });
  await page.getByText('تکسچر جایگزین شد.').waitFor();
  expect(await download()).toEqual({ name: 'skin.png', bytes: stored.bytes });

  // The labels contain the name of the texture, so they can be found under skin.png once the
  // replacement is done.
  await page.getByLabel('انیمیشن تکسچر: skin.png').selectOption({ label: 'موج آب' });
  await page.getByLabel('رو به دوربین: skin.png').check();
  await close();
});
