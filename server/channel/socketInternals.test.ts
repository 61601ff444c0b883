/*
 * Sends messages between a running server and a socket.io client to check the ways around
 * socket.io's layers: streamed frames, inputs read early and upload URLs rewritten on the way out.
 * One server and one signed-in player serve all tests; each test opens its own `socket`, which is
 * closed afterwards.
 */
import { io, type Socket } from 'socket.io-client';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { GameSnapshotMessage } from '#rules/records/realtime.ts';
import { storedUploadUrl } from '../files/origin.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let player: TestPlayer;
let socket: Socket;
beforeAll(async () => {
  server = await startTestServer();
  player = await signIn(server, '+989174450001');
});
afterEach(() => void socket.close());
afterAll(() => server.close());

/** `roomId` fills the message to any size. */
const snapshotOf = (roomId: string): GameSnapshotMessage => ({
  gameSlug: 'arena_3d',
  matchId: 'm',
  roomId,
  tick: 1,
  serverTime: 1,
  data: { players: [], endsAt: 0 },
});

const pause = () => new Promise((resolve) => setTimeout(resolve, 20));

test.each([
  ['a WebSocket', ['websocket'], false],
  ['polling', ['polling'], false],
  ['polling that became a WebSocket', ['polling', 'websocket'], true],
])('streamed messages of any length arrive whole between others: %s', async (_name, transports, upgrades) => {
  const { device, id, token } = player;
  // socket.io-client calls this for each connection, so the proof is made just when it is needed.
  const auth = (send: (data: object) => void) => send({ token, proof: device.prove() });
  socket = io(server.url, { transports, forceNew: true, auth });
  const heard: string[] = [];
  socket.on('game:snapshot', ({ roomId }: GameSnapshotMessage) => heard.push(roomId));
  socket.on('room:chat-ban-changed', () => heard.push('news'));
  await new Promise((resolve) => socket.once('connect', () => resolve(null)));
  // The client connects by polling and upgrades later. Without this wait the messages could still
  // go out by polling, and the case of an upgraded connection would not be tested.
  while (upgrades && socket.io.engine.transport.name !== 'websocket') await pause();

  const { stream, tellUser } = server.context;
  // Around the lengths at which a frame's header grows; Persian letters take two bytes.
  const texts = ['', 'س', 'a'.repeat(60), 'ب'.repeat(300), 'x'.repeat(65_600), 'ش'.repeat(40_000)];
  // The last text has 40,000 characters but 80,000 bytes: a frame header that counted characters
  // would announce too little, and the client would take the rest for another frame.
  for (const text of texts) {
    const { length } = heard;
    // A message that cannot be sent at once is dropped, so repeat it as a match does.
    while (heard.length === length) {
      stream([id], 'game:snapshot', snapshotOf(text));
      await pause();
    }
    tellUser(id, 'room:chat-ban-changed', { chatBanUntil: null });
    while (heard.at(-1) !== 'news') await pause();
  }
  // A repeated message may arrive more than once, so equal neighbours count as one: 'س', 'س',
  // 'news' becomes 'س', 'news'.
  expect(heard.filter((text, index) => text !== heard[index - 1])).toEqual(
    texts.flatMap((text) => [text, 'news']),
  );
});

const connected = async () => {
  socket = player.connect();
  await new Promise((resolve) => socket.once('connect', () => resolve(null)));
  return server.context.io.of('/').sockets.get(socket.id ?? '');
};

test('inputs of a match never reach the layers of socket.io, other events do', async () => {
  const ownEnd = await connected();
  const read: string[] = [];
  ownEnd?.onAny((event) => read.push(event));
  socket.emit('game:input', {});
  // `room:leave` follows the input on the same connection, and listeners run in the order they
  // were added, so `read` is complete when the promise resolves.
  await new Promise((resolve) => {
    ownEnd?.onAny(resolve);
    socket.emit('room:leave', {});
  });
  expect(read).toEqual(['room:leave']);
});

test('a broadcast names uploads under the origin that each phone uses', async () => {
  await connected();
  const shown = new Promise((resolve) => socket.once('game:snapshot', ({ roomId }) => resolve(roomId)));
  server.context.tellUser(player.id, 'game:snapshot', snapshotOf(storedUploadUrl('a.png')));
  expect(await shown).toBe(`${server.url}/uploads/Nuvaro/a.png`);
});
