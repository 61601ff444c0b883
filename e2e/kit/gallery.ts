/*
 * Gives a test file a browser and the address of the run's shared gallery. Both are set in
 * `beforeAll`, so the returned functions work only inside tests and later hooks.
 */
import type { BrowserContextOptions } from 'playwright-core';
import { afterAll, beforeAll, inject } from 'vitest';
import { type Browser, launchBrowser, openPhone, shareBrowser } from './browser.ts';

async function findGallery(): Promise<string> {
  const answer = await fetch(inject('galleryDesk'));
  const text = await answer.text();
  // The desk sends a failed build's error as the body, so the test shows the real cause.
  if (!answer.ok) throw new Error(`The gallery cannot be built: ${text}`);
  return text;
}

/** Starts a browser for the tests of a file, which look at the run's gallery; `flags` are the browser's. */
export function prepareGallery(...flags: string[]) {
  let browser: Browser;
  let gallery: string;
  beforeAll(async () => {
    [browser, gallery] = await Promise.all([
      flags.length > 0 ? launchBrowser(...flags) : shareBrowser(),
      findGallery(),
    ]);
  });
  // Empty if the launch failed.
  afterAll(() => browser?.close());
  return {
    addressOf: (scene: string, query = '') => `${gallery}${query}#${scene}`,
    openPhone: (address = 'about:blank', options?: BrowserContextOptions) =>
      openPhone(browser, address, options),
  };
}
