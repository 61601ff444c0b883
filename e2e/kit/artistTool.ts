import { afterAll, beforeAll } from 'vitest';
import type { TestServer } from '#server/testPlayer.ts';
import { type Browser, openPhone, shareBrowser } from './browser.ts';
import { startServerWithoutBots } from './server.ts';

/** Starts browser and server for the tests of a file; returns what opens an artists' page on a desktop screen. */
export function prepareArtistTool(path: string, width: number, height: number) {
  let browser: Browser;
  let server: TestServer;
  beforeAll(async () => {
    [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  });
  afterAll(async () => {
    await browser?.close();
    await server?.close();
  });
  const desktop = { viewport: { width, height }, deviceScaleFactor: 1, hasTouch: false, isMobile: false };
  return (query = '') => openPhone(browser, `${server.url}/${path}/index.html${query}`, desktop);
}
