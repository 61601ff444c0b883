import { useEffect } from 'react';
import { useStore } from 'zustand';
import { watchDeviceClock } from '#core/match/clock.ts';
import { sessionStore } from '#core/session/store.ts';
import { closeSessionError, handleSessionError, sessionErrorStore } from './sessionErrors.ts';

const refreshMs = 45_000;

/** Regularly reloads the user, so that gems, restrictions and the session are up to date. */
export function useUserRefresh(isPaused: boolean) {
  const isSignedIn = useStore(sessionStore, ({ status }) => status === 'authenticated');
  const hasError = useStore(sessionErrorStore, ({ isOpen }) => isOpen);
  const isActive = isSignedIn && !isPaused && !hasError;

  useEffect(() => {
    if (!isActive) return;
    const refresh = async () => {
      if (sessionErrorStore.getState().retryAt > Date.now()) return;
      try {
        await sessionStore.getState().refreshCurrentUser();
        closeSessionError();
      } catch (error) {
        handleSessionError(error);
      }
    };
    refresh();
    const timer = setInterval(refresh, refreshMs);
    // The response also corrects the server clock.
    const stopWatching = watchDeviceClock(refresh);
    return () => {
      stopWatching();
      clearInterval(timer);
    };
  }, [isActive]);
}
