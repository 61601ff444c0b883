import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { type Line, openLine } from './kit/line.ts';
import { MatchTable } from './kit/matchTable.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: Awaited<ReturnType<typeof startServerWithoutBots>>;
let line: Line;
let table: MatchTable<never>;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  line = await openLine(server.url);
  table = await MatchTable.open(browser, { ...server, url: line.url }, 'chess', '0912333444');
  await table.start();
});
afterAll(async () => {
  await table?.close();
  await browser?.close();
  await line?.close();
  await server?.close();
});

/** Less than the socket needs by itself to notice a dead connection, on a busy machine, too. */
const soonMs = 10_000;

it('replaces its connections when the network has dropped them silently', async () => {
  const [{ page, phone }] = table.seats;
  const isBack = phone.hear('room:state');
  line.changeSilently();
  const diedAt = Date.now();
  await isBack;
  expect(Date.now() - diedAt).toBeLessThan(soonMs);
  const askOften = () =>
    Promise.all(Array.from({ length: 12 }, async (_, n) => (await fetch(`/api/health?again=${n}`)).status));
  await expect.poll(() => page.evaluate(askOften)).toEqual(Array(12).fill(200));
  expect(Date.now() - diedAt).toBeLessThan(2 * soonMs);
});

it.each([
  ['the socket', () => line.reset()],
  ['the test of the network', () => line.changeSilently()],
])('does not wait for a handshake of %s that has died on its way', async (_, end) => {
  for (const { phone } of table.seats) phone.expectedErrors.push(/ERR_|connect_error/);
  const [{ page, phone }] = table.seats;
  const isConnecting = page.waitForEvent('websocket');
  end();
  line.stall();
  await isConnecting;
  await page.waitForTimeout(500);
  const isBack = phone.hear('room:state');
  line.changeSilently();
  line.move();
  const diedAt = Date.now();
  await isBack;
  expect(Date.now() - diedAt).toBeLessThan(2 * soonMs);
});

/** As on networks that let only web pages through. */
const refuseWebSockets = `window.WebSocket = class {
  constructor() {
    setTimeout(() => this.onerror(new Event('error')));
  }
  close() {}
};`;

it('replaces them where no WebSocket gets through, too', async () => {
  const [{ page, phone }] = table.seats;
  await page.addInitScript({ content: refuseWebSockets });
  const isThere = phone.hear('room:state');
  await page.reload();
  await isThere;
  await page.waitForTimeout(1000);
  const isBack = phone.hear('room:state');
  line.changeSilently();
  const diedAt = Date.now();
  await isBack;
  expect(Date.now() - diedAt).toBeLessThan(2 * soonMs);
});
