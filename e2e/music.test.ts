/*
 * Listens to the music of a gallery page through `window.readLoudness`, which gives the loudness
 * of the sounds and the length of gaps in them. Each test opens its own phone and adds its init
 * scripts before `goto`, because they run only in pages loaded afterwards. Some of these scripts
 * replace Web Audio methods, to bring the end of a loop near or to hold decoding back. The test
 * then taps, and polls until the loudness is as expected.
 */
import { expect, test } from 'vitest';
import { prepareGallery } from './kit/gallery.ts';
import { listenToSpeakers } from './kit/speakers.ts';

declare global {
  interface Window {
    /** Number of sounds whose decoding has begun. */
    decodings: number;
    /**
     * Releases the decoded buffers that the replaced `decodeAudioData` holds back.
     */
    finishDecoding: () => void;
    /** A decoded sound is played in a loop. */
    isLooping: boolean;
  }
}

// Here, unlike in the other tests, the browser blocks sound before a user gesture.
const gallery = prepareGallery('--autoplay-policy=document-user-activation-required');

test('the music begins with the first touch, makes way for voices and falls silent in a match', async () => {
  const phone = await gallery.openPhone();
  const { page } = phone;
  const warnings: string[] = [];
  // Listening starts before the page is loaded, or warnings from its start would be missed.
  page.on('console', (message) => message.type() === 'warning' && warnings.push(message.text()));
  await page.addInitScript(listenToSpeakers);
  await page.goto(gallery.addressOf('music'));
  // Playwright's locators and `page.evaluate` count as user gestures; this does not.
  const devtools = await page.context().newCDPSession(page);
  const loudness = async () => {
    const { result } = await devtools.send('Runtime.evaluate', {
      expression: 'window.readLoudness().sounds',
    });
    // A failed evaluation has no value and becomes NaN, which passes for neither silence nor
    // sound.
    return Number(result.value);
  };
  // Silence proves something only after music that starts by itself has had time to do so.
  await page.waitForTimeout(4000);
  expect(await loudness()).toBe(0);
  // Browsers log a warning for every sound that is started too early.
  expect(warnings).toEqual([]);

  await page.touchscreen.tap(200, 40);
  await expect.poll(loudness).toBeGreaterThan(0.0005);
  await page.waitForTimeout(1500);
  // The yardstick for the next steps: if it is 0.01, talking must bring the music below 0.002, and
  // listening back above about 0.0033.
  const open = await loudness();
  await page.getByRole('button', { name: 'talk' }).tap();
  await expect.poll(loudness).toBeLessThan(open / 5);
  await page.getByRole('button', { name: 'listen' }).tap();
  await expect.poll(loudness).toBeGreaterThan(open / 3);
  await page.getByRole('button', { name: 'match' }).tap();
  // Exactly 0, so turning the music down is not enough in a match.
  await expect.poll(loudness).toBe(0);
  await phone.close();
});

/** Runs in the page before any of its scripts: looping sounds start two seconds before their end. */
function startLoopsLate() {
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (when = 0, offset = 0) {
    const duration = this.buffer?.duration ?? 0;
    // A loop of 60 seconds starts at second 58 and so comes to its seam after two seconds. Other
    // sounds keep their offset. The native method needs the node as `this`.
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
    // After the wait of 900 ms, ten looks 300 ms apart watch about three seconds, in which the
    // seam falls.
    for (let look = 0; look < 10; look += 1) {
      longest = Math.max(longest, window.readLoudness().gapMs);
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
    return longest;
  });
  expect(longestGap).toBeLessThan(5);

  const hide = (isHidden: boolean) =>
    page.evaluate((hidden) => {
      // The page is not really hidden, so the property is overridden and the event sent by hand.
      // Without `configurable` the second call could not define it again.
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await hide(true);
  await expect.poll(loudness).toBe(0);
  await hide(false);
  await expect.poll(loudness).toBeGreaterThan(0.0005);
  await phone.close();
});

/** Runs in the page before any of its scripts: the music is turned off, and decoding takes until the test ends it. */
function turnMusicOff() {
  localStorage.setItem('nuvaro-settings', '{"musicVolume":0}');
  // The counter needs its 0: adding 1 to undefined would give NaN.
  Object.assign(window, { decodings: 0, isLooping: false });
  // The function given to a promise runs at once, so `finishDecoding` exists before the page's
  // scripts do.
  const end = new Promise<void>((resolve) => {
    window.finishDecoding = resolve;
  });
  const { decodeAudioData } = AudioContext.prototype;
  AudioContext.prototype.decodeAudioData = async function (data) {
    window.decodings += 1;
    const buffer = await decodeAudioData.call(this, data);
    // The buffer is ready, but its caller gets it only after the test has called `finishDecoding`;
    // from then on nothing is held back.
    await end;
    return buffer;
  };
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (when, from) {
    // Stays true once a looping source has been started.
    window.isLooping ||= this.loop;
    start.call(this, when, from);
  };
}

test('music that is turned up later begins before it is decoded, and goes on without a gap', async () => {
  const phone = await gallery.openPhone();
  const { page } = phone;
  await page.addInitScript(turnMusicOff);
  await page.addInitScript(listenToSpeakers);
  await page.goto(gallery.addressOf('music'));
  await page.touchscreen.tap(200, 40);
  await page.waitForTimeout(1000);
  // Silent music costs no decoding, even after a touch.
  expect(await page.evaluate(() => window.decodings)).toBe(0);

  await page.getByRole('button', { name: 'louder' }).tap();
  const isHeard = () =>
    page.evaluate(() => {
      const { gapMs, sounds } = window.readLoudness();
      return sounds > 0 && gapMs < 5;
    });
  // No decoded buffer has been handed out yet, so what is heard here must come from another
  // source.
  await expect.poll(isHeard).toBe(true);
  const longestGap = await page.evaluate(async () => {
    // Called in the same evaluation that measures, so that the change to the decoded sound is not
    // missed.
    window.finishDecoding();
    let longest = 0;
    // Looks at least five times, and goes on until the loop has started. The wait comes before the
    // reading, so the last look includes that start. If no loop ever starts, the test runs into
    // its time limit.
    for (let look = 0; look < 5 || !window.isLooping; look += 1) {
      await new Promise((resolve) => setTimeout(resolve, 300));
      longest = Math.max(longest, window.readLoudness().gapMs);
    }
    return longest;
  });
  expect(longestGap).toBeLessThan(5);
  await phone.close();
});
