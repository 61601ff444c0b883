/*
 * Plays hokm with four players on a real server, two of them through phone pages and the others
 * through messages. A test usually lays a state on the table, waits until the phones have settled,
 * acts, and then compares the server's version and state with what it expects. The match and the
 * pages are shared by all tests, so each begins with a fresh deal and ends by waiting for rest.
 * The last test finishes the match and must stay last.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { gatheringMs } from '#features/game/hokm-pasoor/dealTiming.ts';
import { createHokmDeck, getPlayableHokmCards, sortHokmHand } from '#rules/hokm/cards.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { HokmServerState } from '#server/games/hokm/hokm.ts';
import { type CardDrag, dealHokm, dragCard } from './kit/hokmHand.ts';
import { LayableTable, lowerQuality, turnFrom } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';
import { hurryBots } from './kit/server.ts';

// Called while the module loads, before the table is opened.
hurryBots();

/** Two players have phones, the others only send messages. */
let game: LayableTable<HokmServerState>;
let owner: Seat;
let guest: Seat;
beforeAll(async () => {
  game = await LayableTable.open('hokm_pasoor', [], lowerQuality, ['رضا', 'مینا']);
  [owner, guest] = game.table.seats;
});
afterAll(() => game?.close());

/**
 * The match as the server holds it, not as a phone shows it.
 */
const readState = () => game.match.state as HokmServerState;

/** Drags the first allowed card of the player's hand, by default onto the table. */
function drag({ page, player }: Seat, how?: CardDrag) {
  // The trick on the table decides which cards of the hand are allowed.
  const { currentTrick, hands } = readState();
  return dragCard(page, hands[player.id] ?? [], currentTrick, how);
}

/**
 * Asks for the exact version, so one move too many fails as well as a missing one.
 */
const expectVersion = (version: number) =>
  waitFor(`version ${version}`, async () => game.match.version === version);

/** The player on turn plays his first allowed card: with the finger if he has a phone. */
async function playNext() {
  // The version is taken before the move, because the move is based on it and has to raise it by
  // exactly one. With a phone, the card that was really dragged replaces the expected one in the
  // final comparison.
  const { id, version } = game.match;
  const { currentTrick, currentTurnUserId, hands } = readState();
  const isOnTurn = ({ player }: { player: { id: string } }) => player.id === currentTurnUserId;
  const seat = game.table.seats.find(isOnTurn);
  const companion = game.table.companions.find(isOnTurn);
  let [card] = getPlayableHokmCards(hands[currentTurnUserId ?? ''] ?? [], currentTrick);
  if (seat) card = await drag(seat);
  else if (companion && card) {
    // A companion has no page, so the move is sent as the message a client would send, with an
    // action id that differs for each version.
    const move = { type: 'hokm_pasoor:play', payload: { cardId: cardKey(card) } };
    const action = { ...move, matchId: id, actionId: `card ${version}`, baseVersion: version };
    await game.table.command(companion.player, [socketEvents.gameAction, action]);
  }
  await expectVersion(version + 1);
  expect(readState().lastPlay?.card).toEqual(card);
}

/**
 * Waits until no canvas matches as busy, which is also the case when there is no canvas.
 */
const restOf = (page: Page) =>
  page.locator('.hokm-canvas canvas[aria-busy=true]').waitFor({ state: 'detached' });

/** Waits until every phone shows the server's state and no card is moving. */
async function settle() {
  // The order matters: before the new state has arrived, a canvas may be at rest only because its
  // movement has not begun.
  await game.settle();
  for (const { page } of game.table.seats) await restOf(page);
}

const deal = (state: HokmServerState) => dealHokm(state, owner.player.id);

/** The owner has four cards and chooses the trump. */
function dealToHakem(state: HokmServerState): HokmServerState {
  const { id } = owner.player;
  // Dealing takes the hakem's four cards out of this deck. The hands are built before deckCount is
  // read, so the count is that of the cards left.
  const deck = createHokmDeck();
  return {
    ...deal(state),
    phase: 'choosing_trump',
    trumpSuit: null,
    hakemUserId: id,
    players: state.players.map((player) => ({ ...player, handCount: player.id === id ? 4 : 0 })),
    hands: Object.fromEntries(
      state.players.map((player) => [player.id, player.id === id ? deck.splice(0, 4) : []]),
    ),
    deck,
    deckCount: deck.length,
  };
}

/** Until the returned function is called, no canvas for the 2D framework can be created on the page. */
async function refuseCanvases(page: Page) {
  // The handle keeps the original method inside the page, where the returned function puts it
  // back.
  const listen = await page.evaluateHandle(() => {
    const { addEventListener } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.addEventListener = function (
      ...parameters: Parameters<typeof addEventListener>
    ) {
      // The framework listens for this event when it sets up a canvas, so the error stops it
      // there. Other listeners are added as usual.
      if (parameters[0] === 'pointerdown') throw new Error('no canvas');
      addEventListener.apply(this, parameters);
    };
    return addEventListener;
  });
  return () =>
    listen.evaluate((addEventListener) => {
      HTMLCanvasElement.prototype.addEventListener = addEventListener;
    });
}

/** The page's next timer of this length ends when the returned function is called. */
async function holdTimer(page: Page, length: number) {
  // Timers of other lengths pass through. The first with the given length is kept instead of
  // started, and the real setTimeout is restored at once, so later ones run normally.
  const timer = await page.evaluateHandle((length) => {
    const { setTimeout } = window;
    const held = { end: () => {} };
    const hold = (callback: () => void, ms?: number) => {
      if (ms !== length) return setTimeout(callback, ms);
      held.end = callback;
      Object.assign(window, { setTimeout });
      return 0;
    };
    Object.assign(window, { setTimeout: hold });
    return held;
  }, length);
  // The callback is looked up at the time of the call; if no timer has been caught yet, nothing
  // happens.
  return () => timer.evaluate(({ end }) => end());
}

/** Another finger than that of `dragCard` touches the table and stays there. */
const touchTable = (page: Page) =>
  page.locator('.hokm-canvas canvas').evaluate((target) => {
    const { height, left, top, width } = target.getBoundingClientRect();
    const place = { clientX: left + width / 2, clientY: top + height / 2 };
    // Its own identifier sets this finger apart, and since no touchend follows, it counts as still
    // down.
    const touch = new Touch({ identifier: 99, target, ...place });
    target.dispatchEvent(new TouchEvent('touchstart', { cancelable: true, changedTouches: [touch] }));
  });

describe('a match of four players', () => {
  beforeAll(async () => {
    await game.table.start();
  });
  beforeEach(async () => {
    await game.lay(deal);
    await settle();
  });
  // Movements must not reach into the next test.
  afterEach(settle);

  it('draws another deck on a new canvas, and lets the hakem choose the trump also without one', async () => {
    const canvasOf = ({ page }: Seat) => page.locator('.hokm-canvas canvas');
    // The mark tells the old canvas from a new one: a canvas without it must have been created
    // later.
    await canvasOf(guest).evaluate((element) => element.setAttribute('data-deck', 'old'));
    const allowCanvases = await refuseCanvases(owner.page);
    await game.lay((state) => ({ ...dealToHakem(state), cardThemeItemId: 'hokm_pasoor_cards_royal' }));
    await owner.page.getByText('شما حاکم هستید یکی را انتخاب کنید').waitFor();
    expect(await canvasOf(owner).count()).toBe(0);
    await guest.page.locator('.hokm-canvas canvas:not([data-deck])').waitFor();
    // Who waits may write.
    await guest.page.getByText('حاکم در حال انتخاب حکم است').waitFor();
    await guest.page.getByRole('button', { name: 'یه چیزی بنویس...' }).tap();
    await guest.page.getByRole('dialog', { name: 'چت اتاق' }).waitFor();
    await guest.page.keyboard.press('Escape');

    // Any suit will do; that of the hakem's first card is certain to exist.
    const suit = readState().hands[owner.player.id]?.[0]?.suit ?? '';
    await owner.page.locator(`.hokm-choice:has([aria-label$=${suit}])`).first().tap();
    await owner.page.getByText('دست جدید').waitFor();
    expect(readState()).toMatchObject({ phase: 'playing', trumpSuit: suit });

    // The next change of deck calls for a new canvas, which can now be created.
    await allowCanvases();
    await game.lay((state) => ({ ...state, cardThemeItemId: null }));
    await canvasOf(owner).waitFor();
    await settle();
    await playNext();
    await settle();
    await playNext();
  });

  it('takes a card from every seat and gives the trick to its winner', async () => {
    // One card from each player completes the trick, so the table is empty again and the winner
    // leads.
    for (const _player of readState().players) {
      await playNext();
      await settle();
    }
    const { currentTrick, currentTurnUserId, trickLeaderUserId } = readState();
    expect(currentTrick).toEqual([]);
    expect(currentTurnUserId).toBe(trickLeaderUserId);
    // Either team may have won, so the pattern accepts both.
    for (const { page } of game.table.seats) await page.getByText(/(قرمز|آبی): 1/).waitFor();
  });

  it('plays the card beside the own badge on a low screen', async () => {
    const { page, player } = owner;
    // Remembered because later tests use the same page.
    const size = page.viewportSize();
    await page.setViewportSize({ width: 360, height: 640 });
    // The first allowed card is now the leftmost one.
    await game.lay((state) => ({
      ...state,
      hands: { ...state.hands, [player.id]: sortHokmHand(state.hands[player.id] ?? []) },
    }));
    await settle();
    await playNext();
    if (size) await page.setViewportSize(size);
  });

  it('puts a card back that was not carried far, and plays it afterwards', async () => {
    const { version } = game.match;
    // The card is let go after 50 pixels and must not count as played; the 100 further down are
    // enough.
    await drag(owner, { distance: 50 });
    await settle();
    expect(game.match.version).toBe(version);
    await drag(owner, { distance: 100, isLifted: true });
    await expectVersion(version + 1);
  });

  it('plays a card that was pulled while the last trick was still being gathered', async () => {
    await game.lay((state) => {
      const others = state.players.filter(({ id }) => id !== owner.player.id);
      const clubs = createHokmDeck().filter(({ suit }) => suit === 'clubs');
      // With nothing but trumps the owner takes every trick.
      const trumps = createHokmDeck().filter(({ suit }) => suit === 'hearts');
      // The other three have already played a club each, so the owner's next card completes the
      // trick.
      const currentTrick = others.flatMap(({ id }, index) => {
        const card = clubs[index];
        return card ? [{ userId: id, card }] : [];
      });
      return {
        ...state,
        currentTrick,
        trickLeaderUserId: others[0]?.id ?? null,
        hands: { ...state.hands, [owner.player.id]: trumps },
      };
    });
    await settle();
    const { version } = game.match;
    const hand = readState().hands[owner.player.id] ?? [];
    // Has to be in place before the first card is dragged, since that card completes the trick and
    // starts the gathering.
    const endGathering = await holdTimer(owner.page, gatheringMs);
    const first = await drag(owner);
    const rest = hand.filter((card) => cardKey(card) !== cardKey(first));
    // While the second card is held, another finger touches the table and the gathering ends.
    // Neither may make the player lose the card.
    const whileHeld = async () => {
      await touchTable(owner.page);
      await endGathering();
      await restOf(owner.page);
    };
    await dragCard(owner.page, rest, [], { whileHeld });
    // One version for the card that ended the trick and one for the card pulled meanwhile.
    await expectVersion(version + 2);
  });

  it('gives back a card that the server refuses', async () => {
    game.changeSilently();
    // Read after the silent change, so the same number at the end means that the dragged card was
    // not accepted.
    const { version } = game.match;
    // Listening begins before the drag, so that a quick correction is not missed.
    const corrected = owner.phone.hear('game:sync');
    await drag(owner);
    await corrected;
    await settle();
    expect(game.match.version).toBe(version);
    await playNext();
  });

  it('goes on when the page is reloaded, or the time runs out, with a card in the hand', async () => {
    const countCards = () => readState().hands[owner.player.id]?.length ?? 0;
    const count = countCards();
    // The reload takes the page away in the middle of the gesture, so the drag may fail; what
    // counts is that the hand is still complete.
    await drag(owner, {
      distance: 60,
      whileHeld: async () => {
        await owner.page.reload();
      },
    }).catch(() => {});
    await owner.page.locator('.hokm-canvas canvas').waitFor();
    await settle();
    expect(countCards()).toBe(count);
    await drag(owner, {
      distance: 120,
      whileHeld: async () => {
        // A turn that began at time 0 is long over, so the server plays a card for the owner,
        // whose finger still holds one.
        await game.lay((state) => ({ ...state, ...turnFrom(0) }));
        await expect.poll(countCards).toBe(count - 1);
        // The next turns have the usual time, which a slow phone may miss.
        await game.lay((state) => ({ ...state, ...turnFrom(Date.now()) }));
      },
    });
    await settle();
    // Letting go afterwards must not play a second card.
    expect(countCards()).toBe(count - 1);
    await playNext();
  });

  it('shows the table together with its cards', async () => {
    const { page } = owner;
    let showPictures = () => {};
    // The promise stays resolved once showPictures has run, so pictures on later loads are not
    // held up.
    const pictures = new Promise<void>((resolve) => {
      showPictures = resolve;
    });
    await page.exposeFunction('awaitPictures', () => pictures);
    // Runs in each new document before the app's scripts, so it takes effect with the reload
    // below.
    await page.addInitScript(`
      const decode = createImageBitmap;
      createImageBitmap = async (...picture) => {
        // The app starts only with its own pictures.
        if (document.querySelector('.match-screen')) await awaitPictures();
        return decode(...picture);
      };
    `);
    await page.reload();
    await page.getByText('در حال بارگذاری بازی…').waitFor();
    const canvas = page.locator('.hokm-canvas canvas');
    expect(await canvas.isVisible()).toBe(false);
    showPictures();
    await canvas.waitFor();
    // Set with the first frame that has cards.
    expect(await canvas.getAttribute('aria-busy')).not.toBeNull();
  });

  it('hears no touch that belongs to a dialog', async () => {
    const { page } = owner;
    const { version } = game.match;
    await page.getByRole('button', { name: 'منوی بازی' }).tap();
    await page.getByText('آموزش بازی').tap();
    await page.getByText('آموزش حکم - مرحله 1').waitFor();
    // The finger moves where the card lies, but the tutorial covers it, so the version must stay
    // the same.
    await drag(owner);
    await settle();
    expect(game.match.version).toBe(version);
    const next = page.getByRole('button', { name: /مرحله بعد|پایان آموزش/ });
    // The button changes its label on the last step; the loop ends when it has gone.
    while (await next.isVisible()) await next.tap();
    await settle();
    await playNext();
  });

  it('keeps the name of a player who leaves, plays on for them, and ends', async () => {
    await guest.page.getByRole('button', { name: 'منوی بازی' }).tap();
    await guest.page.getByText('خروج از بازی').tap();
    await guest.page
      .getByRole('button', { name: /خروج|ترک/ })
      .last()
      .tap();
    await guest.page.waitForURL('**/games');
    await settle();
    // The pattern wants the name on a line of its own.
    expect(await owner.page.locator('body').innerText()).toMatch(/^سارا$/m);
    // With six tricks each, the next trick gives one team its seventh and ends the match.
    await game.lay((state) => ({ ...state, tricksWonByTeam: { red: 6, blue: 6 } }));
    await settle();
    while (readState().status === 'playing') {
      const { version } = game.match;
      // The guest has left, so on that turn the test only waits for the server to play.
      if (readState().currentTurnUserId !== guest.player.id) await playNext();
      await waitFor('the next card', async () => game.match.version > version);
      // Once the match is over, there may be no table left to settle.
      if (readState().status === 'playing') await settle();
    }
    await owner.page.getByText(/تیم (قرمز|آبی) با 7 دست برنده شد/).waitFor();
    await owner.page.waitForURL(`**/rooms/${game.table.roomId}`);
  });
});
