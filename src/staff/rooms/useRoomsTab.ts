/*
 * Holds what the rooms tab shows: the polled rooms, the stored filter, the filtered view, the
 * opened room and the room being deleted. Rows and filter feed the shown list, while deleteRoom
 * changes the rows and the opened room only after the server has agreed.
 */
import { useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { deleteAdminRoom, getAdminRooms } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { usePolledList } from '../lists/usePolledList.ts';
import {
  defaultRoomOccupancyFilter,
  filterRoomsByOccupancy,
  roomOccupancyFiltersKey,
} from './roomOccupancy.ts';

/** State of the rooms tab, which the panel keeps while other tabs are shown. */
export function useRoomsTab(isCurrent: boolean) {
  const list = usePolledList({
    load: getAdminRooms,
    isActive: isCurrent,
    fallbackError: 'Failed to load rooms',
    emptiesOnFailure: true,
  });
  const { rows, setRows, setError } = list;
  const [filter, setFilter] = useStoredFilter(roomOccupancyFiltersKey, defaultRoomOccupancyFilter);
  // Sorting and filtering run again only when the rows or the filter change, not when a dialog
  // opens.
  const shown = useMemo(() => filterRoomsByOccupancy(rows, filter), [rows, filter]);
  const [deletingId, setDeletingId] = useState<string | null>(null);
  /** The room as it was when its details were opened. */
  const [details, setDetails] = useState<AdminRoomRecord | null>(null);

  const deleteRoom = async (roomId: string) => {
    if (!confirm('آیا از حذف این اتاق مطمئن هستید؟')) return;
    setDeletingId(roomId);
    setError(null);
    try {
      await deleteAdminRoom(roomId, readSessionToken());
      // The updater form works on the rows held now, since a poll may have replaced them during
      // the wait.
      setRows((held) => held.filter(({ id }) => id !== roomId));
      // Another room may have been opened meanwhile, and its details stay.
      setDetails((held) => (held?.id === roomId ? null : held));
    } catch (error) {
      const fallback = 'حذف اتاق ناموفق بود';
      setError(messageOf(error, fallback));
      showFailure(error, fallback);
    }
    // The catch does not rethrow, so this is reached after a failure too and the row leaves its
    // deleting state.
    setDeletingId(null);
  };

  return { ...list, shown, filter, setFilter, deletingId, deleteRoom, details, setDetails };
}

export type RoomsTabState = ReturnType<typeof useRoomsTab>;
