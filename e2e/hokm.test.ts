import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { sortHokmHand } from '#rules/hokm/cards.ts';
import type { HokmServerState } from '#server/games/hokm/hokm.ts';
import { type CardDrag, dragCard } from './kit/hokmHand.ts';
import { LayableTable, lowerQuality, turnFrom } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

vi.mock('#server/rooms/timing.ts', async (original) => ({
  ...(await original<typeof import('#server/rooms/timing.ts')>()),
  botThinkingMs: { least: 100, most: 200 },
}));

let game: LayableTable<HokmServerState>;
beforeAll(async () => {
  game = await LayableTable.open('hokm_pasoor', ['رضا', 'مینا'], lowerQuality);
});
afterAll(() => game?.close());

const readState = () => game.match.state as HokmServerState;
const seatOnTurn = (): Seat => {
  const seat = game.table.seats.find(({ player }) => player.id === readState().currentTurnUserId);
  if (!seat) throw new Error('No phone is on turn');
  return seat;
};

/** Drags the first allowed card of the player's hand, by default onto the table. */
function drag({ page, player }: Seat, how?: CardDrag) {
  const { currentTrick, hands } = readState();
  return dragCard(page, hands[player.id] ?? [], currentTrick, how);
}

const expectVersion = (version: number) =>
  waitFor(`version ${version}`, async () => game.match.version === version);

/** Waits until every phone shows the server's state and no card is moving. */
async function settle() {
  await game.settle();
  for (const { page } of game.table.seats) {
    await page.locator('.hokm-canvas canvas[aria-busy=true]').waitFor({ state: 'detached' });
  }
}

/** Makes Phaser fail on the next page load and calls `act` with the fallback board. */
async function withoutFramework({ page }: Seat, act: () => Promise<void>) {
  await page.addInitScript(() => {
    if (!sessionStorage.getItem('noFramework')) return;
    const listen = HTMLCanvasElement.prototype.addEventListener;
    HTMLCanvasElement.prototype.addEventListener = function (...parameters: Parameters<typeof listen>) {
      if (parameters[0] === 'pointerdown') throw new Error('no canvas');
      listen.apply(this, parameters);
    };
  });
  await page.evaluate(() => sessionStorage.setItem('noFramework', 'yes'));
  await page.reload();
  await act();
  await page.evaluate(() => sessionStorage.removeItem('noFramework'));
  await page.reload();
}

describe('a match of four phones', () => {
  beforeAll(async () => {
    await game.table.start();
  });
  beforeEach(async () => {
    await game.lay((state) => ({ ...state, ...turnFrom(Date.now()) }));
  });
  afterEach(settle);

  it('lets the hakem choose the trump also without the 2D framework', async () => {
    const hakem = seatOnTurn();
    await withoutFramework(hakem, async () => {
      const { page } = hakem;
      await page.getByText('شما حاکم هستید یکی را انتخاب کنید').waitFor();

      const suit = readState().hands[hakem.player.id]?.[0]?.suit ?? '';
      await page.locator(`.hokm-choice:has([aria-label$=${suit}])`).first().tap();
      await page.getByText('دست جدید').waitFor();
      expect(readState()).toMatchObject({ phase: 'playing', trumpSuit: suit });
    });
    await hakem.page.locator('.hokm-canvas canvas').waitFor();
  });

  it('takes a card from every seat and gives the trick to its winner', async () => {
    for (const _seat of game.table.seats) {
      const { version } = game.match;
      const card = await drag(seatOnTurn());
      await expectVersion(version + 1);
      expect(readState().lastPlay?.card).toEqual(card);
      await settle();
    }
    const { currentTrick, currentTurnUserId, trickLeaderUserId } = readState();
    expect(currentTrick).toEqual([]);
    expect(currentTurnUserId).toBe(trickLeaderUserId);
    for (const { page } of game.table.seats) await page.getByText(/(قرمز|آبی): 1/).waitFor();
  });

  it('plays the card beside the own badge on a low screen', async () => {
    const { page, player } = seatOnTurn();
    const size = page.viewportSize();
    await page.setViewportSize({ width: 360, height: 640 });
    // The first allowed card is now the leftmost one.
    await game.lay((state) => ({
      ...state,
      hands: { ...state.hands, [player.id]: sortHokmHand(state.hands[player.id] ?? []) },
    }));
    await settle();
    const { version } = game.match;
    await drag(seatOnTurn());
    await expectVersion(version + 1);
    if (size) await page.setViewportSize(size);
  });

  it('puts a card back that was not carried far, and plays it afterwards', async () => {
    const { version } = game.match;
    const seat = seatOnTurn();
    await drag(seat, { distance: 50 });
    await settle();
    expect(game.match.version).toBe(version);
    await drag(seat, { distance: 100, isLifted: true });
    await expectVersion(version + 1);
  });

  it('gives back a card that the server refuses', async () => {
    const seat = seatOnTurn();
    game.changeSilently();
    const { version } = game.match;
    const corrected = seat.phone.hear('game:sync');
    await drag(seat);
    await corrected;
    await settle();
    expect(game.match.version).toBe(version);
    await drag(seat);
    await expectVersion(version + 1);
  });

  it('goes on when the page is reloaded, or the time runs out, with a card in the hand', async () => {
    const seat = seatOnTurn();
    const countCards = () => readState().hands[seat.player.id]?.length ?? 0;
    const count = countCards();
    await drag(seat, {
      distance: 60,
      whileHeld: async () => {
        await seat.page.reload();
      },
    }).catch(() => {});
    await seat.page.locator('.hokm-canvas canvas').waitFor();
    await settle();
    expect(countCards()).toBe(count);
    await drag(seat, {
      distance: 120,
      whileHeld: async () => {
        await game.lay((state) => ({ ...state, ...turnFrom(0) }));
        await expect.poll(countCards).toBe(count - 1);
        // The next turns have the usual time, which a slow phone may miss.
        await game.lay((state) => ({ ...state, ...turnFrom(Date.now()) }));
      },
    });
    await settle();
    expect(countCards()).toBe(count - 1);
    const { version } = game.match;
    await drag(seatOnTurn());
    await expectVersion(version + 1);
  });

  it('hears no touch that belongs to a dialog', async () => {
    const seat = seatOnTurn();
    const { page } = seat;
    const { version } = game.match;
    await page.getByRole('button', { name: 'منوی بازی' }).tap();
    await page.getByText('آموزش بازی').tap();
    await page.getByText('آموزش حکم - مرحله 1').waitFor();
    await drag(seat);
    await settle();
    expect(game.match.version).toBe(version);
    const next = page.getByRole('button', { name: /مرحله بعد|پایان آموزش/ });
    while (await next.isVisible()) await next.tap();
    await settle();
    await drag(seat);
    await expectVersion(version + 1);
  });

  it('draws another deck on a new canvas', async () => {
    const { page } = seatOnTurn();
    const canvas = page.locator('.hokm-canvas canvas');
    await canvas.evaluate((element) => element.setAttribute('data-deck', 'old'));
    await game.lay((state) => ({ ...state, cardThemeItemId: 'hokm_pasoor_cards_royal' }));
    await page.locator('.hokm-canvas canvas:not([data-deck])').waitFor();
    await settle();
    const { version } = game.match;
    await drag(seatOnTurn());
    await expectVersion(version + 1);
  });

  it('keeps the name of a player who leaves, plays on for them, and ends', async () => {
    const leaver = game.table.seats[3];
    const others = game.table.seats.slice(0, 3);
    if (!leaver) throw new Error('Four phones are needed.');
    await leaver.page.getByRole('button', { name: 'منوی بازی' }).tap();
    await leaver.page.getByText('خروج از بازی').tap();
    await leaver.page
      .getByRole('button', { name: /خروج|ترک/ })
      .last()
      .tap();
    await leaver.page.waitForURL('**/games');
    await settle();
    for (const { page } of others) expect(await page.locator('body').innerText()).toMatch(/^مینا$/m);
    await game.lay((state) => ({ ...state, tricksWonByTeam: { red: 6, blue: 6 } }));
    await settle();
    while (readState().status === 'playing') {
      const { version } = game.match;
      if (readState().currentTurnUserId !== leaver.player.id) await drag(seatOnTurn());
      await waitFor('the next card', async () => game.match.version > version);
      if (readState().status === 'playing') await settle();
    }
    await Promise.all(others.map(({ page }) => page.getByText(/تیم (قرمز|آبی) با 7 دست برنده شد/).waitFor()));
    await Promise.all(others.map(({ page }) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
  });
});
