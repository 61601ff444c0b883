/*
 * Connects one room's chat to the shared conversation view. It supplies the page loader, the
 * header texts, the mapping from a room message to a row, and the action that deletes all
 * messages. Asking for confirmation and reporting failures is left to the shared view.
 */
import { showToast } from '#core/messages/toastStore.ts';
import { deleteAdminRoomMessages, getAdminRoomMessages } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';
import { formatNumber } from '#ui/text/format.ts';
import { ModeratedConversation } from './ModeratedConversation.tsx';
import { roomNameLine } from './roomNames.ts';
import { useMessagePages } from './useMessagePages.ts';

interface RoomConversationProps {
  room: RoomChatSummary;
  onBack: () => void;
  /** All messages were deleted. */
  onDeleted: () => void;
}

export function RoomConversation({ room, onBack, onDeleted }: RoomConversationProps) {
  // The token is read for each page request, not once on opening. The loader is bound to this
  // room, so the parent gives the component a key by room id to start afresh for another one.
  const pages = useMessagePages((page) => getAdminRoomMessages(room.id, readSessionToken(), page));
  // Deleting is disabled when no messages are loaded and the summary counts none; a count of 5
  // enables it even before the first page arrives. A name that is missing or just spaces falls
  // back to userId.
  return (
    <ModeratedConversation
      title={<bdi>{roomNameLine(room)}</bdi>}
      details={
        <>
          <bdi>{room.gameName}</bdi> · {formatNumber(room.messageCount)} پیام
        </>
      }
      onBack={onBack}
      act={{
        label: 'حذف همه',
        className: 'text-[#a3152f]',
        disabled: pages.messages.length === 0 && room.messageCount === 0,
        title: 'حذف چت اتاق',
        question: 'همه پیام‌های این اتاق از دیتابیس حذف می‌شود. این کار قابل برگشت نیست.',
        confirm: 'حذف همه',
        running: 'در حال حذف...',
        color: 'red',
        failure: 'حذف پیام‌ها ناموفق بود.',
        // The toast and onDeleted come after the request, so a failure skips both and the
        // conversation stays open.
        async run() {
          await deleteAdminRoomMessages(room.id, readSessionToken());
          showToast('همه پیام‌های این اتاق حذف شد.', 'success');
          onDeleted();
        },
      }}
      pages={pages}
      emptyText="هنوز پیامی در این اتاق نیست."
      show={({ avatarUrl, message, name, userId, userUuid }) => ({
        authorId: userUuid,
        name: name?.trim() || userId,
        avatarUrl,
        message,
      })}
    />
  );
}
