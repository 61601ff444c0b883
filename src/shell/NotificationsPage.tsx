/*
 * Shows the notifications as a page of their own, loaded by a query that runs only for a signed-in
 * user and repeats each minute while the page is mounted.
 */
import { useQuery } from '@tanstack/react-query';
import { getNotifications } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { NotificationList } from '#shop/home/NotificationList.tsx';
import { DialogPanel } from '#ui/dialogs/DialogPanel.tsx';

export function NotificationsPage() {
  const isSignedIn = useIsSignedIn();
  const { data, error, refetch } = useQuery({
    queryKey: ['notifications'],
    // The token is read at each fetch and not at render, so a repeat or a retry uses the one that
    // is current then.
    queryFn: () => getNotifications(readSessionToken()),
    enabled: isSignedIn,
    refetchInterval: 60_000,
  });

  return (
    <div dir="rtl" className="px-4 pt-2">
      <DialogPanel avatarType={4} className="is-on-page" heading={<h1 className="dialog-title">اعلان‌ها</h1>}>
        <p className="mb-3 text-center text-sm font-bold text-ink/70">
          درخواست‌های دوستی به بخش چت منتقل شده‌اند.
        </p>
        <NotificationList
          isSignedIn={isSignedIn}
          notifications={data}
          error={error}
          onRetry={() => refetch()}
        />
      </DialogPanel>
    </div>
  );
}
