/*
 * Renders notification records as rows with the sender's avatar and name, the message and its
 * time. The rows sit inside a DialogList, which also receives the Persian texts, the sign-in flag,
 * the row count, the error and the retry callback. Nothing is fetched or stored here; data and
 * retry both come from the caller.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { NotificationRecord } from '#rules/records/social.ts';
import { formatFaDateTime } from '#ui/text/dates.ts';
import { DialogList } from './DialogList.tsx';

const texts = {
  signedOut: 'برای دیدن اعلان‌ها باید وارد حساب شوی.',
  loading: 'در حال بارگذاری اعلان‌ها...',
  failed: 'دریافت اعلان‌ها ناموفق بود.',
  emptyTitle: 'اعلانی نداری',
  emptyText: 'اعلان جدیدی برای نمایش وجود ندارد.',
};

interface NotificationListProps {
  isSignedIn: boolean;
  /** Undefined until the first response. */
  notifications: NotificationRecord[] | undefined;
  /**
   * Can be set while notifications still holds the result of an earlier, successful request.
   */
  error: Error | null;
  onRetry: () => void;
}

/**
 * The count is undefined before the first response but 0 for an empty list, so DialogList can tell
 * the two apart.
 */
export function NotificationList({ isSignedIn, notifications, error, onRetry }: NotificationListProps) {
  return (
    <DialogList
      texts={texts}
      isSignedIn={isSignedIn}
      count={notifications?.length}
      error={error}
      onRetry={onRetry}
    >
      {notifications?.map(({ id, actor, message, createdAt }) => (
        <li key={id} className="flex items-center gap-2.5 rounded-2xl bg-white/70 p-2 pe-3">
          <UserAvatar size="lg" avatarUrl={actor.avatarUrl} userId={actor.id} alt={displayNameOf(actor)} />
          <span className="min-w-0 flex-1">
            <span dir="auto" className="block truncate text-right font-extrabold">
              {displayNameOf(actor)}
            </span>
            <span className="line-clamp-2 text-sm leading-6 text-balance">{message}</span>
            <time dateTime={createdAt} className="block text-xs font-medium text-ink/70">
              {formatFaDateTime(createdAt)}
            </time>
          </span>
        </li>
      ))}
    </DialogList>
  );
}
