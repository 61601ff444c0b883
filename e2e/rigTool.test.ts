/*
 * Checks how the rigging page loads and saves models, mainly through its status line and bone
 * count. One test takes a sample through export and back in, one feeds it broken files, and one
 * loads a model from another host whose scripts must stay blocked. The models are built in memory
 * as glTF with their data inside, so no model files are needed beside the test.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { prepareArtistTool } from './kit/artistTool.ts';

const openTool = prepareArtistTool('model-rig-auto', 1200, 800);

/** A triangle whose first corner hangs on a joint that its skin does not have. */
function modelWithoutJoint(): string {
  // Nine numbers for the three corners, then four weights for each corner, with the full weight on
  // the first of its joints.
  const floats = new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0]);
  // Four joint numbers for each corner, one byte each. The very first is 9, while the skin below
  // lists a single joint, so only 0 would be valid.
  const bytes = Buffer.concat([Buffer.from(floats.buffer), Buffer.from([9, ...Array(11).fill(0)])]);
  // Where each part begins, and the end: 9 floats take 36 bytes, 12 floats take 48 and the joints
  // 12, which makes 96.
  const views = [0, 36, 84, 96];
  return JSON.stringify({
    asset: { version: '2.0' },
    buffers: [{ uri: `data:;base64,${bytes.toString('base64')}`, byteLength: bytes.length }],
    bufferViews: [0, 1, 2].map((i) => ({
      buffer: 0,
      byteOffset: views[i],
      byteLength: views[i + 1]! - views[i]!,
    })),
    accessors: [
      { bufferView: 0, componentType: 5126, count: 3, type: 'VEC3' },
      { bufferView: 1, componentType: 5126, count: 3, type: 'VEC4' },
      { bufferView: 2, componentType: 5121, count: 3, type: 'VEC4' },
    ],
    meshes: [{ primitives: [{ attributes: { POSITION: 0, WEIGHTS_0: 1, JOINTS_0: 2 } }] }],
    skins: [{ joints: [1] }],
    nodes: [{ mesh: 0, skin: 0 }, { name: 'pelvis' }],
    scenes: [{ nodes: [0, 1] }],
  });
}

const statusOf = (page: Page) => page.locator('#model-status').innerText();

test('an artist skins a model, downloads it with motions and opens the download', async () => {
  const { page, close } = await openTool('?model=sample');
  await expect.poll(() => statusOf(page)).toContain('اسکین خودکار (تقریبی) فعال است');

  await page.locator('#export-bake').check();
  // The wait starts before the click, so that a quick download is not missed.
  const saved = page.waitForEvent('download');
  await page.locator('#export-glb-btn').click();
  const download = await saved;
  expect(download.suggestedFilename()).toBe('sample_gta_character_rigged.glb');
  // The new name lets the status line tell the reopened file from the sample.
  const file = {
    name: 'again.glb',
    mimeType: 'model/gltf-binary',
    buffer: await readFile(await download.path()),
  };
  await page.locator('#glb-file-input').setInputFiles(file);
  await expect.poll(() => statusOf(page)).toContain('again.glb');
  const status = await statusOf(page);
  expect(status).toContain('انیمیشن داخلی: 4');
  expect(status).toContain('SkinnedMesh یافت شد (1 مش)');
  await close();
});

test('a file that is no model is refused, and the shown model stays', async () => {
  const { page, close, expectedErrors } = await openTool('?model=sample');
  expectedErrors.push(/GLB|اسکلت فایل/);
  await expect.poll(() => page.locator('#bone-count').innerText()).toBe('25');
  // Each entry has a name, the content and a part of the expected message. The header of cut.glb
  // promises 255 bytes but only 16 are there; old.glb has its right length of 16, so only its
  // version 1 can be refused.
  const broken = [
    ['letter.glb', 'Dear Sir', 'این فایل GLB یا glTF نیست.'],
    ['cut.glb', 'glTF\x02\0\0\0\xff\0\0\0\0\0\0\0', 'ناقص'],
    ['old.glb', 'glTF\x01\0\0\0\x10\0\0\0\0\0\0\0', 'نسخه‌ی ۲'],
    ['parts.gltf', '{"asset":{"version":"2.0"},"buffers":[{"uri":"parts.bin"}]}', 'parts.bin'],
    ['joints.gltf', modelWithoutJoint(), 'به استخوان‌هایی وصل است که در اسکلت فایل نیستند'],
  ] as const;
  for (const [name, bytes, reason] of broken) {
    // In latin1 each character becomes one byte; as UTF-8 the \xff would become two and shift the
    // header.
    const file = { name, mimeType: 'model/gltf-binary', buffer: Buffer.from(bytes, 'latin1') };
    await page.locator('#glb-file-input').setInputFiles(file);
    await expect.poll(() => statusOf(page)).toContain(reason);
    // Checked after every refusal: the sample with its 25 bones must still be loaded.
    expect(await page.locator('#bone-count').innerText()).toBe('25');
  }
  // A built site cannot write the game's files.
  await page.locator('#game-character').selectOption('fireman');
  await expect.poll(() => statusOf(page)).toContain('SkinnedMesh یافت شد');
  await expect.poll(() => page.locator('#save-game-file-state').innerText()).toContain('فقط در اجرای محلی');
  expect(await page.locator('#save-game-file-btn').isDisabled()).toBe(true);
  await close();
});

test('a model of another host is opened, but no script from there', async () => {
  const { page, close, expectedErrors } = await openTool('?model=sample');
  expectedErrors.push(/Content Security Policy/);
  const triangle = Buffer.from(new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0]).buffer).toString('base64');
  const model = {
    asset: { version: '2.0' },
    buffers: [{ uri: `data:;base64,${triangle}`, byteLength: 36 }],
    bufferViews: [{ buffer: 0, byteLength: 36 }],
    accessors: [{ bufferView: 0, componentType: 5126, count: 3, type: 'VEC3' }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    nodes: [{ mesh: 0 }],
    scenes: [{ nodes: [0] }],
  };
  // The host does not exist, so the test answers for it. Without the CORS header the browser would
  // keep the answer from the page.
  await page.route('https://artist.example/**', (route) =>
    route.fulfill({ json: model, headers: { 'Access-Control-Allow-Origin': '*' } }),
  );
  await page.locator('#glb-url-input').fill('https://artist.example/triangle.gltf');
  await page.locator('#load-url-btn').click();
  await expect.poll(() => statusOf(page)).toContain('triangle.gltf');
  expect(await statusOf(page)).not.toContain('خطا');

  const refused = page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        // The listener is in place before the script is added. Whichever comes first settles the
        // promise, so a script that is let through gives 'loaded' and fails the check.
        addEventListener('securitypolicyviolation', ({ effectiveDirective }) => resolve(effectiveDirective));
        const script = document.createElement('script');
        script.src = 'https://artist.example/script.js';
        script.onload = () => resolve('loaded');
        document.head.append(script);
      }),
  );
  expect(await refused).toBe('script-src-elem');
  await close();
});
