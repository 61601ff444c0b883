import type { Browser } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { launchBrowser, openPhone, TestServer } from './browser.ts';

/** Starts browser and server for the tests of a file; returns what opens an artists' page on a desktop screen. */
export function prepareArtistTool(path: string, width: number, height: number) {
  let browser: Browser;
  let server: TestServer;
  beforeAll(async () => {
    [browser, server] = await Promise.all([launchBrowser(), TestServer.start()]);
  });
  afterAll(async () => {
    await browser?.close();
    await server?.close();
  });
  const desktop = { viewport: { width, height }, deviceScaleFactor: 1, hasTouch: false, isMobile: false };
  return (query = '') => openPhone(browser, `${server.address}/${path}/index.html${query}`, desktop);
}
