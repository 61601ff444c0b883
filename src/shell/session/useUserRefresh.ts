import { useEffect } from 'react';
import { useStore } from 'zustand';
import { classifyAuthError } from '#core/credentials/classifyAuthError.ts';
import { watchDeviceClock } from '#core/match/clock.ts';
import { sessionStore } from '#core/session/store.ts';
import { closeSessionError, handleSessionError, sessionErrorStore } from './sessionErrors.ts';

const refreshMs = 45_000;
const retryMs = 5000;

/**
 * Regularly reloads the user, so that gems, restrictions and the session are up to date. It goes on behind the dialog
 * about a lost connection, which closes with the first success.
 */
export function useUserRefresh(isPaused: boolean) {
  const isSignedIn = useStore(sessionStore, ({ status }) => status === 'authenticated');
  const hasError = useStore(sessionErrorStore, ({ isOpen }) => isOpen);
  const isActive = isSignedIn && !isPaused;

  useEffect(() => {
    if (!isActive) return;
    let timer: ReturnType<typeof setTimeout>;
    let isRunning = false;
    let isEnded = false;
    let hasFailed = hasError;

    const load = async () => {
      if (sessionErrorStore.getState().retryAt > Date.now()) return;
      try {
        await sessionStore.getState().refreshCurrentUser();
        hasFailed = false;
        closeSessionError();
      } catch (error) {
        // A short loss of the network does not cover the page.
        const isFirst = !hasFailed && classifyAuthError(error).kind === 'network';
        hasFailed = true;
        if (!isFirst) handleSessionError(error);
      }
    };
    const refresh = async () => {
      if (isRunning) return;
      isRunning = true;
      clearTimeout(timer);
      await load();
      isRunning = false;
      if (!isEnded) timer = setTimeout(refresh, hasFailed ? retryMs : refreshMs);
    };
    void refresh();
    // The response also corrects the server clock.
    const stopWatching = watchDeviceClock(refresh);
    return () => {
      isEnded = true;
      stopWatching();
      clearTimeout(timer);
    };
  }, [isActive, hasError]);
}
