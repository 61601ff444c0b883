import { useEffect } from 'react';
import { getSocket } from '#core/channel.ts';
import { watchConnection } from '#core/connectionWatch.ts';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';

/** Notices a dead connection on every page, soonest in a lobby or a match, and replaces it. */
export function useConnectionWatch(isInRoom: boolean, isPaused: boolean) {
  const token = useLiveSessionToken();
  useEffect(() => {
    if (token && !isPaused) return watchConnection(getSocket(token), isInRoom ? 'room' : 'elsewhere');
  }, [token, isInRoom, isPaused]);
}
