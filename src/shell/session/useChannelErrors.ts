import { useEffect } from 'react';
import { getSocket } from '#core/channel.ts';
import { DeviceAuthError } from '#core/credentials/deviceAuthError.ts';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';
import { closeSessionError, handleSessionError, sessionErrorStore } from './sessionErrors.ts';

const takenOverText = 'نشست شما در دستگاه دیگری فعال شده است. اگر خودتان نبودید، دوباره وارد شوید.';

/**
 * Signs out when another device has taken over the session. When the channel is back after an outage, the dialog about
 * it closes, as it would cover a running match.
 */
export function useChannelErrors(isPaused: boolean) {
  const token = useLiveSessionToken();
  useEffect(() => {
    if (!token || isPaused) return;
    const notice = ({ message }: Error) => {
      if (message !== 'ACTIVE_ELSEWHERE') return;
      handleSessionError(new DeviceAuthError('session_invalid', takenOverText));
    };
    const recover = () => {
      if (sessionErrorStore.getState().kind === 'network') closeSessionError();
    };
    const socket = getSocket(token);
    socket.on('connect', recover);
    socket.on('connect_error', notice);
    return () => {
      socket.off('connect', recover);
      socket.off('connect_error', notice);
    };
  }, [token, isPaused]);
}
