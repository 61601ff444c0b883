import { afterAll, beforeAll, expect, test } from 'vitest';
import type {
  ModeratedDirectMessage,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
  UserChatPair,
} from '#rules/records/staffRooms.ts';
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
    const before = messages[0] ? `&before=${messages[0].createdAt}` : '';
    const { body } = await admin.call<ModeratedPage<T>>('GET', `${path}?limit=${limit}${before}`);
    messages.unshift(...body.messages);
    hasMore = body.hasMore;
  }
  return messages;
}

async function chat(messages: number): Promise<Seat[]> {
  const table = await openRoom([sara, reza], 'chess');
  const [first, second] = table;
  for (let index = 0; index < messages; index += 1) {
    first?.socket.emit('chat:send', { roomId: first.roomId, message: `پیام ${index}` });
  }
  const isAllHere = () => second?.heard.filter((name) => name === 'chat:new-message').length === messages;
  await until('everything is written', isAllHere);
  return table;
}

async function leave(table: Seat[]) {
  for (const { roomId, socket } of table) {
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
}

const listChats = async () => (await admin.call<RoomChatSummary[]>('GET', '/admin/room-chats')).body;

test('a room chat can be read after its room is gone, and cleared while it is open', async () => {
  const gone = await chat(7);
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
  const bulk = await admin.call('POST', '/admin/room-chats/bulk-delete', { messageThreshold: 7 });
  expect(bulk.body).toEqual({ deletedRoomCount: 1, deletedMessageCount: 2 });
  await until('the players see it', () => open.every(({ heard }) => heard.includes('chat:cleared')));
  expect((await admin.call('DELETE', path)).status).toBe(200);
  expect((await listChats()).filter(({ messageCount }) => messageCount > 0)).toEqual([]);
  await leave(open);
});

test('administrators read what players write to each other and mark it as seen', async () => {
  await sara.call('POST', '/friends/requests', { receiverId: reza.id });
  const requestId = server.context.store.friendRequests.last('sender', sara.id)?.id;
  const accept = `/admin/users/${sara.id}/friends/requests/${requestId}/accept`;
  expect((await admin.call('POST', accept)).status).toBe(200);
  expect((await admin.call('POST', accept)).status).toBe(409);
  for (let index = 0; index < 5; index += 1) {
    const [writer, reader] = index % 2 === 0 ? [sara, reza] : [reza, sara];
    await writer.call('POST', `/chat/${reader.id}/messages`, { message: String(index) });
  }
  const readPairs = async () => (await admin.call<UserChatPair[]>('GET', '/admin/user-chats')).body;
  const [pair] = await readPairs();
  expect(pair).toMatchObject({ unseenCount: 5, lastMessage: '4' });
  const path = `/admin/user-chats/${pair?.userA.id}/${pair?.userB.id}/messages`;
  expect((await readAll<ModeratedDirectMessage>(path, 2)).map(({ message }) => message).join('')).toBe(
    '01234',
  );
  await admin.call('POST', `${path}/admin-seen`);
  expect(await readPairs()).toMatchObject([{ unseenCount: 0 }]);
  expect((await readAll<ModeratedDirectMessage>(path, 9)).every(({ adminSeen }) => adminSeen)).toBe(true);
});
