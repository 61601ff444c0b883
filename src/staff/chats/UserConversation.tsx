/*
 * Shows the messages between two users to an admin and lets the admin mark all of them as seen. It
 * fills a shared conversation view with three things: the paged messages, the action with its
 * texts, and a function that turns each message into what the view draws. Unseen messages are
 * highlighted and carry a chip until the action succeeds.
 */
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminUserChatMessages, postAdminUserChatMessagesAdminSeen } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { formatNumber } from '#ui/text/format.ts';
import { StaffChip } from '../lists/StaffChip.tsx';
import { ModeratedConversation } from './ModeratedConversation.tsx';
import { PairNames } from './UserChatRow.tsx';
import { useMessagePages } from './useMessagePages.ts';

interface UserConversationProps {
  pair: UserChatPair;
  onBack: () => void;
  /** All messages were marked as seen. */
  onSeen: () => void;
}

export function UserConversation({ pair, onBack, onSeen }: UserConversationProps) {
  // The count comes from the prop, not from the loaded messages, so the details line and the
  // disabled button change only when the parent passes a new pair.
  const { unseenCount, userA, userB } = pair;
  const pages = useMessagePages((page) =>
    getAdminUserChatMessages(userA.id, userB.id, readSessionToken(), page),
  );
  return (
    <ModeratedConversation
      title={<PairNames pair={pair} />}
      details={`${formatNumber(unseenCount)} پیام سین‌نخورده`}
      onBack={onBack}
      act={{
        label: 'سین زدن همه پیام‌ها',
        className: 'px-2 text-xs',
        disabled: unseenCount === 0,
        title: 'سین زدن همه پیام‌ها',
        question: 'همه پیام‌های این گفتگو به‌عنوان دیده‌شده توسط ادمین ثبت می‌شود.',
        confirm: 'سین زدن همه',
        running: 'در حال ثبت...',
        color: 'blue',
        failure: 'سین کردن پیام‌ها ناموفق بود.',
        // The request comes first: when it fails, the lines after it do not run and the messages
        // keep their unseen marks.
        async run() {
          await postAdminUserChatMessagesAdminSeen(userA.id, userB.id, readSessionToken());
          // Works on the list held at this moment, so older messages that arrived during the
          // request are marked too.
          pages.setMessages((held) => held.map((message) => ({ ...message, adminSeen: true })));
          onSeen();
          showToast('همه پیام‌های این گفتگو سین شد.', 'success');
        },
      }}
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
  );
}
