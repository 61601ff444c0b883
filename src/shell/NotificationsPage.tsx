import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getNotifications } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { NotificationRecord } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { formatFaDateTime } from '#ui/text/dates.ts';

const Card = ({ children }: { children: ReactNode }) => (
  <section className="rounded-3xl border-2 border-white/15 bg-night/80 p-5 text-white shadow-lg">
    {children}
  </section>
);

function NotificationRow({ actor, message, createdAt }: NotificationRecord) {
  return (
    <li className="flex items-center gap-3 py-3">
      <UserAvatar size="lg" avatarUrl={actor.avatarUrl} userId={actor.id} alt={displayNameOf(actor)} />
      <div className="min-w-0 flex-1">
        <div className="truncate font-extrabold">{displayNameOf(actor)}</div>
        <p className="line-clamp-2 text-sm leading-6 text-white/85">{message}</p>
        <time dateTime={createdAt} className="text-xs text-white/60">
          {formatFaDateTime(createdAt)}
        </time>
      </div>
    </li>
  );
}

export function NotificationsPage() {
  const isSignedIn = useIsSignedIn();
  const { data, error, isPending, refetch } = useQuery({
    queryKey: ['notifications'],
    queryFn: () => getNotifications(readSessionToken()),
    enabled: isSignedIn,
    refetchInterval: 60_000,
  });

  return (
    <div dir="rtl" className="mx-auto flex max-w-4xl flex-col gap-4 px-4 pt-4">
      <Card>
        <h1 className="font-display text-2xl">اعلان‌ها</h1>
        <p className="mt-1 text-sm text-white/75">درخواست‌های دوستی به بخش چت منتقل شده‌اند.</p>
      </Card>
      {isPending && <Card>در حال بارگذاری اعلان‌ها...</Card>}
      {error && !data && (
        <Card>
          <p className="font-extrabold">دریافت اعلان‌ها ناموفق بود.</p>
          <p className="mt-1 mb-4 text-sm text-white/75">{messageOf(error, 'لطفا دوباره تلاش کن.')}</p>
          <Button3D text="تلاش دوباره" color="blue" width="100%" onClick={() => refetch()} />
        </Card>
      )}
      {data?.length === 0 && (
        <Card>
          <h2 className="font-extrabold">اعلانی نداری</h2>
          <p className="mt-1 text-sm text-white/75">اعلان جدیدی برای نمایش وجود ندارد.</p>
        </Card>
      )}
      {data && data.length > 0 && (
        <Card>
          <ul className="-my-3 divide-y divide-white/15">
            {data.map((notification) => (
              <NotificationRow key={notification.id} {...notification} />
            ))}
          </ul>
        </Card>
      )}
    </div>
  );
}
