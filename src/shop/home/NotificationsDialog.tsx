/*
 * Polls the notifications while the dialog is open, the user is signed in and the app is not
 * paused, and hands the query's data, error and refetch to NotificationList. Closing the dialog
 * disables the query and with it the polling.
 */
import { useQuery } from '@tanstack/react-query';
import { getNotifications } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { NotificationList } from './NotificationList.tsx';

const refreshMs = 60_000;

export function NotificationsDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const isSignedIn = useIsSignedIn();
  const isPaused = useAppPaused();
  const { data, error, refetch } = useQuery({
    queryKey: ['notifications'],
    // The token is read when a request starts, so a later refetch does not reuse one captured by
    // an earlier render.
    queryFn: () => getNotifications(readSessionToken()),
    enabled: open && isSignedIn && !isPaused,
    refetchInterval: refreshMs,
  });

  return (
    <AppDialog open={open} onClose={onClose} avatarType={4} title="اعلانات">
      <NotificationList
        isSignedIn={isSignedIn}
        notifications={data}
        error={error}
        onRetry={() => refetch()}
      />
    </AppDialog>
  );
}
