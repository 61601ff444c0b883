/*
 * Waits on the server's clock until the ban time has passed, then clears it in the session store.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { getServerNow } from '#core/match/clock.ts';
import { sessionStore } from '#core/session/store.ts';

/**
 * The longest delay setTimeout takes, about 24.8 days; a longer one would fire at once. A 30-day
 * ban therefore waits in two steps.
 */
const longestTimerMs = 2_147_483_647;

/** Removes an expired chat ban from the user's record, without a request. */
export function useChatBanExpiry() {
  const chatBanUntil = useStore(sessionStore, ({ user }) => user?.chatBanUntil ?? null);

  useEffect(() => {
    if (!chatBanUntil) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      const left = Date.parse(chatBanUntil) - getServerNow();
      if (Number.isNaN(left)) return;
      if (left > 0) {
        timer = setTimeout(wait, Math.min(left, longestTimerMs));
        return;
      }
      const { user, updateUser } = sessionStore.getState();
      // The ban may have been replaced meanwhile, so only the one this timer was set for is
      // cleared.
      if (user?.chatBanUntil === chatBanUntil) updateUser({ chatBanUntil: null });
    };
    wait();
    return () => clearTimeout(timer);
  }, [chatBanUntil]);
}
