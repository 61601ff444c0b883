import { AnnouncementDialog, ConnectionFailedGate, LockdownGate, RestrictionGate } from './AccessGates.tsx';
import { UpdateGate } from './UpdateGates.tsx';
import type { useServerGates } from './useServerGates.ts';

interface GatesProps {
  isConnectionFailed: boolean;
  onRetry: () => void;
  /** Messages of the gates, here and below; null when a gate does not apply. */
  restriction: string | null;
  /** An optional update. */
  update: ReturnType<typeof useServerGates>;
  lockdown: string | null;
  /** Null while somebody is signed in. */
  onStaffSignIn: (() => void) | null;
  announcement: string | null;
  onAnnouncementRead: () => void;
}

/** Shows only the most important of the dialogs that block the app. */
export function Gates({
  isConnectionFailed,
  onRetry,
  restriction,
  update,
  lockdown,
  onStaffSignIn,
  announcement,
  onAnnouncementRead,
}: GatesProps) {
  const closed = [
    isConnectionFailed && 'connection',
    restriction !== null && 'restriction',
    update.isUpdateShown && 'update',
    lockdown !== null && 'lockdown',
    announcement !== null && 'announcement',
  ];
  const shown = closed.find(Boolean);
  return (
    <>
      <ConnectionFailedGate open={shown === 'connection'} onRetry={onRetry} />
      <RestrictionGate open={shown === 'restriction'} message={restriction ?? ''} />
      <UpdateGate
        open={shown === 'update'}
        serverVersion={update.serverVersion}
        dismissible
        onDismiss={update.dismissUpdate}
      />
      <LockdownGate
        open={shown === 'lockdown'}
        message={lockdown ?? ''}
        showLoginButton={onStaffSignIn !== null}
        onLoginClick={onStaffSignIn ?? undefined}
      />
      <AnnouncementDialog
        open={shown === 'announcement'}
        message={announcement ?? ''}
        onClose={onAnnouncementRead}
      />
    </>
  );
}
