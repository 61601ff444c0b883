/*
 * Checks that the thread record kept for each conversation stays true to its messages. Each test
 * gets a new store in a temporary folder, fills it with messages from a small factory and changes
 * them through the functions under test. The central helper counts everything again from the
 * stored messages and compares that with the thread, which the code updates by adding and
 * subtracting. The other tests cover undoing a failed change, the state of support conversations
 * and paging.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { supportUserId } from '#rules/sharedRules.ts';
import { createUser } from '../players/account.ts';
import { pairKey, type StoredDirectMessage, unseenBy } from '../store/social.ts';
import { openStore, type Store } from '../store.ts';
import { deleteMessages, markModerated, markSeen, putMessages, readPage } from './directMessages.ts';
import { welcomeMessage } from './support.ts';

let folder: string;
let store: Store;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'nuvaro-messages-'));
  store = openStore(join(folder, 'store.sqlite'));
});
afterEach(() => {
  store.close();
  rmSync(folder, { recursive: true });
});

/**
 * Counts on through all tests, so ids stay unique and each message is one millisecond later than
 * the one made before it.
 */
let written = 0;
function message(senderId: string, receiverId: string, text = 'سلام'): StoredDirectMessage {
  written += 1;
  const createdAt = new Date(1_800_000_000_000 + written).toISOString();
  return { id: `${written}`, senderId, receiverId, message: text, isSeen: false, createdAt, agentName: null };
}

const sara = 'sara';
const reza = 'reza';
const pair = pairKey(sara, reza);

/** What the thread of a conversation must tell, counted anew. */
function expectAgreement(id = pair) {
  const messages = store.directMessages.find('pair', id);
  const thread = store.threads.get(id);
  const countUnseen = (userId: string) =>
    messages.filter(({ isSeen, receiverId }) => !isSeen && receiverId === userId).length;
  // `find` has to give the oldest message first for this. With no messages left, both sides are
  // undefined.
  expect(thread?.last).toEqual(messages.at(-1));
  for (const userId of id.split(':')) {
    expect(thread ? unseenBy(thread, userId) : 0).toBe(countUnseen(userId));
    // Each store checked here holds a single conversation, so these counts can only be 0 or 1.
    expect(store.threads.count('unseen', userId)).toBe(countUnseen(userId) > 0 ? 1 : 0);
    expect(store.threads.count('user', userId)).toBe(messages.length > 0 ? 1 : 0);
  }
  expect(thread?.unmoderatedCount ?? 0).toBe(messages.filter(({ adminSeen }) => !adminSeen).length);
  return thread;
}

test('a thread agrees with its messages after every change', async () => {
  const [first, second, third] = [message(sara, reza), message(reza, sara), message(sara, reza)];
  // Functions, so that the `find` in the last step runs when its turn comes. The repeated deletion
  // of `third` must not lower the counts twice. The 120 new messages and the still unseen `second`
  // make 121 for `markSeen`: six full batches of 20 and one of 1, which ends its loop.
  const steps: (() => unknown)[] = [
    () => putMessages(store, [first]),
    () => putMessages(store, [second, third]),
    () => markModerated(store, pair),
    () => putMessages(store, [{ ...third, message: 'خداحافظ', adminSeen: false }]),
    () => markSeen(store, reza, sara),
    () => deleteMessages(store, [third]),
    () => deleteMessages(store, [third]),
    () =>
      putMessages(
        store,
        Array.from({ length: 120 }, () => message(reza, sara)),
      ),
    () => markSeen(store, sara, reza),
    () => markModerated(store, pair),
    () => deleteMessages(store, store.directMessages.find('pair', pair)),
  ];
  for (const step of steps) {
    await step();
    expectAgreement();
  }
  expect(store.threads.get(pair)).toBeUndefined();
});

test('a change that fails leaves messages and thread as they were', () => {
  const first = message(sara, reza);
  putMessages(store, [first]);
  const fail = () =>
    store.change(() => {
      // Both calls succeed within the outer change, so the throw has to undo the messages as well
      // as the thread.
      putMessages(store, [message(reza, sara)]);
      deleteMessages(store, [first]);
      throw new Error('the disk is full');
    });
  expect(fail).toThrow('the disk is full');
  expect(expectAgreement()?.last).toEqual(first);
});

test('conversations with support are told apart by what was written after the welcome', () => {
  const { id } = createUser(store, 0, { userId: supportUserId, fullName: 'پشتیبانی', role: 'admin' });
  const welcome = message(id, sara, welcomeMessage);
  const question = message(sara, id);
  const supportOf = () => store.threads.get(pairKey(id, sara))?.support;
  putMessages(store, [welcome]);
  expect(supportOf()).toBe('welcomed');
  putMessages(store, [question]);
  expect(supportOf()).toBe('written');
  deleteMessages(store, [question]);
  expect(supportOf()).toBe('welcomed');
  // The text is the welcome again, but two messages now exist, so it no longer counts as a mere
  // welcome.
  putMessages(store, [message(id, sara, welcomeMessage)]);
  expect(supportOf()).toBe('written');
  expect(store.threads.count('list', 'players')).toBe(0);
});

test('a page has the messages before its cursor and tells whether there are older ones', () => {
  const messages = Array.from({ length: 5 }, () => message(sara, reza));
  putMessages(store, messages);
  // The time of the fourth message, which is itself left out. Three are older: a limit of 2 gives
  // the second and third with one more to come, a limit of 3 gives them all.
  const cursor = Date.parse(messages[3]?.createdAt ?? '');
  expect(readPage(store, pair, 2, cursor)).toEqual({ messages: messages.slice(1, 3), hasMore: true });
  expect(readPage(store, pair, 3, cursor)).toEqual({ messages: messages.slice(0, 3), hasMore: false });
});
