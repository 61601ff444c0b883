/*
 * Checks that documents cannot make a bot talk without end, stall the server or exceed the
 * settings, that saving one takes effect at once, and that the first document holds a sensible
 * conversation. All tests share one server and one observer, while rooms and AI settings are reset
 * before each test. Time in a room moves by room.pass, so hours of conversation take no real
 * waiting.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { aiReplyDefaults } from '#rules/administrativeDefaults.ts';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import { parseFlow } from '#rules/bot-flow/parseFlow.ts';
import type { BotFlow } from '#rules/records/botFlow.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../../testPlayer.ts';
import { firstFlow } from './firstFlow.ts';
import { draw, openTestRoom, type TestRoom } from './testRoom.ts';

let server: TestServer;
let observer: TestPlayer;
beforeAll(async () => {
  server = await startTestServer();
  for (const name of ['guests', 'fake-rooms']) server.context.alarms.clear(name);
  observer = await signIn(server, '+989173380001', 'ناظر');
  server.give(observer, { role: 'observer' });
});
beforeEach(() => {
  const { rooms } = server.context.store;
  // Walks over a copy, because the deletions change the collection.
  for (const { id } of [...rooms.all()]) rooms.delete(id);
  settle({});
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());
afterAll(() => server.close());

/**
 * Writes the whole record from the defaults, so a field missing from the patch loses what an
 * earlier call gave it.
 */
const settle = (patch: Partial<typeof aiReplyDefaults>) =>
  server.context.store.aiSettings.put({
    ...aiReplyDefaults,
    id: 'ai',
    replyDelayMinSeconds: 0,
    replyDelayMaxSeconds: 0,
    maxBotRepliesPerRoom: 1_000_000,
    ...patch,
  });

/**
 * The text sits in the second node, which is why the tests below read nodes[1].
 */
const answering = (text: string): BotFlow =>
  draw([
    ['trigger.message', { patterns: ['بیا'] }],
    ['action.say', { text }],
  ]);

const tick = ['action.say', { text: 'تیک' }] as const;

// An edge such as "1 out 2" names its nodes by their place in the list. Without a pause 200
// messages are the end; a wait of 0 seconds is no pause either, and as each round then takes two
// nodes, only 100 come. With pauses of 600 seconds the messages fall at 0, 600 and so on up to
// 6600, which makes 12 within two hours. The 200 rounds of the loop take about 1000 seconds, far
// less than the time that passes.
test.each<[string, BotFlow, seconds: number, most: number]>([
  ['a circle without a pause', draw([['trigger.join'], [...tick]], ['0 out 1', '1 out 1']), 10, 200],
  [
    'a circle whose pause is none',
    draw([['trigger.join'], [...tick], ['action.wait', { seconds: 0 }]], ['0 out 1', '1 out 2', '2 out 1']),
    10,
    100,
  ],
  [
    'a circle with a pause, after two hours',
    draw([['trigger.join'], [...tick], ['action.wait', { seconds: 600 }]], ['0 out 1', '1 out 2', '2 out 1']),
    20_000,
    12,
  ],
  [
    'a loop, after 200 rounds',
    draw([['trigger.join'], ['control.loop', { everySeconds: 5 }], [...tick]]),
    20_000,
    200,
  ],
])('%s ends', async (_name, flow, seconds, most) => {
  const room = openTestRoom(server.context, flow);
  room.join('سارا');
  await room.pass(seconds);
  expect(room.said()).toHaveLength(most);
  // Shows that the run is over and not merely paused.
  expect(room.clock.waiting()).toBe(0);
});

test('a slow pattern of staff stalls neither the server nor the other patterns', async () => {
  // Nested repetition makes the first pattern try exponentially many ways to split a long row of
  // "a" before it fails on the "b".
  const flow = draw(
    [
      ['trigger.message', { match: 'regex', patterns: ['^(a+)+$'] }],
      ['action.say', { text: 'کند' }],
      ['trigger.message', { match: 'regex', patterns: ['b$'] }],
      ['action.say', { text: 'تند' }],
    ],
    ['0 out 1', '2 out 3'],
  );
  const room = openTestRoom(server.context, flow);
  room.join('سارا');
  // Brings the first of the two expected answers before the measuring begins.
  await room.hear('b');
  let longestGap = 0;
  let last = performance.now();
  // The timer is due every millisecond, so a blocked event loop shows as a long gap between two of
  // its calls.
  const watch = setInterval(() => {
    longestGap = Math.max(longestGap, performance.now() - last);
    last = performance.now();
  }, 1);
  await room.hear(`${'a'.repeat(60)}b`);
  clearInterval(watch);
  // One quick answer to each message; the slow pattern brings none and does not hold back the
  // other.
  expect(room.said()).toEqual(['تند', 'تند']);
  // Without a limit the pattern would take years.
  expect(longestGap).toBeLessThan(1000);
});

test('the delay and the greatest number of messages hold for what the document says', async () => {
  // Equal bounds make the delay exactly 3 seconds.
  settle({ maxBotRepliesPerRoom: 2, replyDelayMinSeconds: 3, replyDelayMaxSeconds: 3 });
  const room = openTestRoom(server.context, answering('۱'));
  const sara = room.join('سارا');
  const ask = async (seconds: number) => {
    await room.hear('بیا');
    await room.pass(seconds);
    return room.said().length;
  };
  // Nothing comes after 2 seconds, and the answer is there after the third.
  expect(await ask(2)).toBe(0);
  await room.pass(1);
  // The elements are evaluated in order, so the first length is read before the next questions.
  // The second question brings the second message, and the third meets the limit of 2.
  expect([room.said().length, await ask(3), await ask(3)]).toEqual([1, 2, 2]);
  settle({ maxBotRepliesPerRoom: 0 });
  // Takes Sara out of the room, so that she can come back as the same person.
  room.context.store.rooms.put({ ...room.read(), members: room.read().members.slice(0, 1) });
  expect(room.join('سارا').id).toBe(sara.id);
  // Still the two messages from before, since a limit of 0 lets no new one through.
  expect(await ask(0)).toBe(2);
});

test('a saved document is followed at once; loops of the replaced one end', async () => {
  const loop = draw([['trigger.join'], ['control.loop', { everySeconds: 5 }], [...tick]]);
  const room = openTestRoom(server.context, loop);
  room.join('سارا');
  // Covers two rounds of the loop, at once and after 5 seconds.
  await room.pass(6);
  const save = (flow: unknown) => observer.call<{ message: string }>('PUT', '/admin/bot-flow', flow);
  expect((await save(answering('نو'))).status).toBe(200);
  expect((await observer.call('GET', '/admin/bot-flow')).body).toEqual(parseFlow(answering('نو')).flow);
  // Twelve more rounds would fit in here if the old loop went on.
  await room.pass(60);
  await room.hear('بیا');
  expect(room.said()).toEqual(['تیک', 'تیک', 'نو']);

  const { replacedBotFlows } = server.context.store;
  const [replaced] = replacedBotFlows.all();
  expect(replaced).toMatchObject({ flow: loop, replacedBy: observer.id });
  // With the loop and the first saved document, 22 documents are replaced by now. The oldest two
  // are dropped, which leaves the texts 0 to 19, while 20 is the current one.
  for (let count = 0; count < 21; count += 1) await save(answering(String(count)));
  expect([...replacedBotFlows.all()].map(({ flow }) => flow.nodes[1]?.data)).toEqual(
    Array.from({ length: 20 }, (_, index) => ({ text: String(index) })),
  );

  // A missing version, an edge to a node that does not exist, and a body that is too large.
  const broken: [unknown, number, RegExp][] = [
    [{}, 400, /^version: /],
    [{ ...answering('x'), edges: [{ id: 'e', source: '0', target: 'nothing' }] }, 400, /ناموجود/],
    [{ ...emptyFlow, nodes: [{ id: 'x'.repeat(2_200_000) }] }, 413, /./],
  ];
  for (const [flow, status, message] of broken) {
    expect(await save(flow)).toMatchObject({ status, body: { message: expect.stringMatching(message) } });
  }
  // The refused documents have left the last good one in place.
  expect(server.context.store.botFlows.get('current')?.flow.nodes[1]?.data).toEqual({ text: '20' });
  // A body of 1.5 million characters still passes, whereas 2.2 million were refused above.
  expect(
    (await save({ ...answering('پر'), boards: [{ id: 'b', name: 'x'.repeat(1_500_000) }] })).status,
  ).toBe(200);

  const games = (await observer.call<{ slug: string }[]>('GET', '/admin/bot-flow/games')).body;
  expect(games).toContainEqual({ slug: 'chess', name: 'Chess' });
  expect(games.map(({ slug }) => slug)).not.toContain('model_viewer');
  // A player without a staff role may not even read the document.
  const player = await signIn(server, '+989173380002');
  expect((await player.call('GET', '/admin/bot-flow')).status).toBe(403);
});

/** What one bot says to these messages by the first document; "" for silence. */
async function chat(room: TestRoom, messages: string[]): Promise<string[]> {
  const answers: string[] = [];
  for (const message of messages) {
    // Counts what was said before, so that only new messages are taken as the answer.
    const before = room.said().length;
    await room.hear(message);
    answers.push(room.said().slice(before).join(' / '));
  }
  return answers;
}

test('the first document is sound, and makes good company', async () => {
  // With the model off, meansSame leaves comparisons of meaning to aiStandIn.
  settle({ enabled: false });
  expect(parseFlow(firstFlow).issues).toEqual({ ok: true, errors: [], warnings: [] });
  const room = openTestRoom(server.context, firstFlow);
  // A constant makes every random choice repeatable.
  room.context.random = () => 0;
  room.join('سارا');
  // Long enough for the 2 seconds before the welcome, too short for the next remark.
  await room.pass(5);
  expect(room.said()).toHaveLength(1);
  const answers = await chat(room, [
    'سلام',
    'سلام!',
    'سلامتی',
    'چند بار بردی؟',
    'ردی؟',
    'اهل کجایی؟',
    'احمق',
    'مرسی',
    'شروع کن',
    'خداحافظ',
  ]);
  // The second greeting gets no answer, and neither does "بردی", which merely contains "ردی".
  expect(answers).toEqual([
    expect.stringContaining('سلام'),
    '',
    expect.stringContaining('شکر'),
    '',
    expect.stringContaining('آماده'),
    expect.stringContaining('تهران'),
    expect.stringContaining('مهربون'),
    expect.stringContaining('خواهش'),
    expect.stringContaining('شروع'),
    expect.stringContaining('خداحافظ'),
  ]);

  // It speaks up when nobody says a word, but does not go on for ever.
  const lonely = openTestRoom(server.context, firstFlow);
  lonely.join('آرش');
  await lonely.pass(7200);
  // The welcome and the two later remarks are all that two hours bring.
  expect(lonely.said()).toHaveLength(3);

  const crowded = openTestRoom(server.context, firstFlow);
  // Tries the upper end of the random range, as the first room had the lower.
  crowded.context.random = () => 0.99;
  for (const name of ['سارا', 'آرش', 'نگار']) crowded.join(name);
  await crowded.pass(12);
  // Three people coming in do not bring three welcomes.
  expect(crowded.said()).toHaveLength(1);
});
