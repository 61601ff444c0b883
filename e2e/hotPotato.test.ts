/*
 * Two players throw the bomb to each other on their own phones, once by hand and once
 * automatically, until it explodes. The test lays states on the server's match to fix who holds
 * the bomb and how long the turn lasts, then watches the pages follow.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

let game: LayableTable<HotPotatoState>;
let arash: Seat;
let sara: Seat;

beforeAll(async () => {
  game = await LayableTable.open('hot_potato', [], drawLess);
  [arash, sara] = game.table.seats;
});
afterAll(() => game?.close());

const readState = () => game.match.state as HotPotatoState;
const throwButton = ({ page }: Seat) => page.getByRole('button', { name: 'انداختن بمب' });

it('lets players throw the bomb until it explodes', async () => {
  await game.table.start();
  await waitFor('the end of the loading', async () => readState().turnStartedAt);
  // Ten minutes a turn keep the bomb from exploding during the throws and the reload.
  const burning = { turnStartedAt: new Date(Date.now() - 1000).toISOString(), turnDurationSeconds: 600 };
  const held = { bombHolderUserId: arash.player.id, currentTurnUserId: arash.player.id };
  await game.lay((state) => ({ ...state, ...burning, ...held }));

  await throwButton(arash).tap();
  await throwButton(sara).waitFor();
  expect(await throwButton(arash).count()).toBe(0);
  await sara.page.reload();
  await sara.page.getByRole('button', { name: 'منوی بازی' }).tap();
  await sara.page.getByText('پرتاب خودکار بمب').tap();
  await throwButton(arash).waitFor();
  // Arash's tap is the first throw, Sara's automatic one the second.
  expect(readState().passSequence).toBe(2);

  // The bomb is back with Arash, so a turn of one second ends the match with Sara as winner.
  await game.lay((state) => ({ ...state, turnDurationSeconds: 1 }));
  await Promise.all(
    game.pages.map(async (page) => {
      await page.getByText('سارا برنده شد.').waitFor();
      await page.waitForURL(`**/rooms/${game.table.roomId}`);
    }),
  );
});
