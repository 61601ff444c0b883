// Opens the app, signed in, in the engines of Safari and Firefox, photographs its main pages and prints their consoles:
//   npx tsx e2e/bench/engines.ts [folder]
// Needs the built client. Starts its own server and browsers, and ends by itself.
import { mkdir } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { ServerProcess } from '#server/serverProcess.ts';
import { signIn } from '#server/testPlayer.ts';
import { enterAs } from '../kit/enginePage.ts';
import { openFirefox } from '../kit/firefox.ts';
import { openWebKit } from '../kit/webkit.ts';

const paths = ['/games', '/shop', '/chat'];
const folder = process.argv[2] ?? 'build/engines';

await mkdir(folder, { recursive: true });
const server = await ServerProcess.start();
try {
  const player = await signIn(server, '09125552000', 'آرش');
  for (const [name, open] of Object.entries({ webkit: openWebKit, firefox: openFirefox })) {
    const page = await open();
    try {
      for (const path of paths) {
        await enterAs(page, server, player, path);
        await page.evaluate(async () => {
          const isStarting = () => document.getElementById('app-splash') !== null;
          while (isStarting()) await new Promise((resolve) => setTimeout(resolve, 100));
        }, null);
        // Pictures and movements of the page end.
        await wait(2000);
        await page.screenshot(`${folder}/${name}${path.replaceAll('/', '-')}.png`);
      }
    } finally {
      await page.close();
      console.log(`Console of ${name}:\n${page.readConsole()}`);
    }
  }
} finally {
  await server.close();
}
