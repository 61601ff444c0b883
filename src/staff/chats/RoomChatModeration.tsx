/*
 * Lets staff browse room chats, open one, and delete either a single chat or many at once. The
 * loaded list feeds the rows and the bulk dialog alike, and both kinds of deletion reload it. An
 * opened conversation is laid over the list, which stays mounted beneath it.
 */
import { useState } from 'react';
import { getAdminRoomChats } from '#core/rest/staff/adminRooms.ts';
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { RowList } from '../lists/RowList.tsx';
import { useStaffData } from '../lists/useStaffData.ts';
import { BulkDeleteDialog } from './BulkDeleteDialog.tsx';
import { ConversationLayer } from './ConversationLayer.tsx';
import { RoomChatRow, roomChatRowHeight } from './RoomChatRow.tsx';
import { RoomConversation } from './RoomConversation.tsx';

/**
 * Rooms without messages are left out, so a room whose chat was deleted disappears at the next
 * load.
 */
const loadRooms = async (token: string) =>
  (await getAdminRoomChats(token)).filter(({ messageCount }) => messageCount > 0);

/** The latest chats of rooms, deleted ones included. */
export function RoomChatModeration() {
  // Until the first load is done, data is undefined and counts as an empty list.
  const { data: rooms = [], ...list } = useStaffData({
    queryKey: ['admin-room-chats'],
    load: loadRooms,
    fallbackError: 'بارگذاری اتاق‌ها ناموفق بود.',
  });
  // The room as it was when clicked, not a lookup in the list, so a reload that drops it does not
  // close the conversation.
  const [selected, setSelected] = useState<RoomChatSummary | null>(null);
  const [isBulkOpen, setBulkOpen] = useState(false);
  // Held here rather than in the dialog, so that refreshing and reopening the dialog are blocked
  // during a bulk deletion.
  const [isDeleting, setDeleting] = useState(false);

  const content = () => {
    // Notices take the whole space just while there are no rows. With rows present, a failed
    // refresh shows its error above them, and bulk deletion is disabled because its preview would
    // rest on an outdated list.
    if (rooms.length === 0) {
      if (list.isLoading) return <ListNotice text="در حال بارگذاری اتاق‌ها..." />;
      return list.error ? <ErrorNotice text={list.error} /> : <ListNotice text="اتاقی با پیام پیدا نشد." />;
    }
    return (
      <>
        <div className="flex items-center justify-between gap-2">
          <QuietButton disabled={list.isLoading || isDeleting} onClick={list.reload}>
            {list.isLoading ? '...' : 'بروزرسانی'}
          </QuietButton>
          <QuietButton
            disabled={list.isLoading || isDeleting || list.error !== null}
            onClick={() => setBulkOpen(true)}
          >
            حذف گروهی
          </QuietButton>
        </div>
        {list.error && <ErrorNotice text={list.error} />}
        <RowList rows={rooms} rowHeight={roomChatRowHeight} keyOf={({ id }) => id}>
          {(room) => <RoomChatRow room={room} onClick={() => setSelected(room)} />}
        </RowList>
      </>
    );
  };

  // The bulk dialog stands outside content(), so it stays mounted when its own reload empties the
  // list and the toolbar is gone.
  return (
    <>
      <ConversationLayer
        conversation={
          selected && (
            <RoomConversation
              key={selected.id}
              room={selected}
              onBack={() => setSelected(null)}
              onDeleted={() => {
                // Closes the conversation first, then refreshes without waiting, so the list is
                // visible at once and may briefly still show the room.
                setSelected(null);
                void list.reload();
              }}
            />
          )
        }
      >
        {content()}
      </ConversationLayer>
      <BulkDeleteDialog
        open={isBulkOpen}
        rooms={rooms}
        isDeleting={isDeleting}
        onDeletingChange={setDeleting}
        reload={list.reload}
        onClose={() => setBulkOpen(false)}
      />
    </>
  );
}
