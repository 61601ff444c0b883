/*
 * Exercises friend requests, direct chats, support, contact matching and reports over HTTP and
 * sockets against one test server that all tests share. Three players sign in once; before each
 * test the friend requests, friendships and messages other than welcomes are cleared and Sara and
 * Reza are befriended anew. Reports and used-up request limits are not reset there, so the tests
 * that exhaust a limit affect later calls of the same kind. Most checks go through the API, while
 * some tests write to the store directly to create states such as an old rejection or an archived
 * room.
 */
import { randomUUID } from 'node:crypto';
import sharp from 'sharp';
import type { Socket } from 'socket.io-client';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import type {
  ContactMatch,
  DirectChatThread,
  DirectMessage,
  FriendRecord,
  NotificationRecord,
  SentFriendRequest,
  SupportThread,
} from '#rules/records/social.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { archiveClosedChats } from '../rooms/closedChats.ts';
import { deleteMessages, putMessages } from '../social/directMessages.ts';
import { welcomeMessage } from '../social/support.ts';
import { clearRoomChats } from '../staff/roomChats.ts';
import { pairKey } from '../store/social.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
let mina: TestPlayer;
const sockets: Socket[] = [];

beforeAll(async () => {
  server = await startTestServer();
  sara = await signIn(server, '+989140000001', 'سارا');
  reza = await signIn(server, '+989140000002', 'رضا');
  mina = await signIn(server, '+989140000003', 'مینا');
});
/** Sara and Reza are friends who have not written yet; Mina knows nobody. */
beforeEach(async () => {
  const { store } = server.context;
  const { directMessages, friendRequests, friendships } = store;
  // The spread copies the list first, so that deleting does not disturb the iteration.
  for (const list of [friendRequests, friendships]) for (const { id } of [...list.all()]) list.delete(id);
  for (const message of directMessages.all()) {
    // Welcome messages stay because the support tests count on them: one expects a single message
    // in the thread, another lists the threads that hold nothing else.
    if (message.message !== welcomeMessage) deleteMessages(store, [message]);
  }
  await befriend(sara, reza);
});
afterEach(() => {
  // splice(0) empties the shared array while handing over its sockets, so the next test starts
  // with none and no socket is closed twice.
  for (const socket of sockets.splice(0)) socket.close();
});
afterAll(() => server.close());

/**
 * A function rather than a constant, because the server does not exist until beforeAll has run.
 */
const supportId = () => server.context.store.users.first('handle', supportUserId)?.id;

/** Collects the events that a player receives; `next` waits for one of them. */
async function listenAs(player: TestPlayer) {
  const socket = player.connect();
  // Registered before the wait, so that afterEach closes the socket even if the connection never
  // comes about.
  sockets.push(socket);
  await new Promise<void>((resolve) => socket.once('connect', resolve));
  const heard: string[] = [];
  socket.onAny((event) => heard.push(event));
  // `next` hears what comes after it is called, not what came before. Take its promise before the
  // action that triggers the event and await it afterwards; `heard` keeps the names of earlier
  // events.
  return { heard, next: <T>(event: string) => new Promise<T>((resolve) => socket.once(event, resolve)) };
}

const handleOf = (player: TestPlayer) => server.context.store.users.get(player.id)?.userId;

/**
 * Sends a request and accepts the first entry of the receiver's notifications. This relies on the
 * newest coming first, since requests accepted earlier are still listed. Statuses are not checked
 * here, so a failed request shows up later, as a missing friendship.
 */
async function befriend(one: TestPlayer, other: TestPlayer) {
  await one.call('POST', '/friends/requests', { receiverId: other.id });
  const { body } = await other.call<NotificationRecord[]>('GET', '/notifications');
  await other.call('POST', `/friends/requests/${body[0]?.friendRequest.id}/accept`);
}

test('a friend request goes its way, and nobody answers for another', async () => {
  // beforeEach has made the two friends, so the friendship must end before a new request can be
  // sent.
  await sara.call('DELETE', `/friends/${reza.id}`);
  const atReza = await listenAs(reza);
  const atSara = await listenAs(sara);
  const asked = atReza.next('social:notifications-updated');
  // The phone is written in national form with spaces and still has to find +989140000002: the
  // spaces go and the leading 0 gives way to +98.
  expect((await sara.call('POST', '/friends/requests', { phone: '0914 000 0002' })).status).toBe(200);
  await asked;

  // Each entry holds the asker, the target and the expected message. The first two depend on the
  // request that is pending from above, one repeating it and one answering it with a request in
  // return. Naming two targets is refused with the same message as naming none.
  const requests: [TestPlayer, object, string][] = [
    [sara, { userId: handleOf(reza) }, 'A friend request is already pending for this user'],
    [reza, { receiverId: sara.id }, 'This user has already sent you a friend request'],
    [sara, { receiverId: sara.id }, 'You cannot send a friend request to yourself'],
    [sara, {}, 'Receiver id, user id, or phone number is required'],
    [
      sara,
      { receiverId: reza.id, phone: '0914 000 0002' },
      'Receiver id, user id, or phone number is required',
    ],
    [sara, { receiverId: 'nobody' }, 'User not found'],
    [sara, { userId: 'abc' }, 'Invalid user id'],
  ];
  for (const [player, target, message] of requests) {
    expect((await player.call('POST', '/friends/requests', target)).body).toEqual({ message });
  }

  const [notice] = (await reza.call<NotificationRecord[]>('GET', '/notifications')).body;
  expect(notice).toMatchObject({
    actor: { id: sara.id, fullName: 'سارا' },
    friendRequest: { status: 'pending' },
  });
  const path = `/friends/requests/${notice?.friendRequest.id}`;
  // Neither the sender may accept nor a third player cancel. Both attempts must leave the request
  // pending, or the receiver's accept below would fail.
  expect((await sara.call('POST', `${path}/accept`)).body).toEqual({
    message: 'You cannot accept this friend request',
  });
  expect((await mina.call('DELETE', path)).body).toEqual({
    message: 'You cannot cancel this friend request',
  });
  const updated = atSara.next('social:friends-updated');
  expect((await reza.call('POST', `${path}/accept`)).status).toBe(200);
  await updated;
  expect((await reza.call('POST', `${path}/reject`)).body).toEqual({
    message: 'This friend request has already been handled',
  });
  const { body } = await sara.call<FriendRecord[]>('GET', '/friends');
  // Reza counts as online because his socket from listenAs is still open. Support is listed and
  // online too, although beforeEach emptied the friendships and no socket was opened for it here.
  expect(body.map(({ fullName, isOnline }) => [fullName, isOnline])).toEqual([
    ['رضا', true],
    ['پشتیبانی نوارو', true],
  ]);
});

test('asking again and again leaves one request, and few numbers can be tried', async () => {
  const { friendRequests } = server.context.store;
  for (let time = 0; time < 3; time += 1) {
    expect((await sara.call('POST', '/friends/requests', { receiverId: mina.id })).status).toBe(200);
    const [request] = friendRequests.find('receiver', mina.id);
    await sara.call('DELETE', `/friends/requests/${request?.id}`);
  }
  // Three rounds of asking and withdrawing leave one stored request, so asking again does not pile
  // up records for the same pair.
  expect(friendRequests.count('receiver', mina.id)).toBe(1);

  // No player has this number, so the first 30 tries answer 404 and the 31st answers 429. The
  // limit keeps anyone from finding members by going through phone numbers.
  const guess = () => mina.call('POST', '/friends/requests', { phone: '09149999999' });
  for (let time = 0; time < 30; time += 1) expect((await guess()).status).toBe(404);
  expect((await guess()).status).toBe(429);
});

test('who was rejected cannot ask again for a day; the other one can', async () => {
  const { friendRequests } = server.context.store;
  const ask = (from: TestPlayer, to: TestPlayer) =>
    from.call('POST', '/friends/requests', { receiverId: to.id });
  await ask(sara, mina);
  const [request] = friendRequests.find('receiver', mina.id);
  await mina.call('POST', `/friends/requests/${request?.id}/reject`);
  expect(await ask(sara, mina)).toMatchObject({
    status: 409,
    body: { message: expect.stringContaining('رد کرده است') },
  });
  expect((await ask(mina, sara)).status).toBe(200);
  const [back] = friendRequests.find('receiver', sara.id);
  // Withdrawn again because a pending request from Mina would itself block the one that Sara sends
  // below.
  await mina.call('DELETE', `/friends/requests/${back?.id}`);

  const [rejected] = friendRequests.find('receiver', mina.id);
  // A day has 86,400,000 milliseconds, so this rejection is one millisecond older than a day and
  // no longer blocks. Moving the stored time back spares the test the wait.
  const yesterday = new Date(Date.now() - 86_400_001).toISOString();
  if (rejected) friendRequests.put({ ...rejected, rejectedAt: yesterday });
  expect((await ask(sara, mina)).status).toBe(200);
});

test('a request that waits for an answer is listed, however many newer ones were answered', async () => {
  const { friendRequests } = server.context.store;
  const request = { senderId: sara.id, receiverId: mina.id, createdAt: new Date().toISOString() };
  friendRequests.put({ ...request, id: 'waiting', status: 'pending' });
  const answered = Array.from({ length: 60 }, (_, index) => `answered ${index}`);
  // All 61 requests share one createdAt, so their order in the lists cannot come from that time
  // alone. The waiting one was stored first and would fall off a list of the 50 newest.
  for (const id of answered) friendRequests.put({ ...request, id, status: 'rejected' });
  const { body: received } = await mina.call<NotificationRecord[]>('GET', '/notifications');
  const { body: sent } = await sara.call<SentFriendRequest[]>('GET', '/friends/requests/sent');
  for (const ids of [received.map(({ id }) => id), sent.map(({ request }) => request.id)]) {
    expect(ids).toHaveLength(50);
    // The 50 places go to 49 answered requests, from 59 down to 11, and then to the waiting one,
    // which keeps its place at the end although 60 newer ones exist.
    expect(ids.slice(-2)).toEqual(['answered 11', 'waiting']);
  }
  for (const id of ['waiting', ...answered]) friendRequests.delete(id);
});

test('who was rejected does not learn of it, and a withdrawn request is gone for both', async () => {
  const { friendRequests } = server.context.store;
  const request = { senderId: sara.id, receiverId: mina.id, createdAt: new Date().toISOString() };
  for (const status of ['pending', 'accepted', 'rejected', 'cancelled'] as const) {
    // Stored as pending first, so that each status is reached by a change to an existing request,
    // as it would be in use.
    friendRequests.put({ ...request, id: 'only', status: 'pending' });
    friendRequests.put({ ...request, id: 'only', status });
    const { body: received } = await mina.call<NotificationRecord[]>('GET', '/notifications');
    const { body: sent } = await sara.call<SentFriendRequest[]>('GET', '/friends/requests/sent');
    // A rejected request stays in the sender's list just as a pending one does, so its
    // disappearance cannot give the answer away. An accepted one leaves that list but stays with
    // the receiver, and a cancelled one is gone from both. The status is part of the array so that
    // a failure names the case.
    expect([status, received.length, sent.length]).toEqual([
      status,
      status === 'cancelled' ? 0 : 1,
      status === 'pending' || status === 'rejected' ? 1 : 0,
    ]);
  }
});

test('messages arrive, are seen, changed and deleted by their author only', async () => {
  const atReza = await listenAs(reza);
  const atSara = await listenAs(sara);
  const arrival = atReza.next<DirectMessage>('direct-chat:new-message');
  const sent = (await sara.call<DirectMessage>('POST', `/chat/${reza.id}/messages`, { message: ' سلام ' }))
    .body;
  // The text was sent with a space on either side and is stored trimmed.
  expect(sent).toMatchObject({ senderId: sara.id, receiverId: reza.id, message: 'سلام', isSeen: false });
  expect(await arrival).toEqual(sent);

  const friendAt = async (player: TestPlayer, id: string) =>
    (await player.call<FriendRecord[]>('GET', '/friends')).body.find((friend) => friend.id === id);
  expect(await friendAt(reza, sara.id)).toMatchObject({ unreadCount: 1, lastMessage: { id: sent.id } });
  const seen = atSara.next('direct-chat:messages-seen');
  // Reading the thread is what marks its messages as seen. The author is told with the reader's id
  // as friendId, and the reader's unread count drops to 0.
  await reza.call('GET', `/chat/${sara.id}`);
  expect(await seen).toMatchObject({ friendId: reza.id });
  expect(await friendAt(reza, sara.id)).toMatchObject({ unreadCount: 0 });

  const path = `/chat/${sara.id}/messages/${sent.id}`;
  // The receiver gets "not found" instead of "forbidden" for a message that exists but is not his
  // own.
  expect((await reza.call('PATCH', path, { message: 'x' })).body).toEqual({ message: 'Message not found' });
  expect((await reza.call('DELETE', path)).status).toBe(404);
  const ownPath = `/chat/${reza.id}/messages/${sent.id}`;
  // Changing the text keeps isSeen, so an edited message does not become unread again.
  expect((await sara.call('PATCH', ownPath, { message: 'درود' })).body).toMatchObject({
    message: 'درود',
    isSeen: true,
  });
  const gone = atReza.next('direct-chat:message-deleted');
  expect((await sara.call('DELETE', ownPath)).body).toEqual({ id: sent.id });
  expect(await gone).toMatchObject({ id: sent.id, senderId: sara.id, receiverId: reza.id });
});

test('a message sent again with its id is stored and announced once', async () => {
  const atReza = await listenAs(reza);
  // The sender chooses the id, which lets a client repeat a request whose answer got lost. The
  // repetition answers with the stored message, while the same id from another author is answered
  // with 404.
  const message = { id: randomUUID(), message: 'یک بار' };
  const send = (from: TestPlayer, to: TestPlayer) =>
    from.call<DirectMessage>('POST', `/chat/${to.id}/messages`, message);
  const first = await send(sara, reza);
  expect(first.body).toMatchObject(message);
  expect(await send(sara, reza)).toMatchObject({ status: 200, body: first.body });
  expect((await send(reza, sara)).status).toBe(404);
  // The deletion serves as an end mark. Events reach a socket in the order they were sent, so a
  // second announcement would have arrived before it, and the count of `heard` below is reliable.
  const arrival = atReza.next('direct-chat:message-deleted');
  const { body } = await reza.call<DirectChatThread>('GET', `/chat/${sara.id}`);
  expect(body.messages.filter(({ id }) => id === message.id)).toHaveLength(1);
  await sara.call('DELETE', `/chat/${reza.id}/messages/${message.id}`);
  await arrival;
  expect(atReza.heard.filter((event) => event === 'direct-chat:new-message')).toHaveLength(1);
});

test('a message with a file or an invitation cannot become words, nor the other way round', async () => {
  const refusal = { status: 400, body: { message: expect.stringContaining('قابل ویرایش نیستند') } };
  // Each pair is tried in one direction: an invitation into plain words, then plain words into an
  // invitation.
  for (const [before, after] of [
    ['[ROOM_INVITE:1|chess]', 'بیا'],
    ['بیا', '[ROOM_INVITE:1|chess]'],
  ]) {
    const { id } = (await sara.call<DirectMessage>('POST', `/chat/${reza.id}/messages`, { message: before }))
      .body;
    const path = `/chat/${reza.id}/messages/${id}`;
    expect(await sara.call('PATCH', path, { message: after })).toMatchObject(refusal);
  }
});

// The long texts hold 1001 characters, one above the limit. Wrapping them in an image marker does
// not get round it, and a gift marker cannot be typed by hand, since gifts have to come from the
// shop. %# puts the index of the case into the test's name.
test.each([
  [{ message: 5 }, 'Message must be a string'],
  [{ message: '  ' }, 'Message cannot be empty'],
  [{ message: 'x'.repeat(1001) }, 'Message must be 1000 characters or fewer'],
  [{ message: '[ITEM_GIFT:football_disc_blue_star|gift]' }, 'هدیه را از فروشگاه بفرستید.'],
  [{ message: `[CHAT_IMAGE:${'x'.repeat(1001)}]` }, 'Message must be 1000 characters or fewer'],
])('the message %# is refused', async (body, message) => {
  expect(await sara.call('POST', `/chat/${reza.id}/messages`, body)).toMatchObject({
    status: 400,
    body: { message },
  });
});

test('a long reply counts by what is read', async () => {
  // Each of the 80 letters takes six characters once encoded, such as %D8%B3, so the quote alone
  // has 480 and the header 531. The whole message has 1531 characters and still passes, because
  // the 1000 below the header are what counts.
  const header = `[CHAT_REPLY:${'a'.repeat(36)}|${encodeURIComponent('س'.repeat(80))}]\n`;
  const message = header + 'x'.repeat(1000);
  expect((await sara.call('POST', `/chat/${reza.id}/messages`, { message })).status).toBe(200);
});

test('a reply quotes only messages of its own conversation', async () => {
  await befriend(sara, mina);
  const write = async (friend: TestPlayer, message: string) =>
    (await sara.call<DirectMessage>('POST', `/chat/${friend.id}/messages`, { message })).body;
  const { id } = await write(reza, 'سلام');
  const reply = `[CHAT_REPLY:${id}|anything]\nخوبی؟`;
  // The server replaces the quote that the client sent, here "anything", with the text of the
  // message that the id names. In the chat with Mina the id belongs to another conversation, so
  // the quote comes back empty and the text from Reza's chat does not leak.
  const quoted = `[CHAT_REPLY:${id}|${encodeURIComponent('سلام')}]\nخوبی؟`;
  expect((await write(reza, reply)).message).toBe(quoted);
  expect((await write(mina, reply)).message).toBe(`[CHAT_REPLY:${id}|]\nخوبی؟`);
});

test('strangers and impostors read nothing', async () => {
  expect((await mina.call('GET', `/chat/${sara.id}`)).body).toEqual({ message: 'Friend not found' });
  expect((await mina.call('POST', `/chat/${sara.id}/messages`, { message: 'hi' })).status).toBe(404);
  // Asking as support without being staff gives 403, whereas the same player asking for herself
  // gives 404 for want of a friendship.
  expect((await mina.call('GET', `/chat/${sara.id}?asSupport=1`)).status).toBe(403);
  expect(
    (await mina.call('POST', `/chat/${sara.id}/messages`, { message: 'hi', asSupport: true })).status,
  ).toBe(403);
  expect((await mina.call('GET', '/chat/support/inbox')).status).toBe(403);
});

test('older pages follow without gaps or doubles, though messages came in one burst', async () => {
  await befriend(sara, mina);
  for (let number = 0; number < 45; number += 1) {
    await sara.call('POST', `/chat/${mina.id}/messages`, { message: String(number) });
  }
  const read: string[] = [];
  let before = '';
  for (let hasMore = true; hasMore; ) {
    // 45 messages at 20 a page come as 20, 20 and 5. The first request has no cursor and returns
    // the newest page; unshift puts each older page in front, so `read` ends up in the order of
    // sending.
    const page = (await mina.call<DirectChatThread>('GET', `/chat/${sara.id}?limit=20${before}`)).body;
    read.unshift(...page.messages.map(({ message }) => message));
    // The cursor is the time of the oldest message on the page. Two messages with the same time at
    // a page border would be lost or doubled, so this holds as long as messages of one burst get
    // distinct times.
    before = `&before=${page.messages[0]?.createdAt}`;
    hasMore = page.hasMore;
  }
  expect(read).toEqual(Array.from({ length: 45 }, (_, number) => String(number)));
  expect((await mina.call('GET', `/chat/${sara.id}?before=x`)).body).toEqual({
    message: 'Invalid before cursor',
  });
});

test('ending a friendship erases the conversation for both; support is only hidden', async () => {
  await befriend(sara, mina);
  await sara.call('POST', `/chat/${mina.id}/messages`, { message: 'سلام' });
  expect((await sara.call('DELETE', `/friends/${mina.id}`)).status).toBe(200);
  expect((await mina.call('GET', `/chat/${sara.id}`)).status).toBe(404);
  await befriend(sara, mina);
  // Friends again, they find an empty thread, which shows that the messages were erased and not
  // just out of reach.
  expect((await mina.call<DirectChatThread>('GET', `/chat/${sara.id}`)).body.messages).toEqual([]);

  await sara.call('DELETE', `/friends/${supportId()}`);
  expect((await sara.call('GET', '/friends/support')).body).toEqual({ isFriend: false });
  await sara.call('POST', '/friends/support');
  const { body } = await sara.call<DirectChatThread>('GET', `/chat/${supportId()}`);
  // A single message means that coming back to support leaves neither an empty thread nor a second
  // welcome.
  expect(body.messages).toHaveLength(1);
});

test('a file is deleted with the last message that names it', async () => {
  await befriend(sara, mina);
  const picture = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  const upload = async () => {
    const form = new FormData();
    form.set('file', new Blob([new Uint8Array(picture)]), 'a.png');
    return (await sara.call<{ url: string }>('POST', '/uploads/chat-image', form)).body.url;
  };
  // All three uploads have the same bytes, yet each needs a url of its own: further down one must
  // be gone while the others still load.
  const [forwarded, other, shown] = [await upload(), await upload(), await upload()];
  for (const url of [forwarded, other, shown]) {
    await sara.call('POST', `/chat/${mina.id}/messages`, { message: `[CHAT_IMAGE:${url}]` });
  }
  // The last picture was also sent to a room that is gone.
  const { store } = server.context;
  // The last message of the pair is the one with `shown`, because the loop above sent it last.
  const { message, createdAt } = store.directMessages.find('pair', pairKey(sara.id, mina.id)).at(-1)!;
  const author = { userUuid: sara.id, userId: '1', name: 'سارا' };
  store.roomChats.put({ id: 'gone', name: '', gameId: '', maxPlayers: 2 });
  store.roomMessages.put({ id: '1', roomId: 'gone', message, createdAt, ...author });
  archiveClosedChats(store);
  await befriend(mina, reza);
  // A second mention of the first picture, in a chat that outlives the friendship that ends below.
  const last = await mina.call<DirectMessage>('POST', `/chat/${reza.id}/messages`, {
    message: `[CHAT_IMAGE:${forwarded}]`,
  });

  const atMina = await listenAs(mina);
  const updated = atMina.next('social:friends-updated');
  expect((await sara.call('DELETE', `/friends/${mina.id}`)).status).toBe(200);
  await updated;
  const { body } = await mina.call<FriendRecord[]>('GET', '/friends');
  expect(body.some(({ id }) => id === sara.id)).toBe(false);
  // After the chat with Sara is erased, the first picture is still named in the chat with Reza and
  // the third in the archived room chat. Nothing names the second, so it alone is deleted.
  expect((await fetch(forwarded)).status).toBe(200);
  expect((await fetch(other)).status).toBe(404);
  expect((await fetch(shown)).status).toBe(200);
  await clearRoomChats(server.context, ['gone']);
  expect((await fetch(shown)).status).toBe(404);

  expect((await mina.call('DELETE', `/chat/${reza.id}/messages/${last.body.id}`)).status).toBe(200);
  expect((await fetch(forwarded)).status).toBe(404);
});

test('staff answer for support, under a name of their own', async () => {
  const { store } = server.context;
  const support = store.users.first('handle', '100000000001');
  const staff = await signIn(server, '+989140000009', 'ناظر');
  server.give(staff, { role: 'observer' });
  await staff.call('PATCH', '/chat/support/agent-name', { name: 'نیما' });

  const inbox = async (query = '') =>
    (await staff.call<SupportThread[]>('GET', `/chat/support/inbox${query}`)).body;
  // Threads with nothing but the welcome are left out unless welcomes=1 asks for them. The empty
  // list also needs the cleanup in beforeEach, as other tests write to support.
  expect(await inbox()).toEqual([]);
  const welcomed = await inbox('?welcomes=1');
  expect(welcomed.map(({ user }) => user.id)).toContain(sara.id);
  expect(welcomed.every(({ hasOnlyWelcomeMessage }) => hasOnlyWelcomeMessage)).toBe(true);
  await sara.call('POST', `/chat/${support?.id}/messages`, { message: 'کمک!' });
  expect((await inbox())[0]).toMatchObject({
    user: { id: sara.id },
    unreadCount: 1,
    hasOnlyWelcomeMessage: false,
  });

  const atSara = await listenAs(sara);
  const answer = atSara.next('direct-chat:new-message');
  // Opening the thread as support marks the user's message as read for the staff, which the unread
  // count of 0 at the end confirms.
  await staff.call('GET', `/chat/${sara.id}?asSupport=1`);
  await staff.call('POST', `/chat/${sara.id}/messages`, { message: 'چشم', asSupport: true });
  // The user sees the support account as the sender, together with the chosen agent name; the
  // staff member's own id does not appear as senderId.
  expect(await answer).toMatchObject({ senderId: support?.id, message: 'چشم', agentName: 'نیما' });
  expect((await inbox())[0]).toMatchObject({ unreadCount: 0 });
});

test('an address book finds members, never the owner, and only a few times an hour', async () => {
  // Positions 0 and 3 are Reza, once with hyphens and once in Persian digits. Position 1 is no
  // number, 2 is Sara herself and 4 belongs to nobody. contactIndex points back into this list, so
  // one member can match twice.
  const phones = ['0914-000-0002', 'no number', '+98 914 000 0001', '۰۹۱۴۰۰۰۰۰۰۲', '09140009999'];
  const { body } = await sara.call<ContactMatch[]>('POST', '/friends/contacts/match', { phones });
  expect(body.map(({ contactIndex, user }) => [contactIndex, user.id])).toEqual([
    [0, reza.id],
    [3, reza.id],
  ]);
  // The answer must not repeat phone numbers, neither in international nor in national form.
  expect(JSON.stringify(body)).not.toMatch(/98914000|0914000/);
  expect((await sara.call('POST', '/friends/contacts/match', { phones: Array(501).fill('0') })).status).toBe(
    400,
  );
  const match = (number: number) =>
    sara.call('POST', '/friends/contacts/match', { phones: [`0912000${number}`] });
  // Together with the address book above, slices 0 to 18 make 20 different comparisons, so slice
  // 19 is one too many. The list of 501 was refused for its size and did not use up a try.
  for (let slice = 0; slice < 19; slice += 1) await match(slice);
  const refused = await match(19);
  expect(refused).toMatchObject({ status: 429, body: { retryAfter: expect.any(Number) } });
  // The same address book may be compared again.
  expect((await match(0)).status).toBe(200);
});

test('readers do not learn that the moderation has read their messages', async () => {
  const path = `/chat/${supportId()}`;
  const sent = (await sara.call<DirectMessage>('POST', `${path}/messages`, { message: 'سلام' })).body;
  // Sets the mark directly in the store, as if the moderation had read the message.
  putMessages(server.context.store, [{ ...sent, adminSeen: true }]);
  for (const seen of [await sara.call('GET', '/friends'), await sara.call('GET', path)]) {
    // Finding the id first proves that the message is in the answer; without that, the missing
    // mark would prove nothing.
    expect(JSON.stringify(seen.body)).toContain(sent.id);
    expect(JSON.stringify(seen.body)).not.toContain('adminSeen');
  }
  const told = (await listenAs(sara)).next('direct-chat:message-deleted');
  await sara.call('DELETE', `${path}/messages/${sent.id}`);
  expect(await told).toEqual(sent);
});

test('a report is made, replaced and taken back by its author', async () => {
  const report = (reportedUserId: string, reason: unknown) =>
    sara.call('POST', '/reports', { reportedUserId, reason });
  expect((await report(sara.id, 'x')).body).toEqual({ message: 'You cannot report yourself' });
  expect((await report('nobody', 'x')).body).toEqual({ message: 'User not found' });
  expect((await report(mina.id, '  ')).status).toBe(400);
  await report(mina.id, 'توهین');
  await report(mina.id, 'تقلب');
  // Two reports against the same player yield one entry, so the second replaced the first.
  expect((await sara.call('GET', '/reports/mine')).body).toEqual({ reportedUserIds: [mina.id] });
  // Reza has reported nobody, so his attempt finds nothing and leaves Sara's report in place.
  expect((await reza.call('DELETE', `/reports/${mina.id}`)).body).toEqual({ message: 'Report not found' });
  expect((await sara.call('DELETE', `/reports/${mina.id}`)).status).toBe(200);
  expect((await sara.call('GET', '/reports/mine')).body).toEqual({ reportedUserIds: [] });
});

test('a flood of messages is refused', async () => {
  // A player of its own takes the flood, so that the other players keep their allowance for
  // messages.
  const flooder = await signIn(server, '+989140000077');
  await flooder.call('POST', '/friends/support');
  const statuses = new Set<number>();
  for (let sent = 0; sent < 101; sent += 1) {
    statuses.add((await flooder.call('POST', `/chat/${supportId()}/messages`, { message: 'x' })).status);
  }
  // A set keeps the order of first insertion, so this says that messages were accepted at first
  // and that the limit set in by the 101st.
  expect([...statuses]).toEqual([200, 429]);
});
