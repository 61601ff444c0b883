/*
 * Plays one disco party on a real page, from the first tap until everybody is back in the room.
 * The page's own sound output is measured, so music and silence are heard rather than read from
 * the state. The opened game is shared between the hooks and the test.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { DiscoPartyState } from '#rules/records/discoParty.ts';
import { proceedNow } from '#server/matches/match.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { waitFor } from './kit/matchTable.ts';
import { listenToSpeakers } from './kit/speakers.ts';

let game: LayableTable<DiscoPartyState>;

beforeAll(async () => {
  game = await LayableTable.open('disco_party', ['نیکا'], async (page) => {
    await drawLess(page);
    // An init script runs before the page's own scripts, so the listening is in place before any
    // sound can start.
    await page.addInitScript(listenToSpeakers);
  });
});
afterAll(() => game?.close());

it('everybody dances to the music until the time is up', async () => {
  await game.table.start();
  const [{ page }] = game.table.seats;
  const loudness = () => page.evaluate(() => window.readLoudness().sounds);
  await waitFor('the players to be ready', async () => game.match.gate === null);
  // Browsers keep a page silent until its user has touched it.
  await page.touchscreen.tap(200, 400);
  await waitFor('the music', async () => (await loudness()) > 0.005);
  const names = page.locator('.disco-party-board');
  for (const name of ['آرش', 'سارا', 'نیکا']) await names.getByText(name).waitFor();

  const { context } = game.server;
  // Moves the end of the match to now and lets the server proceed at once, instead of waiting for
  // the music to run out.
  proceedNow(context, context.store.matches.put({ ...game.match, endsAt: Date.now() }).id);
  const lobby = `**/rooms/${game.table.roomId}`;
  await Promise.all(game.table.seats.map(({ page }) => page.waitForURL(lobby)));
  await waitFor('silence', async () => (await loudness()) < 0.005);
  expect(context.store.rooms.get(game.table.roomId)?.lastFinish?.message.result.winners).toEqual([]);
});
