/*
 * Reads the light strengths that the disco's gallery page has noted with their times, and compares
 * the moments the light comes on with the beat grid of danceClock.
 */
import { expect, test } from 'vitest';
import { beatSeconds } from '#features/game/disco-party/danceClock.ts';
import { prepareGallery } from './kit/gallery.ts';

/**
 * The distance to the nearest beat in either direction, so a flash slightly early counts like one
 * slightly late.
 */
const offBeatMs = (time: number) => Math.abs(time - Math.round(time / beatSeconds) * beatSeconds) * 1000;

const gallery = prepareGallery();

test("the disco's lights flash on the beats of its music", async () => {
  const phone = await gallery.openPhone(gallery.addressOf('beats'));
  await phone.page.waitForFunction(() => 'readDiscoHits' in window);
  const hits = await phone.page.evaluate(() => window.readDiscoHits());

  let isLit = false;
  const flashes: number[] = [];
  for (const { hit, time } of hits) {
    if (hit > 0.6 && !isLit) flashes.push(time);
    // Two thresholds keep a flicker from counting as two flashes: after 0.7, a dip to 0.4 stays
    // lit, and only at 0.3 or below can the next rise above 0.6 count.
    isLit = hit > (isLit ? 0.3 : 0.6);
  }
  const beats = Math.floor((hits.at(-1)?.time ?? 0) / beatSeconds);
  expect(flashes.length).toBeGreaterThan(0.9 * beats);
  const astray = flashes.filter((time) => offBeatMs(time) >= 60);
  expect(astray.length, `off the beat: ${astray}`).toBeLessThan(0.05 * beats);

  await phone.close();
});
