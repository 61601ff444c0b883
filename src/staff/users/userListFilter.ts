/*
 * Narrows a list of user records by a filter and puts the remaining ones in the chosen order. The
 * yes/no choices, the role and the phone number must all match before a user reaches the sort.
 * Counting the active choices compares with literal values, not with the default filter object, so
 * a new default has to be changed in both places.
 */
import { sortByPresence } from '#people/presence.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { normalizeDigits } from '#ui/fields/typedInput.ts';
import { newestFirst } from '../lists/newestFirst.ts';
import { matchesTriState, type TriState } from '../lists/triState.ts';

export interface UserListFilter {
  phoneQuery: string;
  online: TriState;
  role: 'any' | AdminUserRecord['role'];
  superVip: TriState;
  sortBy: 'onlinePriority' | 'registeredAt' | 'lastLoginAt';
}

export const userListFiltersKey = 'nuvaro:admin-user-list-filters';

export const defaultUserListFilter: UserListFilter = {
  phoneQuery: '',
  online: 'any',
  role: 'any',
  superVip: 'any',
  sortBy: 'onlinePriority',
};

export const countUserListFilter = (filter: UserListFilter) =>
  [
    filter.phoneQuery.trim() !== '',
    filter.online !== 'any',
    filter.role !== 'any',
    filter.superVip !== 'any',
    filter.sortBy !== 'onlinePriority',
  ].filter(Boolean).length;

/** Mobile numbers start with 9 in it, however their country code was written. */
export const normalizePhoneQuery = (text: string) =>
  normalizeDigits(text)
    .replace(/[\s().-]/g, '')
    .replace(/^(?:\+98|0098|98|0)(?=9)/, '');

function sortUsers(users: readonly AdminUserRecord[], sortBy: UserListFilter['sortBy']) {
  if (sortBy === 'onlinePriority') return sortByPresence(users);
  return newestFirst(
    users,
    sortBy === 'registeredAt' ? (user) => user.createdAt : (user) => user.lastLoginAt,
  );
}

export function filterAndSortUsers(
  users: readonly AdminUserRecord[],
  filter: UserListFilter,
): AdminUserRecord[] {
  const isSearching = filter.phoneQuery.trim() !== '';
  // Query and stored number are normalized alike: "0912 000" becomes "912000", which begins the
  // "9120000002" made from "+98 912 000 0002".
  const wanted = normalizePhoneQuery(filter.phoneQuery);
  // Every string starts with an empty one, so a query like "- " would match all users without the
  // check of the wanted text. A user without a phone drops out of any search.
  const hasPhone = ({ phone }: AdminUserRecord) =>
    !isSearching || (wanted !== '' && normalizePhoneQuery(phone ?? '').startsWith(wanted));
  const kept = users.filter(
    (user) =>
      matchesTriState(user.isOnline, filter.online) &&
      (filter.role === 'any' || user.role === filter.role) &&
      matchesTriState(user.superVip, filter.superVip) &&
      hasPhone(user),
  );
  return sortUsers(kept, filter.sortBy);
}
