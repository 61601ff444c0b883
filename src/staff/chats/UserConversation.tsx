import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminUserChatMessages, postAdminUserChatMessagesAdminSeen } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { formatNumber } from '#ui/text/format.ts';
import { QuietButton } from '../lists/QuietButton.tsx';
import { StaffChip } from '../lists/StaffChip.tsx';
import { ConfirmationDialog } from './ConfirmationDialog.tsx';
import { ConversationHead } from './ConversationLayer.tsx';
import { ModeratedMessages } from './ModeratedMessages.tsx';
import { PairNames } from './UserChatRow.tsx';
import { useMessagePages } from './useMessagePages.ts';

interface UserConversationProps {
  pair: UserChatPair;
  onBack: () => void;
  /** All messages were marked as seen. */
  onSeen: () => void;
}

export function UserConversation({ pair, onBack, onSeen }: UserConversationProps) {
  const { unseenCount, userA, userB } = pair;
  const pages = useMessagePages((page) =>
    getAdminUserChatMessages(userA.id, userB.id, readSessionToken(), page),
  );
  const [isAsking, setAsking] = useState(false);
  const [isMarking, setMarking] = useState(false);

  const markAllSeen = async () => {
    setMarking(true);
    try {
      await postAdminUserChatMessagesAdminSeen(userA.id, userB.id, readSessionToken());
      pages.setMessages((held) => held.map((message) => ({ ...message, adminSeen: true })));
      onSeen();
      setAsking(false);
      showToast('همه پیام‌های این گفتگو سین شد.', 'success');
    } catch (error) {
      showFailure(error, 'سین کردن پیام‌ها ناموفق بود.');
    }
    setMarking(false);
  };

  return (
    <>
      <ConversationHead
        title={<PairNames pair={pair} />}
        details={`${formatNumber(unseenCount)} پیام سین‌نخورده`}
        onBack={onBack}
        action={
          <QuietButton className="px-2 text-xs" disabled={unseenCount === 0} onClick={() => setAsking(true)}>
            سین زدن همه پیام‌ها
          </QuietButton>
        }
      />
      <ModeratedMessages
        pages={pages}
        emptyText="هنوز پیامی بین این دو کاربر نیست."
        show={({ adminSeen, message, senderAvatarUrl, senderId, senderName, senderUserId }) => ({
          authorId: senderId,
          name: senderName?.trim() || senderUserId,
          avatarUrl: senderAvatarUrl,
          message,
          mark: !adminSeen && <StaffChip text="سین‌نخورده" tone="blue" className="shrink-0" />,
          isHighlighted: !adminSeen,
        })}
      />
      <ConfirmationDialog
        open={isAsking}
        title="سین زدن همه پیام‌ها"
        text="همه پیام‌های این گفتگو به‌عنوان دیده‌شده توسط ادمین ثبت می‌شود."
        action={isMarking ? 'در حال ثبت...' : 'سین زدن همه'}
        color="blue"
        isBusy={isMarking}
        onConfirm={markAllSeen}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
