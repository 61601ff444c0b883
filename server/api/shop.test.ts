/*
 * Runs the shop, payments, referrals, collector, castle and game lists through real HTTP calls
 * against one test server. Each test gets two newly signed-in players, while the server and its
 * store are shared by the whole run. Tests set up gems, friendships or scores directly in the
 * store, act through the API and then compare both the answer and the stored account. Many send
 * the same call three times at once to show that it takes effect once.
 */
import { createPrivateKey, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SignedInAnswer } from '#rules/records/account.ts';
import type { CastleRequirements, GameListItem } from '#rules/records/progression.ts';
import type { PaymentOrder, ShopItem } from '#rules/records/shop.ts';
import type { DirectMessage } from '#rules/records/social.ts';
import { pairKey } from '../store/social.ts';
import { createPlayer, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

const disc = 'football_disc_blue_star';
/**
 * Has to agree with the catalogue's price for the disc, since the sums below are built on it.
 */
const discPrice = 120;
let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Grows by two before each test, so the first uses the endings 0002 and 0003 and the next 0004 and
 * 0005. No test meets an account that another has already given gems or items.
 */
let number = 0;
beforeEach(async () => {
  number += 2;
  sara = await signIn(server, `+98915000${String(number).padStart(4, '0')}`, 'سارا');
  reza = await signIn(server, `+98915000${String(number + 1).padStart(4, '0')}`, 'رضا');
});

/**
 * Reads the store anew on each call; a record kept from before a purchase would show the old
 * balance.
 */
const accountOf = (player: TestPlayer) => server.context.store.users.get(player.id);
/**
 * Starts all calls before waiting for any, then sorts the statuses, because which of them succeeds
 * does not matter.
 */
const times = (count: number, work: () => Promise<{ status: number }>) =>
  Promise.all(Array.from({ length: count }, work)).then((replies) =>
    replies.map(({ status }) => status).sort(),
  );

test('an item is bought once, with gems that are there', async () => {
  const buy = () => sara.call('POST', `/shop/game-items/${disc}/purchase`);
  expect((await buy()).body).toEqual({ message: 'جم کافی ندارید.' });
  // Enough for two discs, so the refusals below come from owning it already and not from a lack of
  // gems.
  server.give(sara, { gem: discPrice * 2 });
  expect(await times(3, buy)).toEqual([200, 409, 409]);
  expect(accountOf(sara)?.gem).toBe(discPrice);
  const { body } = await sara.call<ShopItem[]>('GET', '/shop/game-items');
  expect(body.filter(({ owned }) => owned).map(({ id }) => id)).toEqual([disc]);
  // An item bought for oneself leaves no effect waiting; only a gift does, as a later test shows.
  expect((await sara.call('GET', '/shop/game-items/pending-effects')).body).toEqual([]);
  expect((await sara.call('POST', '/shop/game-items/football_disc_blue_lines/purchase')).status).toBe(404);
});

// Makes single writes fail in turn and checks that the balance is as if nothing had happened, then
// that the same call succeeds.
test('a purchase that cannot be written in full costs nothing, and a payment is credited once', async () => {
  const { orders, ownedItems, users } = server.context.store;
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  // Only the next put throws; later ones reach the real store again. The parameter is typed never
  // so that stores of every record type fit.
  const failOnce = (records: { put: (record: never) => unknown }) =>
    vi.spyOn(records, 'put').mockImplementationOnce(() => {
      throw new Error('disk full');
    });
  const product = { productType: 'gems', productKey: 'gems_260' };
  const { orderId } = (await sara.call<PaymentOrder>('POST', '/payments/create', product)).body;
  const order = orders.get(orderId);
  // Marks the order as paid without visiting the gateway's page, so that the completing call has
  // to do the crediting.
  if (order) orders.put({ ...order, gatewayResult: 'paid' });
  const complete = () => sara.call('POST', '/payments/complete', { orderId });
  const buy = () => sara.call('POST', `/shop/game-items/${disc}/purchase`);
  // Each row names the store whose write fails, the call to make and the gems expected afterwards.
  // The rows build on each other: the payment fails twice at 0 gems and then brings 260, and the
  // purchase fails twice at 260 and then leaves 260 - 120 = 140.
  for (const [records, act, gems] of [
    [users, complete, 0],
    [orders, complete, 0],
    [null, complete, 260],
    [users, buy, 260],
    [ownedItems, buy, 260],
    [null, buy, 260 - discPrice],
  ] as const) {
    if (records) failOnce(records);
    expect([(await act()).status, accountOf(sara)?.gem]).toEqual([records ? 500 : 200, gems]);
  }
  // One logged error for each of the four failed writes, and none for the two calls that succeed.
  expect(complaint).toHaveBeenCalledTimes(4);
  vi.restoreAllMocks();
});

test('only own items are worn; the frame of the subscription ends with it', async () => {
  const select = (itemId: string | null, slot = 'disc', gameSlug = 'football') =>
    sara.call('POST', '/shop/game-items/select', { gameSlug, slot, itemId });
  expect((await select(disc)).body).toEqual({ message: 'Item not found' });
  server.give(sara, { gem: discPrice });
  await sara.call('POST', `/shop/game-items/${disc}/purchase`);
  // The disc is owned by now, so this 404 is about the wrong slot.
  expect((await select(disc, 'pitch')).status).toBe(404);
  expect((await select(disc)).body).toEqual({ itemId: disc });
  const inventory = () => sara.call('GET', '/shop/game-items/inventory?gameSlug=football');
  expect((await inventory()).body).toMatchObject({
    items: [{ id: disc, slot: 'disc', selected: true }],
    selections: { disc, pitch: null },
  });
  // Selecting null takes the item off without giving it up.
  await select(null);
  expect((await inventory()).body).toMatchObject({ selections: { disc: null } });

  // Asks as another player, since others have to see the frame too. The id "nobody" belongs to no
  // account and must be missing from the answer.
  const frameOf = async () => {
    const { body } = await reza.call<{ avatarFrameSelections: object }>('POST', '/subscriptions/status', {
      userIds: [sara.id, 'nobody'],
    });
    return body.avatarFrameSelections;
  };
  expect((await select('premium', 'avatar_frame', 'profile')).status).toBe(404);
  // The frame is not bought: a running subscription is what makes it selectable.
  server.give(sara, { subscriptionUntil: new Date(Date.now() + 60_000).toISOString() });
  expect((await select('premium', 'avatar_frame', 'profile')).status).toBe(200);
  expect(await frameOf()).toEqual({ [sara.id]: 'premium' });
  // Moves the end of the subscription into the past. The selection itself is not touched, yet the
  // frame has to disappear for others.
  server.give(sara, { subscriptionUntil: new Date(0).toISOString() });
  expect(await frameOf()).toEqual({ [sara.id]: null });
});

test('a gift costs ten gems, goes to friends and waits there with a message', async () => {
  const gift = () => sara.call('POST', `/shop/game-items/${disc}/gift`, { receiverId: reza.id });
  // 120 for the disc and 35 more: after the purchase 35 are left, and one gift at 10 leaves the 25
  // checked below.
  server.give(sara, { gem: discPrice + 35 });
  // Refused because the two are not friends yet, even though the gems are there.
  expect((await gift()).status).toBe(403);
  const id = pairKey(sara.id, reza.id);
  // Written straight to the store, which spares the test a request and its acceptance.
  server.context.store.friendships.put({
    id,
    userIds: [sara.id, reza.id],
    createdAt: new Date().toISOString(),
  });
  expect((await gift()).body).toEqual({ message: 'این آیتم را ندارید.' });
  await sara.call('POST', `/shop/game-items/${disc}/purchase`);
  // Only one of three simultaneous gifts goes through, so the fee is charged once.
  expect(await times(3, gift)).toEqual([200, 409, 409]);
  expect(accountOf(sara)?.gem).toBe(25);
  const [message] = server.context.store.directMessages.find('pair', id) as DirectMessage[];
  // The gift travels as a chat message in a fixed form: the item's id, a bar and its name, encoded
  // so that the name cannot break the form.
  expect(message?.message).toBe(`[ITEM_GIFT:${disc}|${encodeURIComponent('مهره ستاره آبی')}]`);
  expect((await reza.call('GET', '/shop/game-items/pending-effects')).body).toMatchObject([{ id: disc }]);
  // The effect waits for the receiver until the client reports it as shown; after that the list is
  // empty.
  await reza.call('POST', `/shop/game-items/${disc}/effect-shown`);
  expect((await reza.call('GET', '/shop/game-items/pending-effects')).body).toEqual([]);
});

describe('payments', () => {
  // The product type follows from the key: "gems_80" asks for gems and "sub_30" for a
  // subscription. An empty channel means the web gateway.
  const create = (productKey: string, channel = '') =>
    sara.call<PaymentOrder>('POST', `/payments${channel}/create`, {
      productType: productKey.startsWith('gems') ? 'gems' : 'subscription',
      productKey,
    });

  test('the gateway decides, the buyer is credited once', async () => {
    const { orderId, paymentUrl } = (await create('gems_80')).body;
    const complete = () => sara.call<PaymentOrder>('POST', '/payments/complete', { orderId });
    // Completing before the gateway has decided is no error; the order just stays pending.
    expect((await complete()).body.status).toBe('pending');
    // Redirects are not followed, so that the location header can be read.
    const paid = await fetch(`${server.url}${paymentUrl}`, {
      method: 'POST',
      body: new URLSearchParams({ choice: 'pay' }),
      redirect: 'manual',
    });
    expect(paid.headers.get('location')).toBe(`/payment/result?orderId=${orderId}&status=ok`);
    // Another player's order looks like one that does not exist.
    expect((await reza.call('POST', '/payments/complete', { orderId })).status).toBe(404);
    // The gems are there before the buyer has completed anything after paying, so the gateway's
    // own answer credits them. The completing calls that follow must add nothing.
    expect(accountOf(sara)?.gem).toBe(80);
    expect(await times(3, complete)).toEqual([200, 200, 200]);
    expect((await complete()).body.status).toBe('paid');
    expect(accountOf(sara)?.gem).toBe(80);
  });

  test('a cancelled payment stays cancelled; subscriptions add up', async () => {
    // Presses the given button and then "pay", so that a second press after a decision is always
    // part of the test. For "cancel" it must not revive the order, and for "pay" it must not
    // credit twice.
    const pay = async (choice: string) => {
      const { orderId, paymentUrl } = (await create('sub_30')).body;
      const page = await fetch(`${server.url}${paymentUrl}`);
      expect(await page.text()).toContain('۴۵٬۰۰۰ تومان');
      for (const press of [choice, 'pay']) {
        await fetch(`${server.url}${paymentUrl}`, {
          method: 'POST',
          body: new URLSearchParams({ choice: press }),
          redirect: 'manual',
        });
      }
      return (await sara.call<PaymentOrder>('POST', '/payments/complete', { orderId })).body.status;
    };
    expect(await pay('cancel')).toBe('failed');
    expect((await sara.call('GET', '/subscriptions/me')).body).toEqual({ active: false, expiresAt: null });
    expect([await pay('pay'), await pay('pay')]).toEqual(['paid', 'paid']);
    // Two subscriptions of 30 days have to end 60 days from now. Two digits of closeness allow
    // 0.005 days, about seven minutes, for the time the test takes.
    const days = (Date.parse(accountOf(sara)?.subscriptionUntil ?? '') - Date.now()) / 86_400_000;
    expect(days).toBeCloseTo(60, 2);
  });

  // Covers an unknown key, a key of the other type, and an unknown type. "constructor" is a name
  // that plain objects inherit, so a careless lookup would find something under it.
  test.each([
    ['gems', 'gems_81'],
    ['subscription', 'gems_80'],
    ['gems', 'constructor'],
    ['car', 'gems_80'],
  ])('there is no %s %s', async (productType, productKey) => {
    expect((await sara.call('POST', '/payments/create', { productType, productKey })).status).toBe(400);
  });

  test("a phone's purchase counts once, for its own product, with the store's signature", async () => {
    // The test server keeps its store key in its data folder; signing with it lets the test play
    // the part of the store.
    const key = createPrivateKey(readFileSync(join(server.context.options.dataFolder, 'test-store-key.pem')));
    // The token is both inside the signed text and beside it, and the cases below make the two
    // differ.
    const purchase = (productId: string, tokenId: string) => {
      const purchaseData = JSON.stringify({ store: 'myket', productId, purchaseToken: tokenId });
      return {
        tokenId,
        purchaseData,
        signature: sign('sha256', Buffer.from(purchaseData), key).toString('base64'),
      };
    };
    // Opens a new order for 260 gems unless one is given, and returns its id so that a case can
    // come back to it.
    const complete = async (proof: object, orderId?: string) => {
      const id = orderId ?? (await create('gems_260', '/myket')).body.orderId;
      const reply = await sara.call<PaymentOrder>('POST', '/payments/myket/complete', {
        orderId: id,
        ...proof,
      });
      return { ...reply, orderId: id };
    };
    const good = purchase('gems_260', 'token-1');
    // A genuine signature, but made for different purchase data.
    const false1 = { ...good, signature: purchase('gems_260', 'other').signature };
    expect((await complete(false1)).status).toBe(400);
    // The signed text names token-1, so a different token beside it is refused.
    expect((await complete({ ...good, tokenId: 'token-2' })).status).toBe(400);
    // Correctly signed, but for 80 gems while the order is for 260.
    expect((await complete(purchase('gems_80', 'token-3'))).status).toBe(400);
    const first = await complete(good);
    expect(first.body.status).toBe('paid');
    // The same proof for the same order repeats the first answer, as after a lost connection.
    expect((await complete(good, first.orderId)).body.status).toBe('paid');
    // Here the same token meets a new order: no error, but no more gems either.
    expect(await complete(good)).toMatchObject({ status: 200, body: { status: 'already_credited' } });
    expect(accountOf(sara)?.gem).toBe(260);

    const second = await complete(purchase('gems_260', 'token-4'));
    // The second order is paid with token-4; bringing token-1 to it again still finds that token
    // used.
    expect((await complete(good, second.orderId)).body.status).toBe('already_credited');
    // A fresh token cannot be spent on an order that is already paid, so the buyer is told of a
    // conflict.
    expect((await complete(purchase('gems_260', 'token-5'), second.orderId)).status).toBe(409);
    expect((await complete(purchase('gems_260', 'token-4'))).body.status).toBe('already_credited');
    // Two tokens were credited, 2 × 260 = 520, however many calls were made.
    expect(accountOf(sara)?.gem).toBe(520);
  });

  test('a store that cannot answer leaves the purchase to be brought again', async () => {
    // A separate server in production mode, where asking the store about this purchase ends in a
    // 503 and not in a refusal of the proof.
    const closed = await startTestServer({ isProduction: true });
    const buyer = await signIn(closed, '+989150009999');
    const { body } = await buyer.call<PaymentOrder>('POST', '/payments/bazaar/create', {
      productType: 'gems',
      productKey: 'gems_80',
    });
    const proof = { orderId: body.orderId, tokenId: 'x', purchaseData: '{}', signature: '' };
    expect((await buyer.call('POST', '/payments/bazaar/complete', proof)).status).toBe(503);
    await closed.close();
  });
});

test('an invitation counts once, and its rewards too', async () => {
  const codeOf = (player: TestPlayer) => accountOf(player)?.inviteCode;
  const enter = (player: TestPlayer, code: unknown) => player.call('POST', '/referrals/code', { code });
  // A player's own code is refused, but as it is a real code it does not count as a wrong guess.
  expect((await enter(reza, codeOf(reza))).status).toBe(400);
  expect((await enter(reza, codeOf(sara))).body).toEqual({ referredBy: { userId: accountOf(sara)?.userId } });
  expect((await enter(reza, codeOf(sara))).status).toBe(409);
  // Sara invited Reza, so she cannot be his invitee in turn. This refusal is not counted either,
  // which the five guesses below rely on.
  expect((await enter(sara, codeOf(reza))).status).toBe(400);
  const claim = (invites: number) => sara.call('POST', '/referrals/claim', { invites });
  expect(await times(3, () => claim(1))).toEqual([200, 409, 409]);
  // One invitee is enough for the first step only.
  expect((await claim(3)).status).toBe(409);
  expect(accountOf(sara)?.gem).toBe(20);
  expect((await sara.call('GET', '/referrals/summary')).body).toMatchObject({
    invitedCount: 1,
    rewards: [{ invites: 1, unlocked: true, claimed: true }, { invites: 3, unlocked: false }, {}, {}],
    invitees: [{ fullName: 'رضا' }],
  });

  // Five wrong codes are still answered as wrong; the sixth call meets the lock and is told how
  // long to wait.
  for (let guess = 0; guess < 5; guess += 1) expect((await enter(sara, 'wrong')).status).toBe(400);
  expect(await enter(sara, 'wrong')).toMatchObject({ status: 429, body: { retryAfter: expect.any(Number) } });
});

// Covers both directions: a bot does not count as an invitee, and staff acting as a bot cannot
// enter a code.
test('a bot as which staff act is nobody whom a player has invited', async () => {
  const { store } = server.context;
  const code = accountOf(sara)?.inviteCode;
  const [old, young] = store.users.find('role', 'bot');
  if (!old || !young) throw new Error('There are no bots.');
  // As staff could do it before.
  server.give(old, { referredBy: sara.id });
  // Makes the bot's account new enough to enter a code, so that being a bot is the only reason
  // left to refuse it.
  server.give(young, { createdAt: new Date().toISOString() });
  server.give(reza, { role: 'observer' });
  const { body } = await reza.call<SignedInAnswer>('POST', `/admin/bots/${young.id}/impersonate`, {});
  // The answer to impersonating has the form of a sign-in, so it makes a player whose calls run as
  // the bot.
  const asBot = createPlayer(server, body, reza.device);
  expect((await asBot.call('GET', '/referrals/summary')).body).toMatchObject({ canSubmitCode: false });
  expect((await asBot.call('POST', '/referrals/code', { code })).status).toBe(409);
  expect((await sara.call('GET', '/referrals/summary')).body).toMatchObject({
    invitedCount: 0,
    invitees: [],
  });
  // The stored link from the old bot to Sara exists, yet it unlocks no reward.
  expect((await sara.call('POST', '/referrals/claim', { invites: 1 })).status).toBe(409);
});

test('a miner gives its load once a cycle, however often it is tapped', async () => {
  const collect = () => sara.call('POST', '/games/collector/gems', {});
  expect((await collect()).status).toBe(409);
  // Puts the last collection 31 seconds back, which is past the cycle, and sets level 2, which
  // yields 2 gems. The XP miner is left as it was and must stay closed.
  server.give(sara, { lastGemCollectionAt: new Date(Date.now() - 31_000).toISOString(), gemMinerLevel: 2 });
  expect((await sara.call('GET', '/games/collector/status')).body).toMatchObject({
    gemSecondsLeft: 0,
    canCollectGem: true,
    gemAmount: 2,
    canCollectXp: false,
  });
  // The first collection restarts the cycle, so the two others come too early.
  expect(await times(3, collect)).toEqual([200, 409, 409]);
  expect(accountOf(sara)?.gem).toBe(2);
});

test('the castle grows when every level is reached, and brings its rewards', async () => {
  const { store } = server.context;
  const upgrade = () => sara.call('POST', '/games/castle/upgrade', {});
  expect((await upgrade()).status).toBe(409);
  const needs = (await sara.call<CastleRequirements>('GET', '/games/castle/requirements')).body;
  expect(needs).toMatchObject({ nextLevel: 2, playerLevel: { userLevel: 1, requiredLevel: 2 } });
  expect(needs.items).toHaveLength(2);
  // Enough for the player's own level, so the refusal that follows is due to the game levels
  // alone.
  server.give(sara, { xp: 80 });
  expect((await upgrade()).status).toBe(409);
  for (const { gameId } of needs.items) {
    store.gameScores.put({ id: `${sara.id}:${gameId}`, userId: sara.id, gameId, score: 80 });
  }
  // The second and third calls already face the needs of the next level, so one set of scores
  // lifts the castle once.
  expect(await times(3, upgrade)).toEqual([200, 409, 409]);
  expect(accountOf(sara)?.castleLevel).toBe(2);
  // The player owned nothing before, so the count of items equals the rewards of this level.
  expect(store.ownedItems.count('user', sara.id)).toBe(needs.rewardItems?.length);

  const games = (await sara.call<GameListItem[]>('GET', '/games')).body;
  // The castle may only demand levels in games that can be played, or it could never grow further.
  const playable = games.filter(({ status }) => status === 'active').map(({ id }) => id);
  server.give(sara, { xp: 10_000 });
  // XP and scores are set far above what is needed, so that only the choice of games and the new
  // level are tested. After level 4 the castle is complete.
  for (const level of [3, 4]) {
    const { items } = (await sara.call<CastleRequirements>('GET', '/games/castle/requirements')).body;
    for (const { gameId } of items) {
      expect(playable).toContain(gameId);
      store.gameScores.put({ id: `${sara.id}:${gameId}`, userId: sara.id, gameId, score: 10_000 });
    }
    expect((await upgrade()).body).toMatchObject({ success: true, newLevel: level });
  }
  expect((await sara.call('GET', '/games/castle/requirements')).body).toMatchObject({ isMaxLevel: true });
});

test('the lists of games and best players', async () => {
  const games = (await sara.call<{ slug: string; superVip: boolean }[]>('GET', '/games?vip=false')).body;
  expect(games.map(({ slug }) => slug)).toContain('chess');
  expect(games.some(({ superVip }) => superVip)).toBe(false);
  expect((await sara.call('GET', '/games?vip=true')).status).toBe(403);
  // More XP than anyone else has, so that Sara must lead the global board; superVip opens the list
  // refused just before.
  server.give(sara, { superVip: true, xp: 1_000_000 });
  expect((await sara.call('GET', '/games?vip=true')).status).toBe(200);
  const boards = (await sara.call<Record<string, { totalScore: number }[]>>('GET', '/games/leaderboard'))
    .body;
  expect(boards.global?.[0]).toMatchObject({ userUuid: sara.id });
  // She has no friends in this test, and the friends' board still includes the caller.
  expect(boards.friends).toMatchObject([{ userUuid: sara.id }]);
  const scores = boards.monthly?.map(({ totalScore }) => totalScore) ?? [];
  // Makes sure there are enough rows for the check of their order to mean something.
  expect(scores.length).toBeGreaterThan(5);
  expect(scores).toEqual(scores.toSorted((a, b) => b - a));
});
