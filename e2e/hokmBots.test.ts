/*
 * Plays a whole hokm match on the phone of one signed-in player, against a real server. The room
 * is made over the API and filled with bots; from then on the test reads the match from the
 * server's store to learn whose turn it is, but acts only through the page. The end is checked on
 * the page: the result, the return to the room and the player's own outcome.
 */
import { expect, it } from 'vitest';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import type { HokmServerState } from '#server/games/hokm/hokm.ts';
import { openAllGames } from '#server/rooms/testTable.ts';
import { signIn, startTestServer } from '#server/testPlayer.ts';
import { shareBrowser } from './kit/browser.ts';
import { dragCard } from './kit/hokmHand.ts';
import { waitFor } from './kit/matchTable.ts';
import { openAs } from './kit/player.ts';
import { hurryBots } from './kit/server.ts';

hurryBots();

it('is played alone with three bots, from the lobby to the result', async () => {
  const [browser, server] = await Promise.all([shareBrowser(), startTestServer()]);
  const { matches, rooms } = server.context.store;
  try {
    const player = await signIn(server, '+989128880001', 'آرش');
    const games = (await player.call<GameListItem[]>('GET', '/games?vip=false')).body;
    const game = games.find(({ slug }) => slug === 'hokm_pasoor');
    const { id: roomId } = (await player.call<RoomRecord>('POST', `/games/${game?.id}/rooms`, {})).body;
    const phone = await openAs(browser, server, player, `/rooms/${roomId}`);
    openAllGames(server, true);
    await waitFor('three bots', async () => {
      const room = rooms.get(roomId);
      // Quiet since the epoch, the room counts as long quiet, which is what bots wait for. This is
      // put again at every poll until the four seats are taken.
      if (room && room.members.length < 4) rooms.put({ ...room, quietSince: new Date(0).toISOString() });
      return room?.members.length === 4;
    });
    const { page } = phone;
    await page.getByRole('button', { name: 'Start game' }).tap();
    await page.locator('.hokm-canvas canvas').waitFor();

    const readState = () =>
      matches.get(rooms.get(roomId)?.matchId ?? '')?.state as HokmServerState | undefined;
    let played = 0;
    // Each round reads the state anew. The loop ends when the match stops playing, and also when
    // no state is found.
    for (let state = readState(); state?.status === 'playing'; state = readState()) {
      const chooser = page.locator('.hokm-choice').first();
      if (await chooser.isVisible()) await chooser.tap();
      if (state.phase === 'playing' && state.currentTurnUserId === player.id) {
        // The last trick is gathered, and the hand opens.
        await page.waitForTimeout(1300);
        await dragCard(page, state.hands[player.id] ?? [], state.currentTrick);
        played += 1;
      }
      await page.waitForTimeout(200);
    }
    // The winners need 7 tricks and the player lays one card in each trick, so even 7-0 takes 7
    // drags.
    expect(played).toBeGreaterThanOrEqual(7);
    await page.getByText(/تیم (قرمز|آبی) با 7 دست برنده شد/).waitFor();
    await page.waitForURL(`**/rooms/${roomId}`);
    await page.getByText(/شما (بردید|باختید)/).waitFor();
    await phone.close();
  } finally {
    await browser.close();
    await server.close();
  }
});
