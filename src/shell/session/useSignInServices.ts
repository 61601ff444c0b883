/*
 * Ties two things to the signed-in shell: the services of the session and the taps on
 * notifications. A live token together with a user id starts the services, and a change of either
 * aborts that run before the next begins. Messages from the service worker are turned into
 * navigation.
 */
import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { isNativeShell } from '#media/platform.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Message from the service worker after a tap on its notification. */
type ServiceWorkerOpenMessage =
  { type: 'open-direct-chat'; friendId?: UserId } | { type: 'open-staff-panel' };

/** Notifications and unfinished purchases; their code is loaded only after a sign-in. */
export function useSignInServices() {
  const navigate = useNavigate();
  const token = useLiveSessionToken();
  const userId = useStore(sessionStore, ({ user }) => user?.id);

  useEffect(() => {
    if (!token || !userId) return;
    const session = new AbortController();
    import('./signInServices.ts')
      .then(({ startSignInServices }) => {
        // The session may have ended while the module was loading; nothing is started then.
        if (!session.signal.aborted) return startSignInServices(token, userId, session.signal);
      })
      .catch((error: unknown) => console.warn('[sign-in services] not started', error));
    return () => session.abort();
  }, [token, userId]);

  const open = useEffectEvent((message: ServiceWorkerOpenMessage | null) => {
    if (message?.type === 'open-staff-panel') {
      // The role is read when the message arrives, so it is that of the current user.
      navigate(getStaffHomePath(sessionStore.getState().user?.role));
    } else if (message?.type === 'open-direct-chat') {
      // The id is encoded to remain one path segment; without an id the chat list opens.
      navigate(message.friendId ? `/chat/${encodeURIComponent(message.friendId)}` : '/chat');
    }
  });
  // Subscribes once per mount; the effect event still sees the latest navigate function.
  useEffect(() => {
    if (isNativeShell() || !('serviceWorker' in navigator)) return;
    const { serviceWorker } = navigator;
    const hear = ({ data }: MessageEvent<ServiceWorkerOpenMessage | null>) => open(data);
    serviceWorker.addEventListener('message', hear);
    return () => serviceWorker.removeEventListener('message', hear);
  }, []);
}
