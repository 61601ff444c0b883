import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { TestPlayer, TestServer } from '#server/testPlayer.ts';

/** Goes to another page of the running app, as its links do: a new start takes seconds of processor time. */
export const goTo = (page: Page, path: string) =>
  page.evaluate((path) => {
    history.pushState(null, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

/** Gives a signed-in player a role and opens its panel. His app hears of it when the phone has slept. */
export async function becomeStaff(
  page: Page,
  server: TestServer,
  player: TestPlayer,
  role: 'admin' | 'observer',
) {
  server.give(player, { role });
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 3000;
  });
  const openPanel = async () => {
    await page.getByRole('button', { name: 'Panel', exact: true }).click();
    return new URL(page.url()).pathname;
  };
  await expect.poll(openPanel).toBe(role === 'admin' ? '/panel' : '/observer-panel');
}
