/*
 * Draws the staff room list with its filter button and two dialogs. The rows, filter, opened room
 * and deletion come in through the tab state, so they outlive this component; only whether the
 * filter dialog is open is kept here. RoomRows picks between a notice and the list.
 */
import { useState } from 'react';
import { FilterButton } from '../lists/FilterButton.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { RowList } from '../lists/RowList.tsx';
import { AdminRoomRow } from './AdminRoomRow.tsx';
import { RoomDetailsDialog } from './RoomDetailsDialog.tsx';
import { RoomOccupancyFilterDialog } from './RoomOccupancyFilterDialog.tsx';
import { countRoomOccupancyFilter } from './roomOccupancy.ts';
import type { RoomsTabState } from './useRoomsTab.ts';

export function RoomsTab({ tab }: { tab: RoomsTabState }) {
  const [isFilterOpen, setFilterOpen] = useState(false);
  return (
    <>
      <div className="flex justify-end">
        <FilterButton
          label="فیلتر اتاق‌ها"
          count={countRoomOccupancyFilter(tab.filter)}
          onClick={() => setFilterOpen(true)}
        />
      </div>
      <RoomRows tab={tab} />
      <RoomDetailsDialog room={tab.details} onClose={() => tab.setDetails(null)} />
      <RoomOccupancyFilterDialog
        open={isFilterOpen}
        filter={tab.filter}
        onApply={tab.setFilter}
        onClose={() => setFilterOpen(false)}
      />
    </>
  );
}

function RoomRows({ tab }: { tab: RoomsTabState }) {
  // This looks at the unfiltered rows, so an empty server and a filter without matches get
  // different messages. An error text is drawn here only while there are no rows.
  if (tab.rows.length === 0) {
    if (tab.isLoading) return <ListNotice text="Loading rooms..." />;
    return tab.error ? <ErrorNotice text={tab.error} /> : <ListNotice text="No rooms found." />;
  }
  if (tab.shown.length === 0) return <ListNotice text="اتاقی با این فیلتر پیدا نشد." />;
  // The key changes with the filter, so React mounts a new list and drops the old one's inner
  // state. A poll that brings new rows leaves the key alone.
  return (
    <RowList key={JSON.stringify(tab.filter)} rows={tab.shown} rowHeight={68} keyOf={(room) => room.id}>
      {(room) => (
        <AdminRoomRow
          room={room}
          isDeleting={tab.deletingId === room.id}
          onDetails={() => tab.setDetails(room)}
          onDelete={() => tab.deleteRoom(room.id)}
        />
      )}
    </RowList>
  );
}
