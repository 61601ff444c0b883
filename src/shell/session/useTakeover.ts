/*
 * Turns one particular connection error of the session's socket into an invalid-session error with
 * a Persian text for the user. It listens only while there is a token and the hook is not paused.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { getSocket } from '#core/channel.ts';
import { DeviceAuthError } from '#core/credentials/deviceAuthError.ts';
import { sessionStore } from '#core/session/store.ts';
import { handleSessionError } from './sessionErrors.ts';

const takenOverText = 'نشست شما در دستگاه دیگری فعال شده است. اگر خودتان نبودید، دوباره وارد شوید.';

/** Signs out when another device has taken over the session. */
export function useTakeover(isPaused: boolean) {
  const token = useStore(sessionStore, (session) =>
    session.status === 'authenticated' ? session.token : null,
  );
  useEffect(() => {
    if (!token || isPaused) return;
    const notice = ({ message }: Error) => {
      if (message !== 'ACTIVE_ELSEWHERE') return;
      handleSessionError(new DeviceAuthError('session_invalid', takenOverText));
    };
    const socket = getSocket(token);
    socket.on('connect_error', notice);
    return () => {
      // Needs the same function that was registered; without this, a changed token would leave the
      // old listener behind.
      socket.off('connect_error', notice);
    };
  }, [token, isPaused]);
}
