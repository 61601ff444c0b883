import { useQuery } from '@tanstack/react-query';
import { getNotifications } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { formatFaDateTime } from '#ui/text/dates.ts';
import { DialogList } from './DialogList.tsx';

const refreshMs = 60_000;

const texts = {
  signedOut: 'برای دیدن اعلان‌ها باید وارد حساب شوی.',
  loading: 'در حال بارگذاری اعلان‌ها...',
  failed: 'دریافت اعلان‌ها ناموفق بود.',
  emptyTitle: 'اعلانی نداری',
  emptyText: 'اعلان جدیدی برای نمایش وجود ندارد.',
};

export function NotificationsDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const isSignedIn = useIsSignedIn();
  const isPaused = useAppPaused();
  const { data, error, refetch } = useQuery({
    queryKey: ['notifications'],
    queryFn: () => getNotifications(readSessionToken()),
    enabled: open && isSignedIn && !isPaused,
    refetchInterval: refreshMs,
  });

  return (
    <AppDialog open={open} onClose={onClose} avatarType={4} title="اعلانات">
      <DialogList
        texts={texts}
        isSignedIn={isSignedIn}
        count={data?.length}
        error={error}
        onRetry={() => refetch()}
      >
        {data?.map(({ id, actor, message, createdAt }) => (
          <li key={id} className="flex items-center gap-2.5 rounded-2xl bg-white/70 p-2 pe-3">
            <UserAvatar size="lg" avatarUrl={actor.avatarUrl} userId={actor.id} alt={displayNameOf(actor)} />
            <span className="min-w-0 flex-1">
              <span className="block truncate font-extrabold">{displayNameOf(actor)}</span>
              <span className="line-clamp-2 text-sm leading-6 text-balance">{message}</span>
              <time dateTime={createdAt} className="block text-xs font-medium text-ink/65">
                {formatFaDateTime(createdAt)}
              </time>
            </span>
          </li>
        ))}
      </DialogList>
    </AppDialog>
  );
}
