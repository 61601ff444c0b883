/*
 * Floods, malforms and stalls socket connections to check what the server lets through, refuses or
 * cuts off. A helper opens a page and gathers its refusals and disconnect reasons in arrays, which
 * the tests poll and count. One server serves all tests, so they stay apart by signing in new
 * players, and their sockets are closed after each test.
 */
import type { Socket } from 'socket.io-client';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import WebSocket from 'ws';
import { until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let people = 0;
const sockets: Socket[] = [];
beforeAll(async () => {
  server = await startTestServer();
});
afterEach(() => {
  for (const socket of sockets.splice(0)) socket.close();
});
afterAll(() => server.close());

/** A new player each time: allowances belong to users. */
const newPlayer = () => {
  people += 1;
  return signIn(server, `+98917666${String(people).padStart(4, '0')}`);
};

async function connect(player: TestPlayer) {
  const socket = player.connect();
  // Listed before the wait, so that the socket is closed even if it never connects.
  sockets.push(socket);
  // The socket object outlives a reconnection, so both lists keep growing across one.
  const page = { socket, refusals: [] as string[], left: [] as string[] };
  socket.on('room:error', ({ message }: { message: string }) => page.refusals.push(message));
  socket.on('disconnect', (reason) => page.left.push(reason));
  await until('the page is connected', () => socket.connected);
  return page;
}

/**
 * No room has the id "gone", so a command that passes the limits yields this refusal; counting it
 * counts what came through.
 */
const roomGone = 'Room not found';
const tooMany = 'تعداد درخواست‌ها بیش از حد مجاز است.';

test('a phone that comes out of a tunnel with everything at once is heard in full', async () => {
  const { left, refusals, socket } = await connect(await newPlayer());
  // Both counts stay within the bursts of eventLimits.ts: 2000 of 5000 for stream, 50 of 60 for
  // change.
  for (let number = 0; number < 2000; number += 1) socket.emit('game:input', { seq: number });
  for (let number = 0; number < 50; number += 1) socket.emit('room:ready', { roomId: 'gone' });
  await until('every command is answered', () => refusals.length === 50);
  expect(new Set(refusals)).toEqual(new Set([roomGone]));
  expect(left).toEqual([]);
});

test('the allowance is the user’s, not the socket’s; beyond it he is told once, then cut off, and may come back', async () => {
  const player = await newPlayer();
  const pages = await Promise.all([connect(player), connect(player), connect(player)]);
  const flood = (count: number) => {
    for (const { socket } of pages) {
      for (let number = 0; number < count; number += 1) socket.emit('room:ready', { roomId: 'gone' });
    }
  };
  const heard = (text: string) => pages.flatMap(({ refusals }) => refusals.filter((one) => one === text));
  flood(100);
  await until('he is told', () => heard(tooMany).length > 0);
  // 300 commands meet a burst of 60 that refills by 5 a second, so a count below 80 leaves nearly
  // 4 seconds for the refill.
  expect(heard(roomGone).length).toBeLessThan(80);
  expect(heard(tooMany)).toHaveLength(1);
  expect(pages.flatMap(({ left }) => left)).toEqual([]);

  const neighbour = await connect(await newPlayer());
  flood(1000);
  await until('he is cut off', () => pages.every(({ left }) => left.length > 0));
  await until('he is back', () => pages.every(({ socket }) => socket.connected));
  expect(neighbour.left).toEqual([]);
});

test.each([
  ['half a packet', ['2["room:ready",{"roomId":']],
  ['a buffer without an event', [Buffer.alloc(1920)]],
  ['an event that waits for many buffers', ['59-["voice:frame",{}]']],
  ['a second handshake', ['0{"token":"x"}']],
  ['another namespace', ['2/staff,["room:ready",{}]']],
])('%s ends the connection', async (_name, packets) => {
  const { left, socket } = await connect(await newPlayer());
  // Written straight to the engine, past the encoder of the socket.io client, so that the packets
  // arrive as they stand.
  for (const packet of packets) socket.io.engine.write(packet);
  await until('it is closed', () => left.length > 0);
});

test.each([
  ['an unknown event', 'dev:game-pause', 10],
  ['an event that is too long', 'room:ready', 100_000],
])('%s is dropped, the next one is read', async (_name, event, length) => {
  const { left, refusals, socket } = await connect(await newPlayer());
  socket.emit(event, { roomId: 'x'.repeat(length) });
  socket.emit('room:ready', { roomId: 'gone' });
  await until('the next one is answered', () => refusals.includes(roomGone));
  // An overlong room:ready that got through would add a second one; its limit is 1000 characters.
  expect(refusals.filter((message) => message === roomGone)).toHaveLength(1);
  expect(left).toEqual([]);
});

test('whoever reads nothing is dropped before his messages fill the memory', async () => {
  const player = await newPlayer();
  const { socket } = await connect(player);
  const ownEnd = server.context.io.of('/').sockets.get(socket.id ?? '');
  const { transport } = socket.io.engine;
  if (!('ws' in transport && transport.ws instanceof WebSocket)) throw new Error('Not a WebSocket.');
  // Stops reading on the client, so that what the server sends piles up on its side.
  transport.ws.pause();
  const message = 'x'.repeat(100_000);
  // Ends at the disconnection, or after 1000 messages of 100,000 characters, about 100 MB, so that
  // the test cannot run forever.
  for (let number = 0; ownEnd?.connected && number < 1000; number += 1) {
    server.context.tellUser(player.id, 'chat:error', { message });
    await new Promise((resolve) => setImmediate(resolve));
  }
  expect(ownEnd?.connected).toBe(false);
});

test('the oldest page gives way when a user opens very many, and does not come back by itself', async () => {
  const player = await newPlayer();
  const pages: Awaited<ReturnType<typeof connect>>[] = [];
  for (let number = 0; number < 13; number += 1) pages.push(await connect(player));
  // The socket.io client does not reconnect after this reason, unlike after a lost transport, so
  // the count below stays at 12.
  await until('the first one has to go', () => pages[0]?.left[0] === 'io server disconnect');
  expect(pages.filter(({ socket }) => socket.connected)).toHaveLength(12);
});
