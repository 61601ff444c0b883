/*
 * Checks two lists that staff read: chats between players, and the support inbox. Messages are put
 * straight into the store of a test server, then the row generators are called and their JSON is
 * parsed. Both tests write to the same server, so messages of the first are still there in the
 * second.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { SupportThread } from '#rules/records/social.ts';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { createUser } from '../players/account.ts';
import { putMessages } from '../social/directMessages.ts';
import { supportAccount, welcomeMessage } from '../social/support.ts';
import type { User } from '../store/accounts.ts';
import { startTestServer, type TestServer } from '../testPlayer.ts';
import type { Rows } from './polledList.ts';
import { createSupportRows } from './supportInbox.ts';
import { userChatRows } from './userChats.ts';

let server: TestServer;
let support: Readonly<User>;
let people: Readonly<User>[];

beforeAll(async () => {
  server = await startTestServer();
  const { store } = server.context;
  support = supportAccount(server.context);
  // The user ids differ in their last digit, 0 to 3, by which the first test names the chats.
  people = ['سارا', 'امیر\u200cعلی', 'Kian', 'مینا'].map((fullName, index) =>
    createUser(store, 0, { fullName, userId: `20000000000${index}` }),
  );
});
afterAll(() => server.close());

let written = 0;
function write(
  sender: Readonly<User> | undefined,
  receiver: Readonly<User> | undefined,
  message = 'سلام',
  adminSeen = false,
) {
  // Players come out of destructured arrays, so their type includes undefined; this check narrows
  // it.
  if (!sender || !receiver) throw new Error('Nobody writes.');
  written += 1;
  // Each message is one millisecond later than the one before, so the order of the calls is the
  // order of the chats.
  const createdAt = new Date(1_800_000_000_000 + written).toISOString();
  const ids = { id: randomUUID(), senderId: sender.id, receiverId: receiver.id };
  putMessages(server.context.store, [
    { ...ids, message, isSeen: false, createdAt, agentName: null, adminSeen },
  ]);
}

/**
 * A row may be null, and is then skipped.
 */
const read = <Row>(rows: Rows): Row[] =>
  Array.from(rows).flatMap((row) => (row ? JSON.parse(row.toString()) : []));

test('staff find the latest chats of players, by either of the two', () => {
  const [sara, amir, kian, mina] = people;
  write(sara, amir);
  write(amir, kian);
  write(kian, mina, 'سلام', true);
  write(support, sara);
  // A chat is shown as the last digits of its two players: '23' is Kian with Mina.
  const chats = (search: string, unseenOnly = false, most = 9) =>
    read<UserChatPair>(userChatRows(server.context, { search, unseenOnly }, most)).map(({ userA, userB }) =>
      [userA, userB].map(({ userId }) => userId.at(-1)).join(''),
    );
  // Newest first. Sara's chat with support is missing, as it belongs to the inbox.
  expect(chats('')).toEqual(['23', '12', '01']);
  // The one message of '23' was written as seen by staff.
  expect(chats('', true)).toEqual(['12', '01']);
  expect(chats('', false, 1)).toEqual(['23']);
  // The limit counts matches, not chats looked at: '23' is newest but seen, so the single place
  // goes to '12'.
  expect(chats('2000', true, 1)).toEqual(['12']);
  // Outer spaces, letter case, zero-width non-joiners and the script of digits make no difference
  // to a search.
  for (const [search, found] of [
    [' kIAN ', ['23', '12']],
    ['امیرعلی', ['12', '01']],
    ['سا\u200cرا', ['01']],
    ['۲۰۰۰۰۰۰۰۰۰۰۳', ['23']],
    ['پشتیبانی', []],
  ] as const) {
    expect(chats(search), search).toEqual(found);
  }
});

test('the support inbox has every unread conversation and the latest of the others', () => {
  const { store } = server.context;
  const [unread, older, newer, welcomed, latest] = Array.from({ length: 5 }, (_, index) =>
    createUser(store, 0, { fullName: String(index) }),
  );
  write(unread, support);
  write(support, older);
  write(support, newer);
  write(support, welcomed, welcomeMessage);
  write(support, latest, welcomeMessage);
  const inbox = (hasWelcomes: boolean) =>
    read<SupportThread>(createSupportRows(server.context, hasWelcomes, 1)()).map(
      ({ hasOnlyWelcomeMessage, unreadCount, user }) => [user.fullName, unreadCount, hasOnlyWelcomeMessage],
    );
  // The limit of 1 applies to read conversations: '2' takes the place and '1' is cut, though '1'
  // is newer than the unread '0'.
  const written = [
    ['2', 0, false],
    ['0', 1, false],
  ];
  expect(inbox(false)).toEqual(written);
  // Conversations with nothing but the welcome have a limit of their own: '4' is added, '3' is
  // cut, and '2' keeps its place.
  expect(inbox(true)).toEqual([['4', 0, true], ...written]);
});
