import type { Browser, BrowserContextOptions } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { launchBrowser, openPhone } from './browser.ts';
import { GalleryServer } from './galleryServer.ts';

/** Starts browser and gallery for the tests of a file; `flags` are the browser's. */
export function prepareGallery(...flags: string[]) {
  let browser: Browser;
  let gallery: GalleryServer;
  beforeAll(async () => {
    [browser, gallery] = await Promise.all([launchBrowser(...flags), GalleryServer.start()]);
  });
  afterAll(async () => {
    await browser?.close();
    await gallery?.close();
  });
  return {
    addressOf: (scene: string, query?: string) => gallery.addressOf(scene, query),
    openPhone: (address = 'about:blank', options?: BrowserContextOptions) =>
      openPhone(browser, address, options),
  };
}
