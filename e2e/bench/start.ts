// Measures how long a player waits for the home page on a slow phone at 10 Mbit/s, and how smoothly the main pages
// slide on a fast one:
//   npx tsx e2e/bench/start.ts
// Needs the built client. Starts its own server and browser, and ends by itself.
import type { Browser, Page } from 'playwright-core';
import { ServerProcess } from '#server/serverProcess.ts';
import { signIn } from '#server/testPlayer.ts';
import { launchBrowser } from '../kit/browser.ts';
import { openAs } from '../kit/player.ts';

const rounds = 5;
const slowPhone = { rate: 4 };
const slowLine = { offline: false, latency: 40, downloadThroughput: 10e6 / 8, uploadThroughput: 10e6 / 8 };

/** Other processes on this machine only add time, so the fastest round is the most accurate. */
function describe(times: number[], wantedSeconds: number) {
  const [fastest = 0, ...others] = times.toSorted((a, b) => a - b).map((time) => (time / 1000).toFixed(2));
  return `${fastest} s (other rounds: ${others.join(', ')}), wanted ${wantedSeconds} s.`;
}

/** Runs in the page: milliseconds from the navigation until the start button can be tapped. */
function waitForStartButton(): Promise<number> {
  return new Promise((resolve) => {
    const look = () => {
      const start = [...document.querySelectorAll('button')].find((button) => button.textContent === 'START');
      const box = start?.getBoundingClientRect();
      const touched = box && document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
      if (touched && start?.contains(touched)) resolve(performance.now());
      else requestAnimationFrame(look);
    };
    look();
  });
}

/** esbuild wraps functions in a call of `__name`, which does not exist in the page. */
const namedFunctions = 'globalThis.__name = (named) => named';

async function slowDown(page: Page) {
  const control = await page.context().newCDPSession(page);
  await control.send('Network.enable');
  await control.send('Network.emulateNetworkConditions', slowLine);
  await control.send('Emulation.setCPUThrottlingRate', slowPhone);
}

/** For the first start only the session is stored on the device; for the second also the media. */
async function measureStarts(browser: Browser, server: ServerProcess, round: number) {
  const player = await signIn(server, `0912555000${round}`, 'آرش');
  const { page, close } = await openAs(browser, server, player, '/empty');
  await page.addInitScript(namedFunctions);
  await slowDown(page);
  await page.goto(`${server.url}/games`, { waitUntil: 'commit' });
  const first = await page.evaluate(waitForStartButton);
  // Waits for what is loaded after the start, so that the next start finds it.
  await page.waitForLoadState('networkidle');
  await page.reload({ waitUntil: 'commit' });
  const later = await page.evaluate(waitForStartButton);
  await close();
  return { first, later };
}

/** Runs in the page: time between the frames of one page transition, in milliseconds. */
function slideAndWatch(tab: string): Promise<number[]> {
  return new Promise((resolve) => {
    const times: number[] = [];
    const watch = (time: number) => {
      times.push(time);
      if (time - (times[0] ?? time) < 420) requestAnimationFrame(watch);
      else resolve(times.slice(1).map((end, index) => end - (times[index] ?? end)));
    };
    document.querySelector<HTMLElement>(`nav [title="${tab}"]`)?.click();
    requestAnimationFrame(watch);
  });
}

async function measureSliding(browser: Browser, server: ServerProcess) {
  const player = await signIn(server, '09125551000', 'آرش');
  const { page, close } = await openAs(browser, server, player, '/empty');
  await page.addInitScript(namedFunctions);
  await page.goto(`${server.url}/games`);
  await page.evaluate(waitForStartButton);
  await page.waitForLoadState('networkidle');
  const gaps: number[] = [];
  for (const tab of ['Shop', 'Battle', 'Chat', 'Battle', 'Shop', 'Chat']) {
    gaps.push(...(await page.evaluate(slideAndWatch, tab)));
    await page.waitForTimeout(300);
  }
  await close();
  return gaps;
}

const [browser, server] = await Promise.all([launchBrowser(), ServerProcess.start()]);
try {
  const starts = [];
  for (let round = 0; round < rounds; round += 1) starts.push(await measureStarts(browser, server, round));
  const gaps = await measureSliding(browser, server);
  const average = gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length;
  console.log(
    `First start: ${describe(
      starts.map(({ first }) => first),
      6,
    )}`,
  );
  console.log(
    `Later start: ${describe(
      starts.map(({ later }) => later),
      2,
    )}`,
  );
  console.log(
    `Sliding: ${(1000 / average).toFixed(0)} frames a second, longest gap ${Math.max(...gaps).toFixed(0)} ms.`,
  );
} finally {
  await browser.close();
  await server.close();
}
