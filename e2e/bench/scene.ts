/**
 * What a frame of a game's 3D scene costs at quality "medium", then pictures of a whole match at "high":
 *
 *   npx tsx e2e/bench/scene.ts volleyball players=6 folder=/tmp/volleyball
 *   npx tsx e2e/bench/scene.ts '#characters'        a page of the gallery, measured only
 *
 * The match is played with bots; the player himself does nothing. Needs a built client. Triangles and calls are those of
 * one frame with all its passes, except the shadow pass, which is listed by itself. `scriptMs` is the time that the
 * page's thread needs for the scripts of a frame.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { signIn, startTestServer, type TestServer } from '#server/testPlayer.ts';
import { startWithBots } from '../kit/botMatch.ts';
import { launchBrowser, openPhone } from '../kit/browser.ts';
import { GalleryServer } from '../kit/galleryServer.ts';
import { chooseQuality } from '../kit/player.ts';
import { countSceneCosts, measureScene } from './sceneCosts.ts';

const [target = '', ...settings] = process.argv.slice(2);
const wanted = new URLSearchParams(settings.join('&'));
// esbuild wraps functions in a call of `__name`, which does not exist in the page.
const nameFunctions = 'globalThis.__name = (named) => named';

async function measureGallery(browser: Browser) {
  const gallery = await GalleryServer.start();
  const phone = await openPhone(browser, 'about:blank');
  await phone.page.addInitScript(nameFunctions);
  await phone.page.addInitScript(countSceneCosts);
  await phone.page.goto(gallery.addressOf(target.slice(1), `?${wanted}`));
  await phone.page.waitForFunction(() => window.sceneCosts.frameCount > 5, null, { timeout: 60_000 });
  console.log(await measureScene(phone.page));
  await phone.close();
  await gallery.close();
}

let players = 0;

/** Starts a match with bots and calls `watch` once it runs. */
async function playWithBots(
  browser: Browser,
  server: TestServer,
  graphicsQuality: GraphicsQuality,
  watch: (page: Page, isRunning: () => boolean) => Promise<void>,
) {
  players += 1;
  const player = await signIn(server, `+98912999000${players}`, 'آرش');
  const { page, phone, readMatch } = await startWithBots(browser, server, player, {
    slug: target,
    players: wanted.has('players') ? Number(wanted.get('players')) : undefined,
    async prepare(page) {
      await chooseQuality(page, graphicsQuality);
      await page.addInitScript(nameFunctions);
      await page.addInitScript(countSceneCosts);
    },
  });
  await watch(page, () => Boolean(readMatch()));
  await phone.close();
}

async function measureGame(browser: Browser) {
  const server = await startTestServer();
  await playWithBots(browser, server, 'medium', async (page) => console.log(await measureScene(page)));

  const folder = wanted.get('folder') ?? `/tmp/scenes/${target}`;
  await mkdir(folder, { recursive: true });
  await playWithBots(browser, server, 'high', async (page, isRunning) => {
    const start = Date.now();
    for (let isOver = false; !isOver; ) {
      isOver = !isRunning();
      const seconds = String(Math.round((Date.now() - start) / 1000)).padStart(3, '0');
      await page.screenshot({
        path: join(folder, `${seconds}${isOver ? '-end' : ''}.png`),
        timeout: 120_000,
      });
      if (!isOver) await page.waitForTimeout(2000);
    }
  });
  console.log(`Pictures, named by the second of the match: ${folder}`);
  await server.close();
}

const browser = await launchBrowser();
try {
  await (target.startsWith('#') ? measureGallery(browser) : measureGame(browser));
} finally {
  await browser.close();
}
process.exit();
