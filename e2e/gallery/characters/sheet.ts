/**
 * Contact sheets of clips: four moments of each, drawn by the game's own code.
 *
 *   npx tsx scripts/media/pack.ts      after a model has changed
 *   npx tsx e2e/gallery/characters/sheet.ts /tmp/sheets camera=front clip=Idle,Shoot skin=player,fireman
 *
 * Each picture has a row for up to four skins; without a list of clips or skins all of them are drawn. Further
 * parameters are those of the page: camera, pose, effect, patch, quality; and moments=0,0.5 names other moments.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import sharp, { type OverlayOptions } from 'sharp';
import { launchBrowser, openPhone } from '../../kit/browser.ts';
import { GalleryServer } from '../../kit/galleryServer.ts';
import { choices } from './view.ts';

const [folder = '/tmp/sheets', ...settings] = process.argv.slice(2);
const wanted = new URLSearchParams(settings.join('&'));
const listOf = (name: 'clip' | 'skin') => wanted.get(name)?.split(',') ?? choices[name];
const moments = (wanted.get('moments') ?? '0,0.3,0.6,1').split(',');
const named = ['camera', 'pose', 'effect', 'patch'].flatMap((name) => wanted.get(name) ?? []);
const [width, height] = [300, 330];
/** Skins in one picture. */
const rows = 4;

await mkdir(folder, { recursive: true });
const gallery = await GalleryServer.start();
const browser = await launchBrowser();
const address = gallery.addressOf('characters', `?${wanted}`);
const phone = await openPhone(browser, address, {
  viewport: { width, height: height + 100 },
  deviceScaleFactor: 1,
  isMobile: false,
});
const canvas = phone.page.locator('canvas');

async function photograph(query: string): Promise<Buffer> {
  await phone.page.evaluate((next) => {
    history.replaceState(null, '', `${next}${location.hash}`);
    dispatchEvent(new PopStateEvent('popstate'));
  }, query);
  await phone.page.locator(`canvas[data-shown="${query}"]`).waitFor({ timeout: 120_000 });
  const url = await canvas.evaluate((element) =>
    element instanceof HTMLCanvasElement ? element.toDataURL() : '',
  );
  return sharp(Buffer.from(url.split(',')[1] ?? '', 'base64'))
    .resize(width, height, { fit: 'cover' })
    .toBuffer();
}

/** Draws a row of moments for each skin. */
async function drawSheet(file: string, clip: string, skins: readonly string[]) {
  const pictures: OverlayOptions[] = [];
  for (const [row, skin] of skins.entries()) {
    for (const [column, moment] of moments.entries()) {
      const query = new URLSearchParams(wanted);
      for (const [name, value] of Object.entries({ clip, skin, moment })) query.set(name, String(value));
      pictures.push({ input: await photograph(`?${query}`), left: column * width, top: row * height });
    }
  }
  const size = { width: moments.length * width, height: skins.length * height, channels: 3 as const };
  await sharp({ create: { ...size, background: 'white' } })
    .composite(pictures)
    .png()
    .toFile(file);
  console.log(file);
}

const skins = listOf('skin');
for (const clip of listOf('clip')) {
  for (let first = 0; first < skins.length; first += rows) {
    const part = skins.length > rows ? [String(first / rows + 1)] : [];
    const file = join(folder, `${[clip, ...named, ...part].join('-')}.png`);
    await drawSheet(file, clip, skins.slice(first, first + rows));
  }
}
await phone.close();
await browser.close();
await gallery.close();
