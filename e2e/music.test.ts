import { fileURLToPath } from 'node:url';
import { type Browser, chromium } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openPhone } from './kit.ts';

declare global {
  interface Window {
    readLoudness: () => number;
  }
}

let server: ViteDevServer;
let browser: Browser;

beforeAll(async () => {
  const configFile = fileURLToPath(new URL('./gallery/vite.config.ts', import.meta.url));
  const cacheDir = fileURLToPath(new URL('../node_modules/.vite-music', import.meta.url));
  server = await createServer({ configFile, cacheDir, server: { port: 0 }, logLevel: 'error' });
  await server.listen();
  // Unlike in the other tests, nothing may sound before a touch.
  browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: ['--no-sandbox', '--autoplay-policy=document-user-activation-required'],
  });
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** Listens to everything that reaches the speakers. */
function listenToSpeakers() {
  let analyser: AnalyserNode | null = null;
  AudioNode.prototype.connect = new Proxy(AudioNode.prototype.connect, {
    apply(target, node: AudioNode, parameters) {
      if (parameters[0] === node.context.destination) {
        analyser ??= node.context.createAnalyser();
        analyser.fftSize = 32768;
        Reflect.apply(target, node, [analyser]);
      }
      return Reflect.apply(target, node, parameters);
    },
  });
  window.readLoudness = () => {
    if (!analyser) return 0;
    const samples = new Float32Array(analyser.fftSize);
    analyser.getFloatTimeDomainData(samples);
    return Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length);
  };
}

test('the music begins with the first touch, makes way for voices and falls silent in a match', async () => {
  const phone = await openPhone(browser, 'about:blank');
  const { page } = phone;
  await page.addInitScript(listenToSpeakers);
  await page.goto(`${server.resolvedUrls?.local[0]}#music`);
  // Locators and `page.evaluate` count as gestures of the user; this does not.
  const devtools = await page.context().newCDPSession(page);
  const loudness = async () => {
    const { result } = await devtools.send('Runtime.evaluate', { expression: 'window.readLoudness()' });
    return Number(result.value);
  };
  await page.waitForTimeout(4000);
  expect(await loudness()).toBe(0);

  await page.touchscreen.tap(200, 40);
  await expect.poll(loudness, { timeout: 10_000 }).toBeGreaterThan(0.0005);
  await page.waitForTimeout(1500);
  const open = await loudness();
  await page.getByRole('button', { name: 'talk' }).tap();
  await expect.poll(loudness, { timeout: 5000 }).toBeLessThan(open / 5);
  await page.getByRole('button', { name: 'listen' }).tap();
  await expect.poll(loudness, { timeout: 5000 }).toBeGreaterThan(open / 3);
  await page.getByRole('button', { name: 'match' }).tap();
  await expect.poll(loudness, { timeout: 5000 }).toBe(0);
  await phone.close();
});
