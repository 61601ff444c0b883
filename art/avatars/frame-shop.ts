/**
 * Shop pictures of the avatar frames: the frame as the app renders it, around the default face.
 *
 *   npx tsx art/avatars/frame-shop.ts
 */
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import sharp from 'sharp';
import { launchBrowser } from '../../e2e/kit/browser.ts';
import { blender } from '../studio/blender.ts';
import { write } from '../studio/finish.ts';

const root = resolve(import.meta.dirname, '../..');
const size = 640;
const renders = `${root}/art/sheets/renders`;
/** The app shows the avatar at four fifths of the frame's width. */
const inner = { size: Math.round(size * 0.8), corner: 0.18 };

async function drawingOf(frame: string): Promise<string> {
  const archive = unzipSync(await readFile(`${root}/src/assets/avatars/frame-${frame}.lottie`));
  const name = Object.keys(archive).find((entry) => /^(a|animations)\/.+\.json$/.test(entry));
  const drawing = name && archive[name];
  if (!drawing) throw new Error(`frame-${frame}.lottie holds no animation`);
  return strFromU8(drawing);
}

async function avatar(): Promise<Buffer> {
  const { size: side, corner } = inner;
  const mask = `<svg width="${side}" height="${side}"><rect width="100%" height="100%" rx="${side * corner}"/></svg>`;
  return sharp(`${renders}/face-default.png`)
    .resize(side, side)
    .composite([{ input: Buffer.from(mask), blend: 'dest-in' }])
    .png()
    .toBuffer();
}

blender('avatars/faces.py', renders, 'default');
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: { width: size, height: size }, deviceScaleFactor: 2 });
  await page.setContent(
    `<body style="margin:0;background:transparent"><div style="width:${size}px"></div></body>`,
  );
  await page.addScriptTag({ path: `${root}/node_modules/lottie-web/build/player/lottie_svg.min.js` });
  for (const frame of ['ice', 'lava']) {
    const drawing = await drawingOf(frame);
    await page.evaluate(`{
      const container = document.querySelector('div');
      container.replaceChildren();
      lottie.loadAnimation({ container, renderer: 'svg', autoplay: false, animationData: ${drawing} }).goToAndStop(0, true);
    }`);
    const rim = await sharp(await page.screenshot({ omitBackground: true }))
      .resize(size, size)
      .toBuffer();
    const picture = await sharp({ create: { width: size, height: size, channels: 4, background: '#0000' } })
      .composite([{ input: await avatar(), gravity: 'center' }, { input: rim }])
      .png()
      .toBuffer();
    const file = `avatar-frame/${frame}.webp`;
    const bytes = await write(sharp(picture).resize(256), `${root}/src/assets/shop/${file}`, 84);
    const largeBytes = await write(sharp(picture), `${root}/src/assets/shop/large/${file}`, 80);
    console.log(`${file}  ${Math.round(bytes / 1024)} kB, large ${Math.round(largeBytes / 1024)} kB`);
  }
} finally {
  await browser.close();
}
