/*
 * Tests how administrators read and clear the chats of rooms and the messages between players. The
 * tests share one server with an administrator and two players, and they run in order on the same
 * store, so what one leaves behind is there for the next. Room chats are written over real sockets
 * where the live behaviour matters, and put straight into the store where thousands are needed.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type {
  BulkDeleteResult,
  ModeratedDirectMessage,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
  UserChatPair,
} from '#rules/records/staffRooms.ts';
import { archiveClosedChats } from '../rooms/closedChats.ts';
import { openRoom, type Seat, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let admin: TestPlayer;
let sara: TestPlayer;
let reza: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  admin = await signIn(server, '+989210000031', 'مدیر');
  server.give(admin, { role: 'admin' });
  sara = await signIn(server, '+989210000032', 'سارا');
  reza = await signIn(server, '+989210000033', 'رضا');
});
afterAll(() => server.close());

/** Reads a conversation back to its beginning, in pages. */
async function readAll<T extends { createdAt: string }>(path: string, limit: number): Promise<T[]> {
  const messages: T[] = [];
  let hasMore = true;
  while (hasMore) {
    // The first call names no time and gets the latest page; each later one asks for what came
    // before the oldest message held so far.
    const before = messages[0] ? `&before=${messages[0].createdAt}` : '';
    const { body } = await admin.call<ModeratedPage<T>>('GET', `${path}?limit=${limit}${before}`);
    // Pages run from old to new, so an older page goes in front as a whole. Seven messages with a
    // limit of 3 arrive as 4 to 6, then 1 to 3, then 0.
    messages.unshift(...body.messages);
    hasMore = body.hasMore;
  }
  return messages;
}

/**
 * Opens a room for both players and lets the first write messages numbered from 0. The seats are
 * returned still connected, so the caller must let them leave.
 */
async function chat(messages: number): Promise<Seat[]> {
  const table = await openRoom([sara, reza], 'chess');
  const [first, second] = table;
  for (let index = 0; index < messages; index += 1) {
    first?.socket.emit('chat:send', { roomId: first.roomId, message: `پیام ${index}` });
  }
  // Sending does not wait for the server. Once the second player has heard as many messages as
  // were sent, the server has handled them all.
  const isAllHere = () => second?.heard.filter((name) => name === 'chat:new-message').length === messages;
  await until('everything is written', isAllHere);
  return table;
}

async function leave(table: Seat[]) {
  for (const { roomId, socket } of table) {
    // Waits for the server's answer before closing the socket, so the room has been left when the
    // next assertion runs.
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
}

const listChats = async () => (await admin.call<RoomChatSummary[]>('GET', '/admin/room-chats')).body;

test('a room chat can be read after its room is gone, and cleared while it is open', async () => {
  const gone = await chat(7);
  // Built before the players leave; the same address must still work once the room is gone.
  const path = `/admin/rooms/${gone[0]?.roomId}/messages`;
  await leave(gone);
  expect(await listChats()).toMatchObject([{ messageCount: 7, roomDeleted: true, status: 'finished' }]);
  const messages = await readAll<ModeratedRoomMessage>(path, 3);
  expect(messages.map(({ message }) => message)).toEqual(
    Array.from({ length: 7 }, (_, index) => `پیام ${index}`),
  );

  const open = await chat(2);
  expect(await listChats()).toMatchObject([
    { messageCount: 2, roomDeleted: false, currentPlayerCount: 2 },
    { messageCount: 7 },
  ]);
  // The threshold itself is not included: with 7, the chat of 2 messages is cleared and the one of
  // 7 stays.
  const bulk = await admin.call('POST', '/admin/room-chats/bulk-delete', { messageThreshold: 7 });
  expect(bulk.body).toEqual({ deletedRoomCount: 1, deletedMessageCount: 2 });
  // The event travels over the sockets, apart from the HTTP answer, so it may arrive later.
  await until('the players see it', () => open.every(({ heard }) => heard.includes('chat:cleared')));
  expect((await admin.call('DELETE', path)).status).toBe(200);
  // The room is still open and may be listed with no messages, so only chats with some are
  // counted.
  expect((await listChats()).filter(({ messageCount }) => messageCount > 0)).toEqual([]);
  await leave(open);
  expect(await listChats()).toEqual([]);
});

test('only the latest chats are listed, and only these are cleared together', async () => {
  const { store } = server.context;
  const { roomChats } = store;
  // Writes 5,001 closed chats in one change, each a millisecond after the one before. Those with
  // an even index have one message, those with an odd index two.
  store.change(() => {
    for (let index = 0; index < 5001; index += 1) {
      const lastMessageAt = new Date(Date.UTC(2026, 0, 1) + index).toISOString();
      const closed = { messageCount: 1 + (index % 2), lastMessageAt, files: [] };
      roomChats.put({ id: `chat ${index}`, name: '', gameId: '', maxPlayers: 2, closed });
    }
  });
  const open = await chat(1);
  const listed = await listChats();
  expect(listed).toHaveLength(5000);
  // The open chat takes one of the 5,000 places, which leaves 4,999 for the closed ones: 5000 down
  // to 2. Chats 0 and 1 drop out.
  expect([listed[0], listed.at(-1)]).toMatchObject([{ id: open[0]?.roomId }, { id: 'chat 2' }]);
  const bulk = await admin.call('POST', '/admin/room-chats/bulk-delete', { messageThreshold: 2 });
  // Below the threshold of 2 are the 2,500 listed chats with an even index, 2 to 5000, and the
  // open one, with one message each.
  expect(bulk.body).toEqual({ deletedRoomCount: 2501, deletedMessageCount: 2501 });
  // It has one message as well, but was not listed, so it must survive.
  expect(roomChats.get('chat 0')).toBeDefined();
  await leave(open);
});

test('two administrators who clear the same chats at once are not both told of each', async () => {
  const { roomChats } = server.context.store;
  // Removes what the test before left, so that the sums below count three chats only. The copy
  // into an array keeps the deletions from disturbing the walk.
  for (const chat of [...roomChats.fromLatest('list', 'closed')]) roomChats.delete(chat.id);
  for (const id of ['first', 'second', 'third']) {
    const closed = { messageCount: 2, lastMessageAt: new Date().toISOString(), files: [] };
    roomChats.put({ id, name: '', gameId: '', maxPlayers: 2, closed });
  }
  const clear = () =>
    admin.call<BulkDeleteResult>('POST', '/admin/room-chats/bulk-delete', { messageThreshold: 3 });
  const cleared = (await Promise.all([clear(), clear()])).map(({ body }) => body);
  const sumOf = (key: keyof BulkDeleteResult) => cleared.reduce((sum, result) => sum + result[key], 0);
  // Three chats of two messages make 3 and 6, however the two calls share them. If both counted
  // every chat, the sums would be 6 and 12.
  expect([sumOf('deletedRoomCount'), sumOf('deletedMessageCount')]).toEqual([3, 6]);
});

test('what earlier versions left of deleted rooms is archived, or deleted when nothing was written', () => {
  const { store } = server.context;
  const author = { userUuid: sara.id, userId: '1', name: 'سارا' };
  const createdAt = new Date().toISOString();
  // Neither record has `closed`, which is what archiving must add or, for the empty chat, delete
  // the record instead.
  for (const id of ['empty', 'written']) store.roomChats.put({ id, name: '', gameId: '', maxPlayers: 2 });
  store.roomMessages.put({ id: '1', roomId: 'written', message: 'سلام', createdAt, ...author });
  archiveClosedChats(store);
  expect(store.roomChats.get('empty')).toBeUndefined();
  expect(store.roomChats.get('written')?.closed).toMatchObject({ messageCount: 1, lastMessageAt: createdAt });
  // Once archived, the messages are no longer kept among those of the rooms.
  expect(store.roomMessages.count('room', 'written')).toBe(0);
});

test('administrators read what players write to each other and mark it as seen', async () => {
  await sara.call('POST', '/friends/requests', { receiverId: reza.id });
  const requestId = server.context.store.friendRequests.last('sender', sara.id)?.id;
  const accept = `/admin/users/${sara.id}/friends/requests/${requestId}/accept`;
  expect((await admin.call('POST', accept)).status).toBe(200);
  // The same request cannot be accepted twice.
  expect((await admin.call('POST', accept)).status).toBe(409);
  for (let index = 0; index < 5; index += 1) {
    // Sara writes 0, 2 and 4 and Reza 1 and 3, so the count of 5 covers both directions.
    const [writer, reader] = index % 2 === 0 ? [sara, reza] : [reza, sara];
    await writer.call('POST', `/chat/${reader.id}/messages`, { message: String(index) });
  }
  const readPairs = async (query = '') =>
    (await admin.call<UserChatPair[]>('GET', `/admin/user-chats${query}`)).body;
  const [pair] = await readPairs();
  expect(pair).toMatchObject({ unseenCount: 5, lastMessage: '4' });
  const search = `?search=${encodeURIComponent('رضا')}`;
  expect(await readPairs(`${search}&unseenOnly=1`)).toEqual([pair]);
  const path = `/admin/user-chats/${pair?.userA.id}/${pair?.userB.id}/messages`;
  // Pages of two split the five messages; the joined text shows that none is lost, doubled or out
  // of order.
  expect((await readAll<ModeratedDirectMessage>(path, 2)).map(({ message }) => message).join('')).toBe(
    '01234',
  );
  await admin.call('POST', `${path}/admin-seen`);
  expect(await readPairs(search)).toMatchObject([{ unseenCount: 0 }]);
  expect(await readPairs(`${search}&unseenOnly=1`)).toEqual([]);
  expect((await readAll<ModeratedDirectMessage>(path, 9)).every(({ adminSeen }) => adminSeen)).toBe(true);
});
