/*
 * Checks which addresses the server may call and when a chat message is pushed to a friend's
 * browsers. The tests share one server whose sendPush is replaced by a recorder, so every push
 * lands in `pushed` and stays there. The tests therefore depend on their order: the second
 * compares the whole list, while the last picks out its own endpoint. Players act through HTTP
 * calls and sockets, and what the server keeps is read from its store, presence and alarms.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { pairKey } from '../store/social.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { isPublicAddress, isPublicUrl, lookupPublic } from './publicAddress.ts';
import type { PushPayload } from './push.ts';

const pushed: { endpoint: string; payload: PushPayload }[] = [];
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer(
    {},
    {
      // The subscription's id is its endpoint. One that ends in "old" answers as ended, which lets
      // a test see whether the server drops it after the first push.
      async sendPush({ id }, payload) {
        pushed.push({ endpoint: id, payload });
        return id.endsWith('old') ? 'gone' : 'sent';
      },
    },
  );
});
afterAll(() => server.close());

test.each([
  ['https://push.example/abc', true],
  ['https://[2606:4700::1]/abc', true],
  ['http://push.example/abc', false],
  ['https://localhost/abc', false],
  ['https://a.localhost/abc', false],
  ['https://127.0.0.1/abc', false],
  ['https://2130706433/abc', false],
  ['https://10.1.2.3/abc', false],
  ['https://192.168.1.1/abc', false],
  ['https://169.254.169.254/latest', false],
  ['https://[::1]/abc', false],
  ['https://[::ffff:10.0.0.1]/abc', false],
  ['https://[fd00::1]/abc', false],
  ['https://user@push.example/abc', false],
  ['push', false],
])('%s may be called: %s', (url, mayBeCalled) => {
  expect(isPublicUrl(url)).toBe(mayBeCalled);
});

test('a name that leads inside is not followed', async () => {
  // The callback gets the error as its first argument, so the promise resolves with the error
  // instead of rejecting.
  const error = await new Promise((resolve) => lookupPublic('localhost', { all: true }, resolve));
  expect(String(error)).toContain('private network');
  expect(isPublicAddress('::ffff:192.168.0.1')).toBe(false);
});

test('a message reaches the browsers of a friend who is away, and dead ones are forgotten', async () => {
  const sara = await signIn(server, '+989190000001', 'سارا');
  const reza = await signIn(server, '+989190000002', 'رضا');
  await sara.call('POST', '/friends/requests', { receiverId: reza.id });
  const [request] = server.context.store.friendRequests.find('receiver', reza.id);
  await reza.call('POST', `/friends/requests/${request?.id}/accept`);

  const keys = { p256dh: 'x', auth: 'y' };
  const subscribe = (endpoint: string) => reza.call('POST', '/push/web-subscription', { endpoint, keys });
  // The refused endpoint must not be stored either, or it would show up among the pushes below.
  expect((await subscribe('https://192.168.1.1/x')).status).toBe(400);
  await subscribe('https://push.example/new');
  await subscribe('https://push.example/old');
  const write = (message: string) => sara.call('POST', `/chat/${reza.id}/messages`, { message });
  await write('[CHAT_VOICE:https://x.example/Nuvaro/chat_upload/a.webm|3]');
  await write('سلام');
  // Two messages to two browsers would make four pushes. There are three, because "old" reported
  // its end on the first message and was left out of the second. The voice marker is shown as one
  // word instead of its raw text.
  expect(pushed.map(({ endpoint, payload }) => [endpoint.slice(-3), payload.body])).toEqual([
    ['new', 'ویس'],
    ['old', 'ویس'],
    ['new', 'سلام'],
  ]);
  expect(pushed[0]?.payload).toEqual({
    type: 'direct-message',
    title: 'سارا',
    body: 'ویس',
    friendId: sara.id,
    tag: `dm:${sara.id}`,
  });

  // While the friend has an open socket the message reaches him there, so the count of pushes
  // stays at three.
  const socket = reza.connect();
  await new Promise<void>((resolve) => socket.once('connect', resolve));
  await write('هستی؟');
  expect(pushed).toHaveLength(3);
  socket.close();

  // The account signs in on another phone: the old one must get no more messages.
  await signIn(server, '+989190000002');
  // Without this wait the next message could go unpushed merely because the friend still counts as
  // connected, and the test would prove nothing about his subscription.
  await expect.poll(() => server.context.presence.isConnected(reza.id)).toBe(false);
  await write('کجایی؟');
  expect(pushed).toHaveLength(3);
  expect(server.context.store.pushSubscriptions.count('user', reza.id)).toBe(0);
});

test('a message that came while a phone was silent is pushed when it does not come back', async () => {
  const { alarms, io, presence, store } = server.context;
  const [sara, mina, reza] = await Promise.all([
    signIn(server, '+989190000011', 'سارا'),
    signIn(server, '+989190000012', 'مینا'),
    signIn(server, '+989190000013', 'رضا'),
  ]);
  for (const { id } of [sara, mina]) {
    const createdAt = new Date().toISOString();
    // Stored directly, which spares the requests and acceptances that the test above goes through.
    store.friendships.put({ id: pairKey(id, reza.id), userIds: [id, reza.id], createdAt });
  }
  const keys = { p256dh: 'x', auth: 'y' };
  await reza.call('POST', '/push/web-subscription', { endpoint: 'https://push.example/silent', keys });
  const heard = () =>
    pushed.filter(({ endpoint }) => endpoint.endsWith('silent')).map((push) => push.payload.body);
  const write = (from: TestPlayer, message: string) =>
    from.call('POST', `/chat/${reza.id}/messages`, { message });
  // The spy records each call and still sets the real alarm, so the test can pick up the callback
  // and run it early.
  const waits = vi.spyOn(alarms, 'set');
  /** Ends the wait for the phone's return. */
  const endWait = async () => {
    await expect.poll(() => presence.isConnected(reza.id)).toBe(false);
    // The latest alarm counts, since each lost connection may set one. If there is none, the time
    // becomes NaN and the check below fails.
    const [name, time, callback] =
      waits.mock.calls.findLast(([alarm]) => alarm === `missed:${reza.id}`) ?? [];
    expect(Number(time) - Date.now()).toBeGreaterThan(5000);
    // Cleared before the callback is run by hand, so that the real alarm does not run it a second
    // time.
    alarms.clear(String(name));
    await callback?.();
  };

  const socket = reza.connect();
  // Otherwise the client would come back by itself after the cut below and end the wait.
  socket.io.reconnection(false);
  const open = () => new Promise<void>((resolve) => socket.once('connect', resolve));
  await open();
  await write(sara, 'پیش از خداحافظی');
  // An orderly goodbye: what was written before it counts as received, so nothing is pushed
  // afterwards.
  socket.close();
  await endWait();
  expect(heard()).toEqual([]);

  socket.connect();
  await open();
  await write(sara, 'یک');
  await write(sara, 'دو');
  await write(mina, 'خوانده');
  await reza.call('GET', `/chat/${mina.id}`);
  // Cuts the connection from the server's side without a goodbye, as when a phone loses its
  // network.
  for (const { conn, data } of io.sockets.sockets.values()) if (data.user.id === reza.id) conn.close(true);
  await endWait();
  // Of the three messages, the one from Mina was read when her chat was fetched, and the two from
  // Sara lead to a single push with the later text.
  expect(heard()).toEqual(['دو']);
});
