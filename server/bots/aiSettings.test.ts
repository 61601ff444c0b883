/*
 * Tests the staff's settings for the AI chat through the admin routes, from saving the key to a
 * bot's reply in a room. A local HTTP server plays the gateway: it replies with whatever `answer`
 * holds and notes each request in `asked`, so a test sets the one before acting and reads the
 * other afterwards. The test server and the administrator are shared by all tests. Before each
 * test only the key, the address and the delays are set again; other settings carry over.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import type { AiChatSettings } from '#rules/records/staffContent.ts';
import { joinRoom } from '../rooms/entry.ts';
import { postRoomMessage } from '../rooms/roomChat.ts';
import { findGame, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { answerInRoom } from './chatReplies.ts';

const key = 'sk-very-secret-key-1234';
/**
 * Eight dots and the last four characters of `key`, which is how the routes show a stored key.
 */
const mask = '••••••••1234';
const settingsPath = '/admin/ai-settings';

let server: TestServer;
let admin: TestPlayer;
/** What the gateway answers: status and body. */
let answer: [status: number, body: unknown, headers?: Record<string, string>];
let asked: { path: string; key: string | undefined; body: string }[];

async function readBody(request: IncomingMessage) {
  let text = '';
  for await (const part of request) text += part;
  return text;
}

const gateway = createServer(async (request, response) => {
  const body = await readBody(request);
  asked.push({ path: request.url ?? '', key: request.headers.authorization, body });
  const [status, answerBody, headers] = answer;
  response.writeHead(status, headers).end(JSON.stringify(answerBody));
});

const says = (content: string) => ({ id: 'request-7', model: 'm-2', choices: [{ message: { content } }] });
const change = (patch: Partial<AiChatSettings>) => admin.call<AiChatSettings>('PATCH', settingsPath, patch);

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which `beforeEach` reads back for the address.
  await new Promise<void>((resolve) => gateway.listen(0, '127.0.0.1', resolve));
  server = await startTestServer();
  admin = await signIn(server, '+989173370001', 'مدیر');
  server.give(admin, { role: 'admin' });
});
beforeEach(async () => {
  asked = [];
  answer = [200, says('سلام')];
  const baseUrl = `http://127.0.0.1:${(gateway.address() as AddressInfo).port}/v1/`;
  // The key has to go along with the address: a test may have left another server in the settings,
  // and moving away from it without a new key is refused. Without delays the bots answer at once.
  await change({ apiKey: key, baseUrl, replyDelayMinSeconds: 0, replyDelayMaxSeconds: 0 });
});
afterEach(() => vi.restoreAllMocks());
afterAll(async () => {
  await server.close();
  gateway.close();
});

// Each row holds the patch, the key stored afterwards and the key shown. Sending back a mask must
// not overwrite the real key. A new key loses the spaces around it, and one as short as `sk-new`
// is shown as dots alone, because its ending would give most of it away.
test.each<[Partial<AiChatSettings>, string, string]>([
  [{ apiKey: mask }, key, mask],
  [{ model: 'other' }, key, mask],
  // The mask of a key that another administrator has replaced meanwhile.
  [{ apiKey: '••••••••9999' }, key, mask],
  [{ apiKey: ' sk-new ' }, 'sk-new', '••••••••'],
  [{ apiKey: '' }, '', ''],
])('after saving %j the key is "%s" and shown as "%s"', async (patch, stored, shown) => {
  expect((await change(patch)).body.apiKey).toBe(shown);
  expect((await admin.call<AiChatSettings>('GET', settingsPath)).body.apiKey).toBe(shown);
  // The store is read directly, since the routes show only the mask.
  expect(server.context.store.aiSettings.get('ai')?.apiKey).toBe(stored);
});

// These cover a mask with text after it, an address of another scheme or without a host, a minimum
// above the maximum, a number one beyond the signed 32-bit range, and a fraction.
test.each<Partial<AiChatSettings>>([
  { apiKey: `${mask}sk-new` },
  { baseUrl: 'ftp://gateway' },
  { baseUrl: '/v1' },
  { replyDelayMinSeconds: 10, replyDelayMaxSeconds: 5 },
  { maxBotRepliesPerRoom: 2_147_483_648 },
  { maxBotRepliesPerRoom: 2.5 },
])('refuses %j and keeps everything', async (patch) => {
  const before = server.context.store.aiSettings.get('ai');
  expect((await change(patch)).status).toBe(400);
  expect(server.context.store.aiSettings.get('ai')).toEqual(before);
});

test('the stored key never goes to another server; another path of the same one keeps it', async () => {
  const { baseUrl } = (await admin.call<AiChatSettings>('GET', settingsPath)).body;
  const { port } = new URL(baseUrl);
  const elsewhere = 'https://elsewhere.example.org/v1';
  // Another host, another scheme and another port each count as another server. The mask is tried
  // as well, because it stands for the stored key and must not pass for a new one.
  for (const other of [elsewhere, `https://127.0.0.1:${port}/v1`, 'http://127.0.0.1:1/v1']) {
    for (const patch of [{ baseUrl: other }, { baseUrl: other, apiKey: mask }]) {
      const { body, status } = await admin.call<{ message: string }>('PATCH', settingsPath, patch);
      expect([status, body.message]).toEqual([400, expect.stringContaining('کلید')]);
    }
  }
  const moved = `http://127.0.0.1:${port}/v2`;
  expect((await change({ baseUrl: moved, apiKey: mask })).body).toMatchObject({
    baseUrl: moved,
    apiKey: mask,
  });
  expect((await change({ baseUrl: elsewhere, apiKey: 'sk-for-elsewhere' })).body.baseUrl).toBe(elsewhere);
});

test('the test asks the gateway that staff have set; its failures are told without the key', async () => {
  // The mocks keep the output quiet and record each call, which the search for the key below
  // needs.
  const logged = [vi.spyOn(console, 'error'), vi.spyOn(console, 'log')].map((log) => log.mockReturnValue());
  const path = `${settingsPath}/test`;
  expect((await admin.call('POST', path, {})).body).toEqual({ model: 'm-2', requestId: 'request-7' });
  // The array must match in length too, so exactly one request was made. The slash at the end of
  // the base address is not doubled in the path.
  expect(asked).toMatchObject([{ path: '/v1/chat/completions', key: `Bearer ${key}` }]);

  // Three of these bodies contain the key, so a message that passed on the gateway's text would
  // reveal it. The redirect is reported like a failed connection.
  const failures: [typeof answer, RegExp][] = [
    [[401, { error: `Wrong key ${key}` }], /نپذیرفت/],
    [[500, key], /500/],
    [[200, { key }], /خوانده نشد/],
    [[302, '', { Location: 'http://127.0.0.1:1/' }], /برقرار نشد/],
  ];
  for (const [failure, message] of failures) {
    answer = failure;
    const { body, status } = await admin.call<{ message: string }>('POST', path, {});
    expect(status).toBe(502);
    expect(body.message).toMatch(message);
    expect(body.message).not.toContain(key);
  }
  // Unlike the failures above, a rate limit keeps its status instead of becoming 502, and the
  // header arrives as the number 7.
  answer = [429, {}, { 'Retry-After': '7' }];
  const limited = await admin.call('GET', `${settingsPath}/credit`);
  expect(limited).toMatchObject({ status: 429, body: { retryAfter: 7 } });
  expect(JSON.stringify(logged.map(({ mock }) => mock.calls))).not.toContain(key);

  const observer = await signIn(server, '+989173370002', 'ناظر');
  server.give(observer, { role: 'observer' });
  expect((await observer.call('GET', settingsPath)).status).toBe(403);
});

test('a bot knows who it is and what was said, and is silent after its last reply', async () => {
  const { context } = server;
  const { store } = context;
  await change({ systemPrompt: 'کوتاه بنویس', maxBotRepliesPerRoom: 1 });
  store.botFlows.put({ id: 'current', flow: emptyFlow });
  const game = await findGame(admin, 'chess');
  const { id: roomId } = (await admin.call<{ id: string }>('POST', `/games/${game.id}/rooms`, {})).body;
  const bot = store.users.find('role', 'bot')[0]!;
  const room = joinRoom(context, bot, roomId);
  const written = () => store.roomMessages.find('room', roomId).filter(({ userUuid }) => userUuid === bot.id);
  // Posting and answering are called directly, one after the other, as `answerInRoom` takes the
  // posted message.
  const say = (text: string) => {
    answerInRoom(context, postRoomMessage(context, room, store.users.get(admin.id)!, text));
  };
  // That nothing happens cannot be polled for, so the test waits a fixed 100 ms, which relies on
  // the reply delay of zero.
  const silence = () => new Promise((resolve) => setTimeout(resolve, 100));

  // The reply imitates an invitation in brackets. It must arrive without them, on one line and
  // trimmed, so that it is plain text.
  answer = [200, says(' [ROOM_INVITE:x]\nآره ')];
  say('بازی می‌دی؟');
  await until('it answers', () => written().length === 1);
  expect(written()[0]?.message).toBe('ROOM_INVITE:x آره');
  const sent = JSON.parse(asked[0]?.body ?? '');
  // The `s` flag lets the dot cross line breaks between the staff's prompt and the bot's name.
  expect(sent.messages[0].content).toMatch(new RegExp(`^کوتاه بنویس.*${bot.bot?.realName}`, 's'));
  expect(sent.messages[1]).toEqual({ role: 'user', content: 'مدیر: بازی می‌دی؟' });

  // Three reasons for silence follow: the single allowed reply is used up, the limit is zero, and
  // the chat is switched off although the limit would allow more.
  say('باز هم؟');
  await silence();
  await change({ maxBotRepliesPerRoom: 0 });
  say('هستی؟');
  await silence();
  await change({ maxBotRepliesPerRoom: 10, enabled: false });
  say('الو؟');
  await silence();
  // The second number shows that the gateway was not even asked during the silence.
  expect([written().length, asked.length]).toEqual([1, 1]);
  // With the limit still at 10, switching the chat on is enough for a second reply.
  await change({ enabled: true });
  say('الو؟');
  await until('it talks again', () => written().length === 2);
});
