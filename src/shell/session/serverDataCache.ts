import { notifyManager, QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { sessionStore } from '#core/session/store.ts';

const mostRetries = 3;

/** Refused requests are not retried: the server would refuse them again. */
const isRefusal = (error: Error) =>
  error instanceof ApiError && error.statusCode >= 400 && error.statusCode < 500;

export function createServerDataCache() {
  // A button is drawn as disabled before a quick second tap reaches it; with the default, a timer, it could send twice.
  notifyManager.setScheduler(queueMicrotask);
  return new QueryClient({
    defaultOptions: {
      // Without a network the default, "online", neither fails nor loads, and sends what was tapped much later.
      queries: {
        networkMode: 'always',
        refetchOnReconnect: true,
        retry: (failures, error) => failures < mostRetries && !isRefusal(error),
      },
      mutations: { networkMode: 'always' },
    },
  });
}

/** Clears all cached server data when another user signs in, or on sign-out, and stops the last one's voice message. */
export function useServerDataReset() {
  const cache = useQueryClient();
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const lastUserId = useRef(userId);
  useEffect(() => {
    if (lastUserId.current && lastUserId.current !== userId) {
      void cache.resetQueries();
      chatMediaPlayerStore.getState().dismiss();
    }
    lastUserId.current = userId;
  }, [cache, userId]);
}
