/*
 * Plays drawn bot flows in test rooms and checks what the bots then say or do. A case gives the
 * steps of a flow, an act that lets people and bots come, speak and wait, and the outcome; the
 * edges between steps are written as "0 out 1", which leads from step 0 by its port "out" to step
 * 1. All tests share one server, so rooms and model settings are reset before each of them. The
 * later tables cover the model's prompt, the commands and the conditions in the same way.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { aiReplyDefaults } from '#rules/administrativeDefaults.ts';
import type { FlowCondition, FlowNodeData } from '#rules/records/botFlow.ts';
import { startMatch } from '../../matches/start.ts';
import { setReady } from '../../rooms/commands.ts';
import { leaveRoom } from '../../rooms/leave.ts';
import { requestFriendship } from '../../social/friends.ts';
import { startTestServer, type TestServer } from '../../testPlayer.ts';
import { draw, openTestRoom, type TestRoom } from './testRoom.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // The round that opens rooms of bots repeats under the name fake-rooms; left running, it could
  // put rooms and bots of its own among those of the tests.
  for (const name of ['guests', 'fake-rooms']) server.context.alarms.clear(name);
});
beforeEach(() => {
  const { aiSettings, rooms } = server.context.store;
  // The rooms are copied into an array first, because the loop deletes from the collection that it
  // walks through.
  for (const { id } of [...rooms.all()]) rooms.delete(id);
  // With both delays at 0 the answer is due at once whatever random gives, and with the model off
  // a message that no trigger matches stays unanswered, so only the drawn flow speaks. The model's
  // own test overwrites these settings, hence the reset before each test.
  const settings = { ...aiReplyDefaults, replyDelayMinSeconds: 0, replyDelayMaxSeconds: 0, enabled: false };
  aiSettings.put({ id: 'ai', ...settings });
});
afterAll(() => server.close());

type Steps = Parameters<typeof draw>[0];
type Act = (room: TestRoom) => unknown;
/**
 * The lines in said are compared in order and in full, so one line too many fails as well. Cases
 * without edges rely on the steps being joined one after the other.
 */
type Case = [name: string, steps: Steps, act: Act, said: string[], edges?: string[]];

/**
 * Listens for one word unless data brings other patterns, which replace it rather than add to it.
 */
const when = (data: Partial<FlowNodeData['trigger.message']> = {}): Steps[number] => [
  'trigger.message',
  { patterns: ['بیا'], ...data },
];
const say = (text: string, onlyWhenTarget?: boolean): Steps[number] => [
  'action.say',
  { text, onlyWhenTarget },
];
/**
 * One bot joins and the texts are heard strictly one after another, so that a later text meets
 * what the bot remembers of the earlier ones, as "once a stay" needs.
 */
const hearAll =
  (...texts: string[]): Act =>
  async (room) => {
    room.join('سارا');
    for (const text of texts) await room.hear(text);
  };

/**
 * The room is read again at each step, because setReady changes the stored one and a copy taken
 * before would be out of date.
 */
function play(room: TestRoom) {
  for (const { userId } of room.read().members) setReady(room.context, room.read(), userId, true);
  startMatch(room.context, room.read(), room.person.id);
}

test.each<Case>([
  [
    'contains: in other spelling',
    [when({ patterns: ['می‌كني'] }), say('۱')],
    hearAll('چه میکنی؟', 'نه'),
    ['۱'],
  ],
  ['exact: the whole message', [when({ match: 'exact' }), say('۱')], hearAll('بیا!!', 'بیا تو'), ['۱']],
  ['regex', [when({ match: 'regex', patterns: ['^b.d$'] }), say('۱')], hearAll('BAD', 'bird'), ['۱']],
  [
    'ai: the same meaning, by its words without a model',
    [when({ match: 'ai', patterns: ['بازی می‌کنی'] }), say('۱')],
    hearAll('بازی دوست داری؟', 'گرسنه‌ام'),
    ['۱'],
  ],
  ['once a stay', [when({ replyOncePerChat: true }), say('۱')], hearAll('بیا', 'بیا'), ['۱']],
  [
    'the trigger of this game comes first, that of another one never',
    [when({ gameSlug: 'chess' }), say('شطرنج'), when(), say('همه'), when({ gameSlug: 'ludo' }), say('منچ')],
    hearAll('بیا'),
    ['منچ'],
    ['0 out 1', '2 out 3', '4 out 5'],
  ],
  [
    'lobby and match are two permissions',
    [when({ onlyInGame: false }), say('لابی'), when({ onlyInLobby: false }), say('بازی')],
    async (room) => {
      // The same word is said before and during a match. The flag onlyInGame: false has to shut
      // the first trigger out of the match, or its line would be heard a second time there.
      room.join('سارا');
      await room.hear('بیا');
      play(room);
      await room.hear('بیا');
    },
    ['لابی', 'بازی'],
    ['0 out 1', '2 out 3'],
  ],
  [
    'who is addressed: a name, a reply, then the running conversation',
    [when({ onlyWhenAddressed: true }), say('/name-user')],
    async (room) => {
      // Sara answers while she is alone, and still does after Arash has joined, as the
      // conversation is with her. Naming Arash moves it to him, and the next message, which names
      // nobody, stays with him. The reply at the end brings it back to Sara.
      const sara = room.join('سارا');
      await room.hear('بیا');
      room.join('آرش');
      await room.hear('بیا');
      await room.hear('آرش بیا');
      await room.hear('بیا دیگه');
      // Index 0 is the person's first message and index 1 the answer to it. The check below makes
      // sure of the author, since the last step proves nothing if the reply points to another
      // message.
      const first = room.context.store.roomMessages.find('room', room.read().id)[1];
      expect(first?.userUuid).toBe(sara.id);
      await room.hear(`[CHAT_REPLY:${first?.id}|x]\nبیا`);
    },
    ['سارا', 'سارا', 'آرش', 'آرش', 'سارا'],
  ],
  [
    'join: once, not when a match starts',
    [['trigger.join'], say('آمدم')],
    async (room) => {
      room.join('سارا');
      await room.pass(1);
      // The bot was already there when the match starts, so a second greeting here would mean that
      // the start was taken for a joining.
      play(room);
      await room.pass(1);
    },
    ['آمدم'],
  ],
  [
    'insult: before any other trigger',
    [when({ patterns: ['احمق'] }), say('پیام'), ['trigger.insult'], say('توهین')],
    hearAll('خیلی احمقی', 'خرید کردم'),
    ['توهین'],
    ['0 out 1', '2 out 3'],
  ],
  [
    'a guard in the chain',
    [when(), ['trigger.skipMessage', { patterns: ['بیا نه'], match: 'exact' }], say('۱')],
    hearAll('بیا نه', 'بیا'),
    ['۱'],
  ],
  [
    'a guard beside the chain',
    [when(), say('۱'), ['trigger.skipMessage', { patterns: ['نه'], match: 'contains' }]],
    hearAll('بیا نه', 'بیا'),
    ['۱'],
    ['0 out 1', '2 out 1'],
  ],
  [
    'say only while it is the addressee at that moment',
    [when(), ['action.wait', { seconds: 5 }], say('/name-user', true)],
    async (room) => {
      // Both bots hear the first message and begin to wait. The second holds no pattern but makes
      // Arash the addressee, so after five seconds Sara stays silent and he speaks, although the
      // first message was for her.
      for (const name of ['سارا', 'آرش']) room.join(name);
      await room.hear('سارا بیا');
      await room.hear('آرش!');
      await room.pass(5);
    },
    ['آرش'],
  ],
  [
    'names cannot become gifts',
    [when(), say('{sender} {owner} {game} {other}')],
    async (room) => {
      room.join('سارا');
      // The guest's name is both a gift tag and a placeholder. In the answer it has lost its
      // square brackets, and the {owner} inside it is not filled in, which shows that inserted
      // values are not searched for placeholders again. The unknown {other} stays as it is.
      const guest = room.enter('[ITEM_GIFT:a|{owner}]');
      await room.hear('بیا', guest);
    },
    ['ITEM_GIFT:a|{owner} نیما منچ {other}'],
  ],
  [
    'random: one of the paths',
    [when(), ['control.random'], say('۱'), say('۲')],
    async (room) => {
      room.join('سارا');
      // The two ends of the range: 0 must choose the first path and 0.99 the last one.
      for (const random of [0, 0.99]) {
        room.context.random = () => random;
        await room.hear('بیا');
      }
    },
    ['۱', '۲'],
    ['0 out 1', '1 random 2', '1 random 3'],
  ],
  ['random text of old documents', [when(), ['action.random', { texts: ['', '۱'] }]], hearAll('بیا'), ['۱']],
  [
    'stop: silent, except when it is addressed',
    [
      when(),
      ['action.stop'],
      when({ patterns: ['هستی'], onlyWhenAddressed: true }),
      say('هستم'),
      ['trigger.join'],
      ['control.loop', { everySeconds: 5 }],
      say('تیک'),
    ],
    async (room) => {
      room.join('سارا');
      // Six seconds hold two ticks, at 0 and at 5. After the stop a whole minute adds none, which
      // shows that the loop has ended and is not merely late.
      await room.pass(6);
      await room.hear('بیا');
      await room.pass(60);
      await room.hear('بیا');
      await room.hear('هستی؟');
    },
    ['تیک', 'تیک', 'هستم'],
    ['0 out 1', '2 out 3', '4 out 5', '5 out 6'],
  ],
  [
    'loop: at once, then at its interval, while the bot is there',
    [['trigger.join'], ['control.loop', { everySeconds: 10 }], say('تیک')],
    async (room) => {
      const bot = room.join('سارا');
      // Ticks fall at 0, 10 and 20 seconds. Had the loop outlived the bot's leaving, the next
      // minute would add six more.
      await room.pass(25);
      leaveRoom(room.context, room.read(), bot.id);
      await room.pass(60);
    },
    ['تیک', 'تیک', 'تیک'],
  ],
])('%s', async (_name, steps, act, said, edges) => {
  const room = openTestRoom(server.context, draw(steps, edges));
  await act(room);
  expect(room.said()).toEqual(said);
});

test('the model answers with its guidance and what staff have written for this place', async () => {
  const { outside, store } = server.context;
  // The key must not be empty: sayByModel turns to outside.ai only when there is one, and the
  // reply replaced below would otherwise never be asked for.
  store.aiSettings.put({
    ...aiReplyDefaults,
    id: 'ai',
    enabled: true,
    apiKey: 'k',
    replyDelayMinSeconds: 0,
    replyDelayMaxSeconds: 0,
  });
  const info = (text: string, data = {}): Steps[number] => ['info.ai', { text, ...data }];
  const steps: Steps = [
    when(),
    ['action.ai', { guidance: 'به {sender} خوشامد بگو' }],
    info('همه‌جا'),
    info('لابی', { scope: 'lobby' }),
    info('بازی', { scope: 'game' }),
    info('منچ', { gameSlugs: ['ludo'] }),
    info('شطرنج', { gameSlugs: ['chess'] }),
  ];
  // Only the trigger and the model's step are joined. The info steps need no edge, as knowledgeFor
  // goes through all nodes of the document.
  const room = openTestRoom(server.context, draw(steps, ['0 out 1']));
  const asked: string[] = [];
  room.context.outside = {
    ...outside,
    ai: {
      ...outside.ai,
      reply: async (_connection, lines) => {
        asked.push(lines[0]?.content ?? '');
        // The brackets are there to be removed: the bot has to say the words without them.
        return { model: 'm', text: '[خوش] آمدی' };
      },
    },
  };
  await hearAll('بیا')(room);
  expect(room.said()).toEqual(['خوش آمدی']);
  expect(asked).toHaveLength(1);
  // The first two lines are the general prompt and the bot's description. Of the notes, those for
  // a match and for chess are missing because this is a ludo room without a match; the guidance
  // comes last, with the sender's name filled in.
  expect(asked[0]?.split('\n').slice(2)).toEqual(['همه‌جا', 'لابی', 'منچ', 'به نیما خوشامد بگو']);
  // Without a path the model answers too, but only once and only for the bot that is spoken to.
  room.join('آرش');
  // No trigger matches this text, so it goes on to the model, but only for the addressee. Two
  // lines in all mean that the other bot kept quiet.
  await room.hear('چه خبر؟');
  expect(room.said()).toHaveLength(2);
});

test.each<[FlowNodeData['action.command']['command'], (room: TestRoom, botId: string) => unknown]>([
  ['ready', ({ read }, botId) => read().members.find(({ userId }) => userId === botId)?.isReady],
  ['start', ({ read }) => read().matchId !== null],
  ['leave', ({ read }, botId) => !read().members.some(({ userId }) => userId === botId)],
  [
    'report',
    ({ context, person }, botId) => context.store.reports.get(`${botId}:${person.id}`)?.reason === 'بیا',
  ],
  ['accept-all-friends', ({ context, person }) => context.store.friendships.count('user', person.id) === 1],
  ['none', ({ said }) => said().length === 0],
])('command %s', async (command, isDone) => {
  const room = openTestRoom(server.context, draw([when(), ['action.command', { command }]]));
  const bot = room.join('سارا');
  requestFriendship(room.context, room.person, bot);
  // For this command the bot is made the owner and the person is ready beforehand, so that the
  // command itself is all that is left to do.
  if (command === 'start') {
    setReady(room.context, room.read(), room.person.id, true);
    room.change({ ownerId: bot.id });
  }
  // Proves that the outcome is not there already, else the check at the end would pass without the
  // command. For "none" the outcome is silence, which holds from the start.
  if (command !== 'none') expect(isDone(room, bot.id)).toBeFalsy();
  await room.hear('بیا');
  expect(isDone(room, bot.id)).toBe(true);
});

const ready = (room: TestRoom, ...userIds: string[]) => {
  for (const userId of userIds) setReady(room.context, room.read(), userId, true);
};

function beSilentForLong({ change, context, read }: TestRoom) {
  const { roomMessages } = context.store;
  // One second more than the 60 that the condition asks for. The times are moved back instead of
  // letting a minute pass, because the flow's wait of one second would run out long before.
  const longAgo = new Date(context.now() - 61_000).toISOString();
  for (const message of roomMessages.find('room', read().id))
    roomMessages.put({ ...message, createdAt: longAgo });
  change({ members: read().members.map((member) => ({ ...member, joinedAt: longAgo })) });
}

/** What to do so that the condition, false before, holds. */
test.each<
  [FlowCondition, FlowNodeData['control.if']['params'], (room: TestRoom, botId: string) => unknown, string?]
>([
  ['me.isOwner', {}, (room, botId) => room.change({ ownerId: botId })],
  ['me.isReady', {}, (room, botId) => ready(room, botId)],
  ['me.isMale', {}, ({ context }, botId) => server.give({ id: botId }, { gender: 'male' }) ?? context],
  [
    'onlyMeNotReady',
    {},
    (room) =>
      ready(
        room,
        ...room
          .read()
          .members.slice(2)
          .map(({ userId }) => userId),
      ),
  ],
  ['senderIsOwner', {}, (room) => room.change({ ownerId: room.person.id })],
  ['humanCount>=n', { n: 3 }, (room) => room.enter('سوم')],
  ['noMessageSince', { seconds: 60 }, beSilentForLong],
  [
    'allHumansReady',
    {},
    (room) =>
      ready(
        room,
        ...room
          .read()
          .members.slice(2)
          .map(({ userId }) => userId),
      ),
  ],
  ['inMatch', {}, (room) => room.change({ matchId: 'm' })],
  ['insult', {}, () => {}, 'بیا خره'],
  ['mentionsMe', {}, () => {}, 'بیا سارا'],
  ['messageMatches', { pattern: 'زود' }, () => {}, 'زود بیا'],
])('condition %s', async (condition, params, fulfil, text = 'بیا') => {
  // The wait leaves a gap between the trigger and the check, in which the test can change the room
  // after the message was heard.
  const steps: Steps = [
    when(),
    ['action.wait', { seconds: 1 }],
    ['control.if', { condition, params }],
    say('بله'),
    say('نه'),
  ];
  const flow = draw(steps, ['0 out 1', '1 out 2', '2 yes 3', '2 no 4']);
  const room = openTestRoom(server.context, flow);
  const bot = room.join('سارا');
  // Makes two people in the room, so humanCount>=n with n at 3 is false until a third one enters.
  const guest = room.enter('مهمان');
  // The person who speaks must not be the owner in the first round; the case gives the room back
  // before the second.
  if (condition === 'senderIsOwner') room.change({ ownerId: guest.id });
  server.give(bot, { gender: 'female' });
  await room.hear('بیا');
  await room.pass(1);
  // The second text still holds the trigger's word, or the flow would not start again. In the last
  // three cases it alone makes the condition true, and their fulfil does nothing.
  await room.hear(text);
  // Comes after the message, since noMessageSince has to move this newest message back as well,
  // and before the wait is over, when the condition is checked.
  await fulfil(room, bot.id);
  await room.pass(1);
  expect(room.said()).toEqual(['نه', 'بله']);
});
