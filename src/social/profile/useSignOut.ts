import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';

/** Signs out; a staff member who acts as a bot returns to the panel instead. */
export function useSignOut(onLeft?: () => void) {
  const navigate = useNavigate();
  const isActingAsBot = useStore(sessionStore, (session) => session.isImpersonating);
  /** What is being left; texts must not change when the session does, just before the dialogs close. */
  const [leaving, setLeaving] = useState<'bot' | 'account' | null>(null);

  const leave = async () => {
    setLeaving(isActingAsBot ? 'bot' : 'account');
    try {
      const outcome = await sessionStore.getState().logout();
      onLeft?.();
      const { user } = sessionStore.getState();
      navigate(outcome === 'restored_admin' ? getStaffHomePath(user?.role) : '/login', { replace: true });
    } finally {
      setLeaving(null);
    }
  };
  return {
    isImpersonating: leaving ? leaving === 'bot' : isActingAsBot,
    isLeaving: leaving !== null,
    leave,
  };
}
