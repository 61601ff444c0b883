import { useEffect } from 'react';
import { useStore } from 'zustand';
import { watchDeviceClock } from '#core/match/clock.ts';
import { sessionStore } from '#core/session/store.ts';
import { closeSessionError, handleSessionError, sessionErrorStore } from './sessionErrors.ts';

const refreshMs = 45_000;

/** Keeps gems, restrictions and the session itself true while somebody uses the app. */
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
    // Its answer tells the server's time.
    const stopWatching = watchDeviceClock(refresh);
    return () => {
      stopWatching();
      clearInterval(timer);
    };
  }, [isActive]);
}
