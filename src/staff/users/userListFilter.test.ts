/*
 * Checks the functions that turn a staff member's filter choices into the list of shown users. One
 * table pins how typed phone text is normalized; another merges partial filters over the defaults
 * and compares the resulting user ids, joined in order, with one string. The last test pins which
 * choices count as a difference from the default filter.
 */
import { expect, test } from 'vitest';
import { makeUser } from './testUser.ts';
import {
  countUserListFilter,
  defaultUserListFilter,
  filterAndSortUsers,
  normalizePhoneQuery,
  type UserListFilter,
} from './userListFilter.ts';

// A country or trunk prefix is cut only when a 9 follows it: "98912" becomes "912", but "98" and
// "021" stay whole.
test.each([
  ['۰۹۱۲ ۰۰۰', '912000'],
  ['+98 (912) 000-0000', '9120000000'],
  ['0098912.000', '912000'],
  ['98912', '912'],
  ['912', '912'],
  ['98', '98'],
  ['021', '021'],
  [' - ', ''],
])('the phone number "%s" is compared as "%s"', (typed, compared) => {
  expect(normalizePhoneQuery(typed)).toBe(compared);
});

const users = [
  makeUser({ userId: 'away', phone: '09120000001', lastSeenAt: '2025-03-01T10:00:00Z', superVip: true }),
  makeUser({ userId: 'never', phone: null, createdAt: '2025-02-01T00:00:00Z' }),
  makeUser({
    userId: 'online',
    phone: '+98 912 000 0002',
    isOnline: true,
    role: 'observer',
    lastLoginAt: '2025-03-01T00:00:00Z',
  }),
  makeUser({
    userId: 'recent',
    phone: '9350000003',
    lastSeenAt: '2025-03-02T10:00:00Z',
    lastLoginAt: '2025-03-02T00:00:00Z',
  }),
];

// A query of spaces alone is no search and keeps all four users. "- " is a search that normalizes
// to nothing, and matches nobody.
test.each<[Partial<UserListFilter>, string]>([
  [{}, 'online recent away never'],
  [{ sortBy: 'registeredAt' }, 'never away online recent'],
  [{ sortBy: 'lastLoginAt' }, 'recent online away never'],
  [{ phoneQuery: '0912 000' }, 'online away'],
  [{ phoneQuery: ' ' }, 'online recent away never'],
  [{ phoneQuery: '- ' }, ''],
  [{ online: 'yes' }, 'online'],
  [{ online: 'no' }, 'recent away never'],
  [{ role: 'observer' }, 'online'],
  [{ role: 'normal', superVip: 'yes' }, 'away'],
  [{ superVip: 'no' }, 'online recent never'],
])('the filter %j shows "%s"', (filter, shown) => {
  const rows = filterAndSortUsers(users, { ...defaultUserListFilter, ...filter });
  expect(rows.map(({ userId }) => userId).join(' ')).toBe(shown);
});

test('counts what differs from the plain list', () => {
  expect(countUserListFilter({ ...defaultUserListFilter, phoneQuery: ' ' })).toBe(0);
  expect(
    countUserListFilter({
      phoneQuery: '9',
      online: 'no',
      role: 'admin',
      superVip: 'yes',
      sortBy: 'lastLoginAt',
    }),
  ).toBe(5);
});
