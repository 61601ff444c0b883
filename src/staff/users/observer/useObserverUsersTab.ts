/*
 * Joins the polled user list, its sorted view and the edit state for the observers' tab. Polls and
 * server answers both change `rows`, from which the sorted list and the open draft are derived.
 */
import { useMemo } from 'react';
import { getAdminUsers } from '#core/rest/staff/adminUsers.ts';
import { sortByPresence } from '#people/presence.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { usePolledList } from '../../lists/usePolledList.ts';
import { useEditedUser } from '../useEditedUser.ts';
import { withAnswer } from '../userTraits.ts';

/**
 * Kept outside the hook so that its identity is stable: `useEditedUser` memoizes the current draft
 * on it.
 */
const draftOf = (user: AdminUserRecord) => ({
  fullName: user.fullName ?? '',
  phone: user.phone ?? '',
  bio: user.bio ?? '',
});

export type ObserverUserDraft = ReturnType<typeof draftOf>;

/** State of the observers' users tab, which the panel keeps while other tabs are shown. */
export function useObserverUsersTab(isCurrent: boolean) {
  const list = usePolledList({
    load: getAdminUsers,
    isActive: isCurrent,
    fallbackError: 'Failed to load users',
  });
  const { rows, setRows } = list;
  const shown = useMemo(() => sortByPresence(rows), [rows]);
  const edit = useEditedUser(rows, draftOf);
  // Works on the rows held when the answer arrives, so a poll that came in between is kept. An
  // answer for a user no longer listed changes nothing.
  const layAnswer = (answer: AdminUserRecord) =>
    setRows((held) => held.map((row) => (row.id === answer.id ? withAnswer(row, answer) : row)));
  return { ...list, shown, edit, layAnswer };
}

export type ObserverUsersTabState = ReturnType<typeof useObserverUsersTab>;
