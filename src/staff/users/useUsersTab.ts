/*
 * Holds the administrators' user list together with its filter, the open edit and the actions on a
 * user. Polls and answers to actions both change `rows`, from which the shown list and the edit
 * draft are derived. Actions alter the list only after the server has answered, so a failed
 * request leaves the rows as they were.
 */
import { useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import {
  deleteAdminUser,
  getAdminUsers,
  patchAdminUserBotBan,
  patchAdminUserSuperVip,
} from '#core/rest/staff/adminUsers.ts';
import { getLocationsProvinces } from '#core/rest/users.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { usePolledList } from '../lists/usePolledList.ts';
import { userEditDraftOf } from './edit/userEditDraft.ts';
import { useEditedUser } from './useEditedUser.ts';
import { defaultUserListFilter, filterAndSortUsers, userListFiltersKey } from './userListFilter.ts';
import { withAnswer } from './userTraits.ts';

/**
 * The phone search is taken out of the stored filter: it is kept in plain state and starts empty.
 */
const { phoneQuery: _, ...storedDefaults } = defaultUserListFilter;

/** State of the administrators' users tab, which the panel keeps while other tabs are shown. */
export function useUsersTab(isCurrent: boolean) {
  const [provinces, setProvinces] = useState<readonly LocationRecord[]>([]);
  const list = usePolledList({
    load: async (token, etag) => {
      // With an etag only the users are asked for. Without one the provinces are loaded as well,
      // and if either request fails the whole load fails.
      if (etag) return getAdminUsers(token, etag);
      // The first load also fetches what the edit dialog needs.
      const [users, loaded] = await Promise.all([getAdminUsers(token, null), getLocationsProvinces()]);
      setProvinces(loaded);
      return users;
    },
    isActive: isCurrent,
    fallbackError: 'Failed to load users',
  });
  const { rows, setRows, setError } = list;

  const [phoneQuery, setPhoneQuery] = useState('');
  const [storedFilter, setStoredFilter] = useStoredFilter(userListFiltersKey, storedDefaults);
  // Memoized because `shown` depends on its identity; a new object on each render would filter and
  // sort again each time.
  const filter = useMemo(() => ({ ...storedFilter, phoneQuery }), [storedFilter, phoneQuery]);
  const shown = useMemo(() => filterAndSortUsers(rows, filter), [rows, filter]);
  // Takes the combined filter and splits it again, so callers need not know which part is stored.
  const setFilter = ({ phoneQuery: query, ...stored }: typeof filter) => {
    setPhoneQuery(query);
    setStoredFilter(stored);
  };

  const [deletingId, setDeletingId] = useState<UserId | null>(null);
  // Changes the row held at that moment, not the one the action began with, so what a poll brought
  // meanwhile is kept. An unknown id changes nothing.
  const changeRow = (userId: UserId, change: (row: AdminUserRecord) => AdminUserRecord) =>
    setRows((held) => held.map((row) => (row.id === userId ? change(row) : row)));
  const edit = useEditedUser(rows, userEditDraftOf);

  // Reports a failure twice: in the list's error state and as a message.
  const fail = (error: unknown, fallback: string) => {
    setError(messageOf(error, fallback));
    showFailure(error, fallback);
  };

  const toggleUserSuperVip = async (user: AdminUserRecord) => {
    const next = !user.superVip;
    const word = next ? 'فعال' : 'غیرفعال';
    if (!confirm(`آیا می‌خواهید Super VIP کاربر ${user.userId} را ${word} کنید؟`)) return;
    // Removes the error of an earlier action before the new attempt.
    setError(null);
    try {
      const answer = await patchAdminUserSuperVip(user.id, next, readSessionToken());
      changeRow(user.id, (row) => withAnswer(row, answer));
    } catch (error) {
      fail(error, 'Failed to update Super VIP');
    }
  };

  const toggleUserBotBan = async (user: AdminUserRecord) => {
    try {
      // The row and the toast follow the value in the answer, not the one that was asked for. Only
      // this field is copied, and a failure leaves the list's error untouched.
      const { botBanned } = await patchAdminUserBotBan(user.id, !user.botBanned, readSessionToken());
      changeRow(user.id, (row) => ({ ...row, botBanned }));
      showToast(botBanned ? 'بن بات فعال شد' : 'بن بات غیرفعال شد', 'success');
    } catch (error) {
      showFailure(error, 'تغییر وضعیت بن بات ناموفق بود');
    }
  };

  const deleteUser = async (userId: UserId) => {
    if (!confirm('Are you sure you want to delete this user?')) return;
    setDeletingId(userId);
    setError(null);
    try {
      await deleteAdminUser(userId, readSessionToken());
      // The row goes at once, without waiting for the next poll.
      setRows((held) => held.filter(({ id }) => id !== userId));
      // Drops the edit state if it belongs to the deleted user; another user's open dialog stays.
      edit.close(userId);
    } catch (error) {
      fail(error, 'Failed to delete user');
    }
    // Also runs after a failure, so the row does not stay marked as being deleted.
    setDeletingId(null);
  };

  return {
    ...list,
    provinces,
    shown,
    filter,
    setFilter,
    deletingId,
    toggleUserSuperVip,
    toggleUserBotBan,
    deleteUser,
    edit,
    changeRow,
  };
}

export type UsersTabState = ReturnType<typeof useUsersTab>;
