import { randomUUID } from 'node:crypto';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { RoomChatServerMessages } from '#rules/channel/roomChat.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { joinRoom } from './entry.ts';
import { postRoomMessage } from './roomChat.ts';
import { openRoom, reload, type Seat, sit, until } from './testTable.ts';

vi.mock('#rules/administrativeDefaults.ts', async (original) => {
  const defaults = await original<typeof import('#rules/administrativeDefaults.ts')>();
  const aiReplyDefaults = { ...defaults.aiReplyDefaults, replyDelayMinSeconds: 0, replyDelayMaxSeconds: 0 };
  return { ...defaults, aiReplyDefaults };
});

type ChatEvent = keyof RoomChatServerMessages;

let server: TestServer;
let people: TestPlayer[];
let sara: Seat;
let reza: Seat;
/** Is not in the room. */
let mina: Seat;
let roomId: string;

const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

function next<Event extends ChatEvent>({ socket }: Seat, event: Event) {
  return new Promise<RoomChatServerMessages[Event]>((resolve) => socket.once<string>(event, resolve));
}

const say = (seat: Seat, event: string, message: object = {}) =>
  seat.socket.emit(`chat:${event}`, { roomId, ...message });

async function post(seat: Seat, message: string): Promise<RoomChatMessage> {
  const arrived = next(reza, 'chat:new-message');
  say(seat, 'send', { message });
  return arrived;
}

async function readPage(seat: Seat, page: object = {}) {
  const answer = next(seat, 'chat:history');
  say(seat, 'history-request', page);
  return answer;
}

beforeAll(async () => {
  server = await startTestServer();
  people = await Promise.all(
    ['سارا', 'رضا', 'مینا'].map((name, index) => signIn(server, `+98917555000${index}`, name)),
  );
});
beforeEach(async () => {
  [sara, reza] = (await openRoom(people.slice(0, 2), 'tic_tac_toe')) as [Seat, Seat];
  roomId = sara.roomId;
  mina = sit(people[2]!, 'none');
  await until('Mina is connected', () => mina.socket.connected);
});
afterEach(async () => {
  for (const { player, socket } of [sara, reza, mina]) {
    server.give(player, { chatBanUntil: null, timeoutUntil: null });
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

test('every member receives what was written, changed and deleted', async () => {
  const copies = [next(sara, 'chat:new-message'), next(reza, 'chat:new-message')];
  say(sara, 'send', { message: '  سلام  ' });
  const [own, other] = await Promise.all(copies);
  expect(own).toEqual(other);
  expect(own).toMatchObject({ roomId, userUuid: sara.player.id, name: 'سارا', message: 'سلام' });

  const messageId = own?.id;
  const edited = next(reza, 'chat:message-updated');
  say(sara, 'edit', { messageId, message: 'درود' });
  expect(await edited).toEqual({ ...own, message: 'درود' });

  const deleted = next(reza, 'chat:message-deleted');
  say(sara, 'delete', { messageId });
  expect(await deleted).toEqual({ roomId, id: messageId });
  expect((await readPage(reza)).messages).toEqual([]);
});

test('a message that is sent again after a lost answer appears once', async () => {
  const message = { message: 'سلام', messageId: 'a-message-of-sara' };
  for (const _ of ['lost', 'answered']) await sara.socket.emitWithAck('chat:send', { roomId, ...message });
  expect((await readPage(reza)).messages).toMatchObject([{ id: message.messageId, message: 'سلام' }]);
});

test('a reply quotes what was written in this room, whatever its sender claims', async () => {
  const { id } = await post(sara, 'سلام');
  const reply = (messageId: string) => `[CHAT_REPLY:${messageId}|anything]\nخوبی؟`;
  const quoted = `[CHAT_REPLY:${id}|${encodeURIComponent('سلام')}]\nخوبی؟`;
  const answer = await post(reza, reply(id));
  expect(answer.message).toBe(quoted);
  const edited = next(sara, 'chat:message-updated');
  say(reza, 'edit', { messageId: answer.id, message: `${reply(id)}؟` });
  expect((await edited).message).toBe(`${quoted}؟`);

  const { roomMessages } = server.context.store;
  const elsewhere = roomMessages.put({ ...answer, id: randomUUID(), roomId: 'elsewhere' });
  expect((await post(reza, reply(elsewhere.id))).message).toBe(`[CHAT_REPLY:${elsewhere.id}|]\nخوبی؟`);
  roomMessages.delete(elsewhere.id);
});

test('a file is deleted with the last message that names it', async () => {
  const { uploads } = server.context;
  const picture = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex');
  const url = await uploads.save(picture, 'image', 'chat', sara.player.id);
  const message = `[CHAT_IMAGE:${url}]`;
  const [first, second] = [await post(sara, message), await post(sara, message)];
  for (const { id } of [first, second]) {
    expect(uploads.find(url)).toBeDefined();
    const deleted = next(reza, 'chat:message-deleted');
    say(sara, 'delete', { messageId: id });
    await deleted;
  }
  await until('the file is deleted', () => !uploads.find(url));
});

const outsider = () => mina;
const member = () => sara;
const banned = () => {
  server.give(sara.player, { chatBanUntil: inAnHour() });
  return sara;
};
const timedOut = () => {
  server.give(sara.player, { timeoutUntil: inAnHour() });
  return sara;
};
test.each<[string, () => Seat, string, object, string | RegExp]>([
  ['an outsider', outsider, 'send', { message: 'سلام' }, 'You must be a room member to chat'],
  ['an outsider', outsider, 'edit', { message: 'سلام' }, 'You must be a room member to edit chat'],
  ['an outsider', outsider, 'delete', {}, 'You must be a room member to delete chat'],
  ['an outsider', outsider, 'history-request', {}, 'You must be a room member to view chat history'],
  ['a banned member', banned, 'send', { message: 'سلام' }, /منع شده/],
  ['a banned member', banned, 'edit', { message: 'سلام' }, /منع شده/],
  ['a member in a timeout', timedOut, 'send', { message: 'سلام' }, 'Forbidden'],
  ['a member', member, 'send', { message: ' \n ' }, 'Message cannot be empty'],
  ['a member', member, 'send', { message: 7 }, 'Message must be a string'],
  ['a member', member, 'send', { message: 'x'.repeat(1001) }, 'Message must be 1000 characters or fewer'],
  ['a member', member, 'send', { message: '[ITEM_GIFT:crown|x]' }, /هدیه/],
  ['a member', member, 'edit', { message: 'سلام' }, 'Message not found'],
  ['a member', member, 'delete', {}, 'Message not found'],
  ['a member', member, 'history-request', { before: 'yesterday' }, 'Invalid before cursor'],
])('refuses %s (%#)', async (_who, prepare, event, message, reason) => {
  const { id: messageId } = await post(reza, 'پیام رضا');
  const writer = prepare();
  const refused = next(writer, 'chat:error');
  say(writer, event, { messageId, ...message });
  expect((await refused).message).toMatch(reason);
  expect((await readPage(reza)).messages).toMatchObject([{ message: 'پیام رضا' }]);
});

test('pages lead back through the whole chat, even when many messages share a millisecond', async () => {
  const { context } = server;
  const room = context.store.rooms.get(roomId)!;
  const author = context.store.users.get(sara.player.id)!;
  const stopped = { ...context, now: () => Date.parse('2026-01-01') };
  for (let number = 0; number < 45; number += 1) postRoomMessage(stopped, room, author, `پیام ${number}`);
  const read: string[] = [];
  let page = await readPage(sara, { limit: 20 });
  read.unshift(...page.messages.map(({ message }) => message));
  while (page.hasMore) {
    page = await readPage(sara, { limit: 20, before: page.messages[0]?.createdAt });
    read.unshift(...page.messages.map(({ message }) => message));
  }
  expect(read).toEqual(Array.from({ length: 45 }, (_, number) => `پیام ${number}`));
});

test('a member who comes back gets what he has missed without asking', async () => {
  await post(reza, 'پیش از قطعی');
  sara.socket.disconnect();
  await post(reza, 'در نبودِ سارا');
  reload(sara);
  expect((await next(sara, 'chat:history')).messages.map(({ message }) => message)).toEqual([
    'پیش از قطعی',
    'در نبودِ سارا',
  ]);
});

test('the chat outlives its room', async () => {
  await post(sara, 'یادگاری');
  for (const { socket } of [sara, reza]) await socket.emitWithAck('room:leave', { roomId });
  const { closedChats, roomChats, roomMessages, rooms } = server.context.store;
  expect(rooms.get(roomId)).toBeUndefined();
  expect(roomChats.get(roomId)).toMatchObject({ name: 'میز', maxPlayers: 2 });
  expect(closedChats.get(roomId)?.messages).toMatchObject([{ message: 'یادگاری' }]);
  expect(roomMessages.count('room', roomId)).toBe(0);
});

test('a bot answers people, but no other bot, and nobody whom staff keep from bots', async () => {
  const { store } = server.context;
  await reza.socket.emitWithAck('room:leave', { roomId });
  const [bot] = store.users.find('role', 'bot');
  joinRoom(server.context, bot!, roomId);
  const answered = new Promise<RoomChatMessage>((resolve) => {
    sara.socket.on('chat:new-message', (message) => message.userUuid === bot?.id && resolve(message));
  });
  const silence = () => new Promise((resolve) => setTimeout(resolve, 100));
  server.give(sara.player, { botBanned: true });
  say(sara, 'send', { message: 'آفرین' });
  await silence();
  server.give(sara.player, { botBanned: false });
  say(sara, 'send', { message: 'سلام' });
  expect((await answered).message).toMatch(/سلام|درود/);
  await silence();
  expect((await readPage(sara)).messages).toHaveLength(3);
});

test('one player cannot flood the others', async () => {
  await reza.socket.emitWithAck('room:leave', { roomId });
  const player = await signIn(server, '+989175550009');
  await player.call('POST', `/rooms/${roomId}/join`, {});
  const flooder = sit(player, roomId);
  await until('he is in the room', () => flooder.room !== null);
  const refused = next(flooder, 'chat:error');
  for (let number = 0; number < 200; number += 1) say(flooder, 'send', { message: `${number}` });
  expect((await refused).message).toContain('آهسته‌تر');
  const { messages } = await readPage(sara, { limit: 100 });
  expect(messages.length).toBeLessThan(50);
  flooder.socket.close();
});
