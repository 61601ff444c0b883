import { expect, test } from 'vitest';
import { prepareGallery } from './kit/gallery.ts';
import { listenToSpeakers } from './kit/speakers.ts';

// Here, unlike in the other tests, the browser blocks sound before a user gesture.
const gallery = prepareGallery('--autoplay-policy=document-user-activation-required');

test('the music begins with the first touch, makes way for voices and falls silent in a match', async () => {
  const phone = await gallery.openPhone();
  const { page } = phone;
  const warnings: string[] = [];
  page.on('console', (message) => message.type() === 'warning' && warnings.push(message.text()));
  await page.addInitScript(listenToSpeakers);
  await page.goto(gallery.addressOf('music'));
  // Playwright's locators and `page.evaluate` count as user gestures; this does not.
  const devtools = await page.context().newCDPSession(page);
  const loudness = async () => {
    const { result } = await devtools.send('Runtime.evaluate', {
      expression: 'window.readLoudness().sounds',
    });
    return Number(result.value);
  };
  await page.waitForTimeout(4000);
  expect(await loudness()).toBe(0);
  // Browsers log a warning for every sound that is started too early.
  expect(warnings).toEqual([]);

  await page.touchscreen.tap(200, 40);
  await expect.poll(loudness).toBeGreaterThan(0.0005);
  await page.waitForTimeout(1500);
  const open = await loudness();
  await page.getByRole('button', { name: 'talk' }).tap();
  await expect.poll(loudness).toBeLessThan(open / 5);
  await page.getByRole('button', { name: 'listen' }).tap();
  await expect.poll(loudness).toBeGreaterThan(open / 3);
  await page.getByRole('button', { name: 'match' }).tap();
  await expect.poll(loudness).toBe(0);
  await phone.close();
});

/** Runs in the page before any of its scripts: looping sounds start two seconds before their end. */
function startLoopsLate() {
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (when = 0, offset = 0) {
    const duration = this.buffer?.duration ?? 0;
    start.call(this, when, this.loop ? duration - 2 : offset);
  };
}

test('the music goes round without a gap, and rests while the page is hidden', async () => {
  const phone = await gallery.openPhone();
  const { page } = phone;
  await page.addInitScript(startLoopsLate);
  await page.addInitScript(listenToSpeakers);
  await page.goto(gallery.addressOf('music'));
  await page.touchscreen.tap(200, 40);
  const loudness = () => page.evaluate(() => window.readLoudness().sounds);
  await expect.poll(loudness).toBeGreaterThan(0);
  await page.waitForTimeout(900);
  const longestGap = await page.evaluate(async () => {
    let longest = 0;
    for (let look = 0; look < 10; look += 1) {
      longest = Math.max(longest, window.readLoudness().gapMs);
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
    return longest;
  });
  expect(longestGap).toBeLessThan(5);

  const hide = (isHidden: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await hide(true);
  await expect.poll(loudness).toBe(0);
  await hide(false);
  await expect.poll(loudness).toBeGreaterThan(0.0005);
  await phone.close();
});
