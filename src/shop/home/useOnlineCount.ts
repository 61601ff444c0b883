/*
 * Polls the number of online players every 15 seconds while there is a session token and the app
 * is not paused. A failed request resets the count to null, so an outdated number is not kept.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isAppPaused } from '#core/appPause.ts';
import { getGamesOnlineCount } from '#core/rest/games.ts';
import { sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';

const refreshMs = 15_000;

/** Number of online players; null when unknown. */
export function useOnlineCount(): number | null {
  const token = useStore(sessionStore, (session) => session.token);
  const isPaused = useAppPaused();
  const [count, setCount] = useState<number | null>(null);

  useEffect(() => {
    if (!token || isPaused) return;
    // Cleared on cleanup, so an answer that arrives after a token change, pause or unmount cannot
    // overwrite newer state.
    let isCurrent = true;
    const load = async () => {
      if (isAppPaused()) return;
      try {
        const answer = await getGamesOnlineCount(token);
        if (isCurrent) setCount(answer.count);
      } catch (error) {
        if (!isCurrent || isAppPaused()) return;
        console.warn('Failed to load online users count:', error);
        setCount(null);
      }
    };
    void load();
    const refresh = setInterval(load, refreshMs);
    return () => {
      isCurrent = false;
      clearInterval(refresh);
    };
  }, [token, isPaused]);

  // Hides the last count as soon as the token is gone.
  return token ? count : null;
}
