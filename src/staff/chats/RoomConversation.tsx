import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { deleteAdminRoomMessages, getAdminRoomMessages } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';
import { formatNumber } from '#ui/text/format.ts';
import { QuietButton } from '../lists/QuietButton.tsx';
import { ConfirmationDialog } from './ConfirmationDialog.tsx';
import { ConversationHead } from './ConversationLayer.tsx';
import { ModeratedMessages } from './ModeratedMessages.tsx';
import { roomNameLine } from './roomNames.ts';
import { useMessagePages } from './useMessagePages.ts';

interface RoomConversationProps {
  room: RoomChatSummary;
  onBack: () => void;
  /** All messages were deleted. */
  onDeleted: () => void;
}

export function RoomConversation({ room, onBack, onDeleted }: RoomConversationProps) {
  const pages = useMessagePages((page) => getAdminRoomMessages(room.id, readSessionToken(), page));
  const [isAsking, setAsking] = useState(false);
  const [isDeleting, setDeleting] = useState(false);

  const deleteAll = async () => {
    setDeleting(true);
    try {
      await deleteAdminRoomMessages(room.id, readSessionToken());
      showToast('همه پیام‌های این اتاق حذف شد.', 'success');
      onDeleted();
    } catch (error) {
      showFailure(error, 'حذف پیام‌ها ناموفق بود.');
      setDeleting(false);
    }
  };

  return (
    <>
      <ConversationHead
        title={<bdi>{roomNameLine(room)}</bdi>}
        details={
          <>
            <bdi>{room.gameName}</bdi> · {formatNumber(room.messageCount)} پیام
          </>
        }
        onBack={onBack}
        action={
          <QuietButton
            className="text-[#a3152f]"
            disabled={pages.messages.length === 0 && room.messageCount === 0}
            onClick={() => setAsking(true)}
          >
            حذف همه
          </QuietButton>
        }
      />
      <ModeratedMessages
        pages={pages}
        emptyText="هنوز پیامی در این اتاق نیست."
        show={({ avatarUrl, message, name, userId, userUuid }) => ({
          authorId: userUuid,
          name: name?.trim() || userId,
          avatarUrl,
          message,
        })}
      />
      <ConfirmationDialog
        open={isAsking}
        title="حذف چت اتاق"
        text="همه پیام‌های این اتاق از دیتابیس حذف می‌شود. این کار قابل برگشت نیست."
        action={isDeleting ? 'در حال حذف...' : 'حذف همه'}
        color="red"
        isBusy={isDeleting}
        onConfirm={deleteAll}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
