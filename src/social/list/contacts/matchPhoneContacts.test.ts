/*
 * Checks how the address book is read, sliced, matched and named. The server request is a mock,
 * while the plugin is faked through the global window, so the real plugin lookup runs as well. The
 * tests cover slices, duplicates and missing names, then the cases that yield null or stop early.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { postFriendsContactsMatch } from '#core/rest/friends.ts';
import type { ContactMatch } from '#rules/records/social.ts';
import type { PhoneContact } from './contactsPlugin.ts';
import { matchPhoneContacts } from './matchPhoneContacts.ts';

vi.mock('#core/rest/friends.ts', () => ({ postFriendsContactsMatch: vi.fn() }));
const match = vi.mocked(postFriendsContactsMatch);

/**
 * The handle differs from the id, so a result such as 'handle 3' proves that the name came from
 * the handle.
 */
const user = (id: string, fullName: string | null = null) => ({
  id,
  userId: `handle ${id}`,
  fullName,
  avatarUrl: null,
});

/**
 * Has no `requestPermissions`, because matching just checks the permission and never asks for it.
 */
function installPlugin(contacts: PhoneContact[], state = 'granted') {
  const plugin = {
    checkPermissions: async () => ({ contacts: state }),
    readPhoneContacts: async () => ({ contacts }),
  };
  vi.stubGlobal('window', {
    NuvaroNative: { getPlatform: () => 'android', Plugins: { NuvaroContacts: plugin } },
  });
}

/** Each phone number of the address book is the id of its user. */
const answerAll = async (_: string, phones: string[]): Promise<ContactMatch[]> =>
  phones.map((phone, contactIndex) => ({ user: user(phone), contactIndex }));

beforeEach(() => {
  // The reset drops the calls and the implementation of the previous test; the default answer is
  // then set anew.
  match.mockReset().mockImplementation(answerAll);
});
// Takes the fake plugin away again; the last test begins without one.
afterEach(() => vi.unstubAllGlobals());

it('sends a large address book in slices and finds the names across them', async () => {
  // Two full slices of 500 and one contact more.
  installPlugin(Array.from({ length: 1001 }, (_, index) => ({ name: `n${index}`, phone: `p${index}` })));
  const found = await matchPhoneContacts('token');
  expect(match.mock.calls.map(([, phones]) => phones.length)).toEqual([500, 500, 1]);
  expect(found).toHaveLength(1001);
  // The indexes in an answer start at 0 in each slice. Looked up in the whole address book, 'p500'
  // would get the name 'n0'; comparing the digits after the first letter catches that.
  expect(found?.every(({ name, user: { id } }) => name.slice(1) === id.slice(1))).toBe(true);
});

it('lists each player once, by the first name known, in Persian order', async () => {
  installPlugin([
    { name: ' پدرام ', phone: '1' },
    { name: 'کار', phone: '1' },
    { name: ' ', phone: '2' },
    { name: '', phone: '3' },
    { name: 'آرش', phone: '4' },
  ]);
  // Player 1 matches twice and keeps the first name, trimmed. Player 2 has a blank contact name
  // and gets the full name; player 3 has neither and gets the handle.
  match.mockImplementation(async () => [
    { user: user('1'), contactIndex: 0 },
    { user: user('1'), contactIndex: 1 },
    { user: user('2', ' چیستا '), contactIndex: 2 },
    { user: user('3'), contactIndex: 3 },
    { user: user('4'), contactIndex: 4 },
  ]);
  const found = await matchPhoneContacts('token');
  // Sorting the expected names with the same collation leaves open where the Latin handle falls
  // among the Persian ones.
  expect(found?.map(({ name }) => name)).toEqual(
    ['آرش', 'پدرام', 'چیستا', 'handle 3'].sort((a, b) => a.localeCompare(b, 'fa')),
  );
});

it('reads nothing without permission or outside the wrapper, and stops when it is cancelled', async () => {
  expect(await matchPhoneContacts('token')).toBeNull();
  installPlugin([{ name: 'a', phone: '1' }], 'prompt');
  expect(await matchPhoneContacts('token')).toBeNull();
  // Enough contacts for three requests. The first one aborts the signal, so the loop must throw
  // before the second.
  installPlugin(Array.from({ length: 1001 }, () => ({ name: 'a', phone: '1' })));
  const controller = new AbortController();
  match.mockImplementation(async () => {
    controller.abort();
    return [];
  });
  await expect(matchPhoneContacts('token', controller.signal)).rejects.toThrow(/abort/i);
  expect(match).toHaveBeenCalledTimes(1);
});
