/*
 * Drives voice chat through a running server with four players: three members of one room and a
 * fourth in a room of his own. A test acts through `say`, `join` or a socket, then calls `news`,
 * which waits until messages have passed both ways and returns what each person heard, in the
 * order of `everybody`. Players and rooms are new for each test, while the server and the count of
 * phone numbers last for the whole file.
 */
import type { Socket } from 'socket.io-client';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import type { RoomRecord } from '#rules/records/room.ts';
import type { VoiceJoinAck } from '#rules/records/voice.ts';
import { findGame, openRoom } from '../rooms/testTable.ts';
import type { User } from '../store/accounts.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

interface Voice {
  player: TestPlayer;
  socket: Socket;
  /** Events received since the last check. */
  heard: [string, object][];
}

let server: TestServer;
let players: TestPlayer[];
let roomId: string;
let sara: Voice;
let reza: Voice;
let mina: Voice;
/** Talks in a room of his own. */
let omid: Voice;
/**
 * A function, because tests put new connections into these variables. The order fixes each
 * person's place in the expected lists.
 */
const everybody = () => [sara, reza, mina, omid];

const frame = Buffer.alloc(1920, 7);
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

const give = ({ player }: Voice, traits: Partial<User>) => server.give(player, traits);

function connect(index: number): Voice {
  const player = players[index]!;
  const voice: Voice = { player, socket: player.connect(), heard: [] };
  // Added before the connection can open, so no early event is missed.
  voice.socket.onAny((name: string, message) => {
    if (name.startsWith('voice:')) voice.heard.push([name, message]);
  });
  return voice;
}

const join = ({ socket }: Voice): Promise<VoiceJoinAck> => socket.emitWithAck('voice:join', { roomId });
/**
 * Names the shared room even when `omid` speaks, who is not a member of it.
 */
const say = ({ socket }: Voice, event: string, message: object = {}) =>
  socket.emit(`voice:${event}`, { roomId, ...message });

/** Events of each person, after all earlier messages have arrived. */
async function news() {
  // The join serves only for its answer. The first round shows that the server has read what each
  // person sent before. What it passed on may still be behind another person's first answer, so a
  // second round waits for that too.
  for (const _ of ['said', 'heard']) {
    await Promise.all(everybody().map(({ socket }) => socket.emitWithAck('voice:join', { roomId: '' })));
  }
  // `splice(0)` empties the array in place, so the listener from `connect` goes on filling the
  // same one.
  return everybody().map(({ heard }) => heard.splice(0));
}

beforeAll(async () => {
  server = await startTestServer();
});
/**
 * Not reset between tests, so no two sign-ins of this file share a number.
 */
let lastPhone = 989174440000;
beforeEach(async () => {
  // New players: `news` asks so often that all tests together would go beyond one player's allowance.
  players = await Promise.all(
    ['سارا', 'رضا', 'مینا', 'امید'].map((name) => {
      // Raised before `signIn` is called, and `map` runs its callbacks one after another, so
      // sign-ins that overlap still get different numbers.
      lastPhone += 1;
      return signIn(server, `+${lastPhone}`, name);
    }),
  );
  const seats = await openRoom(players.slice(0, 2), 'tic_tac_toe');
  for (const { socket } of seats) socket.close();
  roomId = seats[0]?.roomId ?? '';
  const { rooms } = server.context.store;
  const room = rooms.get(roomId);
  const [member] = room?.members ?? [];
  if (!room || !member) throw new Error('The room is gone.');
  // Adds the third member directly to the stored record, as a copy of the first with another user
  // and seat.
  rooms.put({ ...room, members: [...room.members, { ...member, userId: players[2]!.id, seatIndex: 2 }] });
  [sara, reza, mina, omid] = [connect(0), connect(1), connect(2), connect(3)];
  // One after another, because the first test expects `reza` before `mina` in the list of
  // participants.
  for (const person of [sara, reza, mina]) await join(person);
  const game = await findGame(omid.player, 'tic_tac_toe');
  const other = (await omid.player.call<RoomRecord>('POST', `/games/${game.id}/rooms`, {})).body;
  expect(await omid.socket.emitWithAck('voice:join', { roomId: other.id })).toEqual({ participants: [] });
  // Discards the events of these joins, so each test starts with nothing heard.
  await news();
});
afterEach(async () => {
  for (const person of everybody()) {
    give(person, { subscriptionUntil: null, chatBanUntil: null });
    await person.socket.emitWithAck('room:leave', { roomId });
    person.socket.close();
  }
});
afterAll(() => server.close());

test('members join, come back with a new page, and leave', async () => {
  const user = { userUuid: sara.player.id, isMuted: true, isDeafened: false };
  say(reza, 'deafened-state', { isDeafened: true });
  await news();
  const old = sara.socket;
  sara = connect(0);
  expect((await join(sara)).participants).toMatchObject([
    { userUuid: reza.player.id, isDeafened: true },
    { userUuid: mina.player.id, isDeafened: false },
  ]);
  const joined = [['voice:user-joined', { roomId, user }]];
  expect(await news()).toMatchObject([[], joined, joined, []]);

  // Messages of the replaced page are ignored.
  old.emit('voice:leave', { roomId });
  // `news` asks only through the current sockets, so the old one needs its own answer to show that
  // its `voice:leave` has been read.
  await old.emitWithAck('voice:join', { roomId: '' });
  old.close();
  expect(await news()).toEqual([[], [], [], []]);

  const left = [['voice:user-left', { roomId, userId: sara.player.id }]];
  say(sara, 'leave');
  expect(await news()).toEqual([[], left, left, []]);
});

test.each<[string, (newer: Socket) => unknown]>([
  ['closed', (newer) => newer.close()],
  ['left', (newer) => newer.emit('voice:leave', { roomId })],
])('a page hears when a newer one replaces it, and when that one is %s', async (_what, end) => {
  const newer = sara.player.connect();
  await newer.emitWithAck('voice:join', { roomId });
  const [heard] = await news();
  expect(heard).toEqual([['voice:replaced', { roomId }]]);
  await end(newer);
  // Polled, because `end` does not wait for the server. This reads `heard` without emptying it;
  // the earlier `news` has already removed `voice:replaced`.
  await expect.poll(() => sara.heard).toEqual([['voice:user-left', { roomId, userId: sara.player.id }]]);
  newer.close();
});

// The table is built before `beforeEach` runs, so each action is a function that reads `reza`,
// `sara` and `roomId` only when called.
test.each<[string, () => unknown]>([
  ['a lost connection', () => reza.socket.close()],
  ['leaving the room', () => reza.socket.emit('room:leave', { roomId })],
  ['being removed', () => sara.socket.emit('room:kick', { roomId, userId: reza.player.id })],
  [
    'a chat ban',
    async () => {
      give(sara, { role: 'admin' });
      const ban = { untilDate: '1450/01/01', untilTime: '10:00' };
      await sara.player.call('POST', `/admin/users/${reza.player.id}/chat-ban`, ban);
      give(sara, { role: 'normal' });
    },
  ],
])('%s ends the voice', async (_what, end) => {
  await end();
  await expect.poll(() => sara.heard).toContainEqual(['voice:user-left', { roomId, userId: reza.player.id }]);
  // `afterEach` waits for an answer from everybody, which a closed socket would never get.
  if (!reza.socket.connected) reza = connect(1);
});

test('who is not a member, is banned or plays a tool gets a reason', async () => {
  expect(await join(omid)).toEqual({ error: 'اتاق پیدا نشد' });
  give(mina, { chatBanUntil: inAnHour() });
  expect((await join(mina)).error).toContain('منع شده');
  const { rooms } = server.context.store;
  const room = rooms.get(roomId);
  if (room) rooms.put({ ...room, slug: 'model_viewer' });
  expect((await join(sara)).error).toContain('گفت‌وگوی صوتی ندارد');
  // The change was made on a copy, so `room` still holds the record to put back.
  if (room) rooms.put(room);
});

test('only subscribers talk, and frames reach only those who were named', async () => {
  const unmute = () => say(sara, 'mute-state', { isMuted: false });
  // Also names `omid`, who is in another room, and `sara` herself; only `reza` may hear it. `mina`
  // is in the room but not named.
  const talk = (data: Uint8Array = frame) =>
    say(sara, 'frame', { seq: 0, data, targetUserIds: [reza.player.id, omid.player.id, sara.player.id] });
  unmute();
  talk();
  expect(await news()).toEqual([[], [], [], []]);

  give(sara, { subscriptionUntil: inAnHour() });
  const userId = sara.player.id;
  const unmuted = ['voice:mute-state', { roomId, userId, isMuted: false }];
  unmute();
  expect(await news()).toEqual([[], [unmuted], [unmuted], []]);
  talk();
  expect(await news()).toEqual([[], [['voice:frame', { roomId, userId, data: frame }]], [], []]);
  // Two bytes short of a full frame, so it is not passed on; neither is the full frame sent after
  // muting.
  talk(frame.subarray(2));
  say(sara, 'mute-state', { isMuted: true });
  say(sara, 'frame', { seq: 1, data: frame, targetUserIds: [reza.player.id] });
  const muted = ['voice:mute-state', { roomId, userId, isMuted: true }];
  expect(await news()).toEqual([[], [muted], [muted], []]);
});

test('a signal reaches its one target as it was sent, unless it is far too large', async () => {
  const targetUserId = mina.player.id;
  const candidate = { candidate: 'candidate:1', sdpMid: '0', sdpMLineIndex: 0, usernameFragment: null };
  say(sara, 'signal', { targetUserId, kind: 'ice', candidate });
  say(sara, 'signal', { targetUserId, kind: 'offer', sdp: 'x'.repeat(70_000) });
  // The sender is outside the room here, and the target in the next line; neither signal arrives.
  say(omid, 'signal', { targetUserId, kind: 'offer', sdp: 'x' });
  say(sara, 'signal', { targetUserId: omid.player.id, kind: 'offer', sdp: 'x' });
  const signal = { roomId, fromUserId: sara.player.id, kind: 'ice', candidate };
  expect(await news()).toEqual([[], [], [['voice:signal', signal]], []]);
});

test('sound that an uneven line delivers at once is passed on in full', async () => {
  give(sara, { subscriptionUntil: inAnHour() });
  say(sara, 'mute-state', { isMuted: false });
  await news();
  for (let seq = 0; seq < 5; seq += 1) {
    say(sara, 'frame', { seq, data: frame, targetUserIds: [mina.player.id] });
  }
  expect((await news())[2]).toHaveLength(5);
});

test.each<[string, string, object, number]>([
  ['signals', 'signal', { kind: 'offer', sdp: 'x'.repeat(60_000) }, 10],
  ['sound', 'frame', { seq: 0, data: frame }, 200],
])('nobody fills another one’s line with %s', async (_what, event, message, most) => {
  give(sara, { subscriptionUntil: inAnHour() });
  say(sara, 'mute-state', { isMuted: false });
  await news();
  // Refused messages stay below the burst of 1000 in the guard's `patience`, so `sara` keeps her
  // socket and `news` gets its answer. A signal of a little over 60,000 characters counts as 16
  // messages of 4000, so few of them use up an allowance.
  for (let number = 0; number < 400; number += 1) {
    // Carries both forms of target, so that one loop serves signals and sound.
    say(sara, event, { ...message, targetUserId: mina.player.id, targetUserIds: [mina.player.id] });
    // A short pause after every second message lets the socket send while the loop runs.
    if (number % 2) await new Promise((resolve) => setTimeout(resolve, 2));
  }
  const [, , heard = []] = await news();
  expect(heard.length).toBeGreaterThan(0);
  expect(heard.length).toBeLessThan(most);
});
