/*
 * Plays staff's changes to games, shop items and castle levels against what players then see and
 * can do. An admin edits over HTTP while two players use the same server through calls and
 * sockets. The server and the accounts are shared by all the tests, so gems, subscriptions and
 * edited content last beyond the test that set them; a new test should pick a game or item that
 * the others leave alone.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { CastleRequirements, GameListItem } from '#rules/records/progression.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import type { AdminGameRecord, AdminShopItem, CastleUpgrade } from '#rules/records/staffContent.ts';
import { findGame, letTimePass, openRoom, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

/**
 * The shop test reprices this item and takes it off sale; the castle test needs the other one to
 * start off sale, so the two must differ.
 */
const disc = 'football_disc_blue_star';
const reward = 'football_disc_blue_lines';
let server: TestServer;
let admin: TestPlayer;
let sara: TestPlayer;
let reza: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  admin = await signIn(server, '+989220000001', 'مدیر');
  // The role is set after signing in, and the same session then makes the admin calls.
  server.give(admin, { role: 'admin' });
  sara = await signIn(server, '+989220000002', 'سارا');
  reza = await signIn(server, '+989220000003', 'رضا');
});
afterAll(() => server.close());

/**
 * Staff routes take ids, so the slug is looked up first. An unknown slug leaves the id undefined
 * and the request is still sent, which is how the 404 for 'nothing' comes about below.
 */
const setGame = async (slug: string, patch: object) => {
  const games = (await admin.call<AdminGameRecord[]>('GET', '/admin/games')).body;
  const id = games.find((game) => game.slug === slug)?.id;
  return admin.call<AdminGameRecord & { message?: string }>('PATCH', `/admin/games/${id}`, patch);
};

test('a closed game starts nothing new, and its running match is finished as ever', async () => {
  const [owner, guest] = await openRoom([sara, reza], 'tic_tac_toe');
  if (!owner || !guest) throw new Error('Two seats are needed.');
  // Waits until there are more errors than before the attempt, so the message of an earlier
  // refusal is not read as the answer to this one.
  const refusedStart = async () => {
    const count = owner.errors.length;
    owner.socket.emit('room:start-game', { roomId: owner.roomId });
    await until('the start is refused', () => owner.errors.length > count);
    return owner.errors.at(-1)?.message;
  };

  // Three refusals in one room, each with its own reason: the game is closed, then the owner has
  // no subscription, then the guest has none.
  expect((await setGame('tic_tac_toe', { status: 'inactive' })).body).toMatchObject({ status: 'inactive' });
  expect(await refusedStart()).toBe('این بازی در دسترس نیست.');
  await setGame('tic_tac_toe', { status: 'active', vip: true });
  expect(await refusedStart()).toBe('برای ورود به این بازی باید اشتراک فعال داشته باشید');
  // One hour from now is enough for the owner to pass, so the next refusal names Reza.
  server.give(sara, { subscriptionUntil: new Date(Date.now() + 3_600_000).toISOString() });
  expect(await refusedStart()).toBe('بازیکن «رضا» اشتراک فعال ندارد.');
  await setGame('tic_tac_toe', { vip: false });
  // The refused attempts left the room usable: the same two seats start once the game is open to
  // everybody.
  await start([owner, guest]);

  // The game closes while the match runs. The spaces around the new name are trimmed before it is
  // stored.
  await setGame('tic_tac_toe', { status: 'inactive', name: ' دوز ' });
  expect(await findGame(sara, 'tic_tac_toe')).toMatchObject({ status: 'inactive', name: 'دوز' });
  // A player outside the match sees the closed side of it: the game can still be found, but
  // opening a room gives 409.
  const other = await signIn(server, '+989220000004', 'مینا');
  const { id } = await findGame(other, 'tic_tac_toe');
  expect((await other.call('POST', `/games/${id}/rooms`)).status).toBe(409);
  letTimePass(server, guest.matchId);
  guest.socket.emit('game:leave', { roomId: guest.roomId, matchId: guest.matchId });
  // The guest's leaving ends the match in the owner's favour, and the score counts although the
  // game is inactive.
  await until('the match has a winner', () => owner.finished.length === 1);
  expect(owner.finished[0]?.result.winners).toEqual([sara.id]);
  expect((await findGame(sara, 'tic_tac_toe')).score).toBeGreaterThan(0);
  owner.socket.close();
  guest.socket.close();
});

test('a Super VIP game moves to the other list; one without a server side cannot be opened', async () => {
  await setGame('chess', { superVip: true });
  const slugsOf = async (path: string) =>
    (await sara.call<GameListItem[]>('GET', path)).body.map(({ slug }) => slug);
  // Sara looks before she has Super VIP and finds chess gone from the ordinary list; with it she
  // finds chess in the VIP list.
  expect(await slugsOf('/games')).not.toContain('chess');
  server.give(sara, { superVip: true });
  expect(await slugsOf('/games?vip=true')).toContain('chess');
  // A game without a server side is a conflict, 409. An unknown status, a blank name and one of 61
  // characters are invalid input, 400.
  const refused: [slug: string, patch: object, status: number][] = [
    ['mafia', { status: 'active' }, 409],
    ['chess', { status: 'gone' }, 400],
    ['chess', { name: '  ' }, 400],
    ['chess', { name: 'x'.repeat(61) }, 400],
    ['nothing', { vip: true }, 404],
  ];
  for (const [slug, patch, status] of refused) expect((await setGame(slug, patch)).status).toBe(status);
});

test('the price is the one that the buyer has seen; items taken from sale stay with their owners', async () => {
  // Sends a complete valid body with the patch laid over it, so that in the refusals at the end
  // one bad field is the sole cause.
  const set = (patch: object) =>
    admin.call<AdminShopItem>('PATCH', `/admin/game-items/${disc}`, {
      name: 'ستاره',
      priceGems: 200,
      isActive: true,
      ...patch,
    });
  // The price is optional; without it the query is left out altogether.
  const buy = (price?: number) =>
    reza.call('POST', `/shop/game-items/${disc}/purchase${price === undefined ? '' : `?price=${price}`}`);
  const offered = async (player: TestPlayer) =>
    (await player.call<ShopItem[]>('GET', '/shop/game-items')).body.find(({ id }) => id === disc);
  server.give(reza, { gem: 500 });

  expect((await set({})).body).toMatchObject({
    id: disc,
    priceGems: 200,
    gameSlug: 'football',
    slot: 'disc',
  });
  expect(await offered(reza)).toMatchObject({ name: 'ستاره', priceGems: 200 });
  // A buyer who still sees 120 is told the new price and pays nothing: the next purchase takes 200
  // from the full 500 and leaves 300.
  expect((await buy(120)).body).toEqual({ message: 'قیمت این آیتم تغییر کرده و اکنون 200 جم است.' });
  expect((await buy(200)).body).toMatchObject({ newGemCount: 300, name: 'ستاره' });
  await set({ isActive: false });
  // Off sale, the item disappears for Sara and cannot be bought, while Reza, who owns it, can
  // still put it on.
  expect(await offered(sara)).toBeUndefined();
  expect((await sara.call('POST', `/shop/game-items/${disc}/purchase`)).status).toBe(404);
  const wear = { gameSlug: 'football', slot: 'disc', itemId: disc };
  expect((await reza.call('POST', '/shop/game-items/select', wear)).status).toBe(200);

  // Zero, a fraction, a number sent as text and a blank name are refused.
  for (const patch of [{ priceGems: 0 }, { priceGems: 2.5 }, { priceGems: '12' }, { name: ' ' }]) {
    expect((await set(patch)).status).toBe(400);
  }
});

test("a castle level's conditions and rewards are those of the players' castle", async () => {
  const upgrades = async () => (await admin.call<CastleUpgrade[]>('GET', '/admin/castle-upgrades')).body;
  const second = (await upgrades()).find(({ level }) => level === 2);
  const quoridor = await findGame(sara, 'quoridor');
  // Two bodies for the same route: one without any condition or reward, one with all three filled.
  const empty = { requiredScores: {}, requiredPlayerLevel: null, rewardItemIds: [] };
  const full = { requiredScores: { [quoridor.id]: 3 }, requiredPlayerLevel: 5, rewardItemIds: [reward] };
  const edit = (body: object) =>
    admin.call<CastleUpgrade>('PATCH', `/admin/castle-upgrades/${second?.id}`, body);
  const castle = async () => (await sara.call<CastleRequirements>('GET', '/games/castle/requirements')).body;

  expect((await edit(full)).body).toMatchObject({
    level: 2,
    gameRequirements: [{ gameId: quoridor.id, requiredLevel: 3 }],
    rewardItems: [{ id: reward, gameSlug: 'football' }],
  });
  // The player's castle reads the level that staff have just saved, with no further step between.
  expect(await castle()).toMatchObject({
    nextLevel: 2,
    items: [{ slug: 'quoridor', requiredLevel: 3 }],
    playerLevel: { requiredLevel: 5 },
    rewardItems: [{ id: reward }],
  });
  // Two panels add missing levels at the same time as a third fills one.
  const add = (body: object) => admin.call<CastleUpgrade>('POST', '/admin/castle-upgrades', body);
  // An empty body for a level that exists returns it as it is: the required player level is still
  // 5, not null.
  expect((await add({ ...empty, level: 2 })).body.requiredPlayerLevel).toBe(5);
  const made = await Promise.all([add({ ...empty, level: 1 }), add({ ...empty, level: 1 })]);
  // Equal ids show that both requests ended at one stored level instead of making two.
  expect(made[0].body.id).toBe(made[1].body.id);

  const onSale = 'football_disc_neon_kitten';
  // These bodies go to the level that already holds the other reward. An item on sale is a
  // conflict, unknown ids are not found, and levels of 0 or 1.5 fail the schema.
  const refused: [object, number][] = [
    [{ ...full, rewardItemIds: [onSale] }, 409],
    [{ ...full, rewardItemIds: ['nothing'] }, 404],
    [{ ...full, requiredScores: { nothing: 2 } }, 404],
    [{ ...full, requiredPlayerLevel: 0 }, 400],
    [{ ...full, requiredScores: { [quoridor.id]: 1.5 } }, 400],
  ];
  for (const [body, status] of refused) expect((await edit(body)).status).toBe(status);
  const sale = { name: 'خط‌ها', priceGems: 80, isActive: true };
  await admin.call('PATCH', `/admin/game-items/${reward}`, sale);
  // The level held this reward before it went on sale, so the unchanged body is still accepted.
  expect((await edit(full)).status).toBe(200);

  // Clearing the conditions lets Sara upgrade without playing for them. The reward is sent again
  // because an edit replaces the whole list.
  expect((await edit({ ...empty, rewardItemIds: [reward] })).status).toBe(200);
  // The reward carries the name that staff gave it in the shop a moment ago.
  expect((await sara.call('POST', '/games/castle/upgrade')).body).toMatchObject({
    newLevel: 2,
    rewardItems: [{ id: reward, name: 'خط‌ها' }],
  });
  // The answer alone does not prove delivery, so the store is asked for the item under the
  // player's id and the item's id.
  expect(server.context.store.ownedItems.get(`${sara.id}:${reward}`)).toBeDefined();
});
