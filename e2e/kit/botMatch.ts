import type { Page } from 'playwright-core';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { playersOf } from '#server/rooms/records.ts';
import { openAllGames } from '#server/rooms/testTable.ts';
import type { TestPlayer, TestServer } from '#server/testPlayer.ts';
import type { Browser } from './browser.ts';
import { waitFor } from './matchTable.ts';
import { openAs } from './player.ts';

interface BotMatch {
  slug: string;
  /** Seats to fill; by default all that bots take. */
  players?: number;
  /** Gets the phone on an empty page of the app's origin, before it opens the room. */
  prepare(page: Page): Promise<unknown>;
}

/** Opens a room for the player, lets bots take the other seats at once, and starts the match on his phone. */
export async function startWithBots(
  browser: Browser,
  server: TestServer,
  player: TestPlayer,
  { players, prepare, slug }: BotMatch,
) {
  const { matches, rooms } = server.context.store;
  openAllGames(server, true);
  const listed = (await player.call<GameListItem[]>('GET', '/games?vip=false')).body;
  const gameId = listed.find((game) => game.slug === slug)?.id;
  if (!gameId) throw new Error(`There is no game "${slug}".`);
  const { id: roomId } = (await player.call<RoomRecord>('POST', `/games/${gameId}/rooms`, {})).body;
  const count = players ?? playersOf(slug).mostWithBots;

  const phone = await openAs(browser, server, player, '/empty');
  const { page } = phone;
  await prepare(page);
  await page.goto(`${server.url}/rooms/${roomId}`);
  await waitFor('the bots', async () => {
    const room = rooms.get(roomId);
    const isFull = room?.members.length === count;
    // Bots come only to rooms that have been quiet for a while.
    const quietSince = new Date(isFull ? Date.now() + 3_600_000 : 0).toISOString();
    if (room && room.quietSince !== quietSince) rooms.put({ ...room, quietSince });
    return isFull;
  });
  await page.getByRole('button', { name: 'Start game' }).tap();
  const readMatch = () => matches.get(rooms.get(roomId)?.matchId ?? '');
  await waitFor('the end of the loading gate', async () => readMatch()?.gate === null);
  await page.getByText('در حال آماده‌سازی بازی').waitFor({ state: 'hidden' });
  return { phone, page, readMatch };
}
