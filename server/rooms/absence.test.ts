import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { GameResultRecord } from '#rules/records/progression.ts';
import type { PaymentOrder } from '#rules/records/shop.ts';
import { readResults } from '../players/results.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { letTimePass, openAllGames, openRoom, reload, type Seat, start, until } from './testTable.ts';

const patience = vi.hoisted(() => ({ graceMs: 60_000 }));
vi.mock('./timing.ts', async (original) => ({
  ...(await original<typeof import('./timing.ts')>()),
  get graceMs() {
    return patience.graceMs;
  },
}));

let server: TestServer;
const seats: Seat[] = [];

beforeAll(async () => {
  server = await startTestServer();
  openAllGames(server);
});
let sara: TestPlayer;
let reza: TestPlayer;
let lastPhone = 9_173_340_010;
/** New ones for every test, as all together send more commands than one player may. */
beforeEach(async () => {
  lastPhone += 2;
  sara = await signIn(server, `0${lastPhone}`, 'سارا');
  reza = await signIn(server, `0${lastPhone + 1}`, 'رضا');
});
afterEach(async () => {
  patience.graceMs = 60_000;
  for (const { roomId, socket } of seats.splice(0)) {
    if (socket.connected) await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

/** A room of Sara's with Reza as her guest. */
async function open() {
  const [owner, guest] = await openRoom([sara, reza], 'tic_tac_toe');
  if (!owner || !guest) throw new Error('Two seats are needed.');
  seats.push(owner, guest);
  return { owner, guest };
}

const order = (player: TestPlayer) =>
  player.call<PaymentOrder>('POST', '/payments/create', {
    productType: 'subscription',
    productKey: 'sub_30',
  });

test('who stays away too long loses the room, then the match', async () => {
  const { guest, owner } = await open();
  patience.graceMs = 100;
  owner.socket.close();
  await until('the room is his', () => guest.room?.ownerId === reza.id);
  expect(guest.room?.players).toHaveLength(1);

  guest.socket.close();
  await until('he is away, too', () => !server.context.presence.isConnected(reza.id));

  patience.graceMs = 60_000;
  const again = await open();
  await start([again.owner, again.guest]);
  letTimePass(server, again.owner.matchId);
  // Who pays at the web gateway gets more time, but not for ever.
  const { orderId } = (await order(reza)).body;
  patience.graceMs = 100;
  again.guest.socket.close();
  const ends = new Set<string>();
  await until('his time was extended twice', () => {
    const end = again.owner.room?.players[1]?.disconnectedUntil;
    return end ? ends.add(end).size > 2 : false;
  });
  expect(again.owner.finished).toEqual([]);
  const { orders } = server.context.store;
  const made = orders.get(orderId);
  if (made) orders.put({ ...made, createdAt: new Date(Date.now() - 300_000).toISOString() });
  await until('she has won', () => again.owner.finished.length === 1);
  const { losers, score, winners } = again.owner.finished[0]?.result ?? {};
  expect({ losers, score, winners }).toEqual({
    winners: [sara.id],
    losers: [reza.id],
    score: { [sara.id]: 10, [reza.id]: -100 },
  });
  const results = (await reza.call<GameResultRecord[]>('GET', '/games/results/recent')).body;
  expect(results[0]).toMatchObject({ outcome: 'cancelled', score: -100 });

  const notices: string[] = [];
  for (let visit = 1; visit <= 2; visit += 1) {
    const socket = reza.connect();
    socket.on('room:absence-notice', ({ message }: { message: string }) => notices.push(message));
    await socket.emitWithAck('room:leave', { roomId: again.guest.roomId });
    socket.close();
  }
  expect(notices).toEqual([expect.stringContaining('100 امتیاز')]);
});

test('a payment keeps a place only until the player is back from it', async () => {
  const { guest, owner } = await open();
  await start([owner, guest]);
  letTimePass(server, owner.matchId);
  await order(reza);
  patience.graceMs = 300;
  const awayUntil = () => owner.room?.players[1]?.disconnectedUntil ?? '';
  guest.socket.close();
  await until('he is away', () => awayUntil() !== '');
  const first = awayUntil();
  await until('he has more time', () => awayUntil() > first);
  reload(guest, reza);
  await until('he is back', () => awayUntil() === '');

  const ends = new Set<string>();
  guest.socket.close();
  await until('she has won', () => {
    if (awayUntil()) ends.add(awayUntil());
    return owner.finished.length === 1;
  });
  expect(ends.size).toBe(1);
});

test('a match that all have left waits for who is paying', async () => {
  const { guest, owner } = await open();
  await start([owner, guest]);
  letTimePass(server, owner.matchId);
  await order(reza);
  patience.graceMs = 100;
  for (const { socket } of [guest, owner]) socket.close();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  reload(guest, reza);
  await until('he has won', () => guest.finished.length === 1);
  expect(guest.finished[0]?.result.winners).toEqual([reza.id]);
});

test('when all stay away too long nobody wins and nobody loses', async () => {
  const { guest, owner } = await open();
  await start([owner, guest]);
  patience.graceMs = 300;
  for (const { socket } of [owner, guest]) socket.close();
  const { store } = server.context;
  await until('the room is gone', () => store.rooms.get(owner.roomId) === undefined);
  for (const { player } of [owner, guest]) {
    expect(readResults(store, player.id).at(-1)).toMatchObject({ outcome: 'cancelled', score: 0 });
  }
});

test('who comes back first wins against one who stayed away too long', async () => {
  const { guest, owner } = await open();
  await start([owner, guest]);
  letTimePass(server, owner.matchId);
  patience.graceMs = 300;
  guest.socket.close();
  await until('he is away', () => owner.room?.players[1]?.isConnected === false);
  patience.graceMs = 60_000;
  owner.socket.close();
  await new Promise((resolve) => setTimeout(resolve, 400));
  reload(owner, sara);
  await until('she has won', () => owner.finished.length === 1);
  expect(owner.finished[0]?.result).toMatchObject({ winners: [sara.id], losers: [reza.id] });
});
