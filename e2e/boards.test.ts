import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { launchBrowser, openPhone, type Phone } from './kit.ts';
import { countResources, readResources } from './resources.ts';
import { serveTestModel } from './testModel.ts';

let server: ViteDevServer;
let browser: Browser;
let phone: Phone;
let page: Page;

beforeAll(async () => {
  const configFile = fileURLToPath(new URL('./gallery/vite.config.ts', import.meta.url));
  // Two servers that prepare one cache at the same time would disturb each other.
  const cacheDir = fileURLToPath(new URL('../node_modules/.vite-boards', import.meta.url));
  server = await createServer({ configFile, cacheDir, server: { port: 0 }, logLevel: 'error' });
  await server.listen();
  browser = await launchBrowser();
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

beforeEach(async () => {
  phone = await openPhone(browser, 'about:blank');
  page = phone.page;
  await serveTestModel(page);
  await page.addInitScript(countResources);
});
afterEach(() => phone.close());

const open = async (query = '') => {
  await page.goto(`${server.resolvedUrls?.local[0]}${query}#boards`);
  await page.getByRole('status').waitFor();
};
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const waitForStatus = (text: string) => page.getByRole('status').getByText(text).waitFor({ timeout: 30_000 });

describe.each(['flat', 'solid'])('a %s board', (board) => {
  test('on a slow device steps its quality down and is ready', async () => {
    await open('?slow');
    await press(board);
    await waitForStatus('high loading');
    await waitForStatus('optimized ready');
  });

  test('leaves nothing behind', async () => {
    await open();
    const empty = await readResources(page);
    const showAndLeave = async () => {
      await press(board);
      await waitForStatus('ready');
      await press('none');
      await expect.poll(() => readResources(page)).toMatchObject({ canvases: 0, contexts: empty.contexts });
    };
    await showAndLeave();
    const afterFirst = await readResources(page);
    expect(afterFirst.sounds).toBe(0);
    for (let round = 1; round < 10; round += 1) await showAndLeave();
    await expect.poll(() => readResources(page)).toEqual(afterFirst);
  });
});
