import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { getGamesCastleRequirements } from '#core/rest/games.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CastleRequirements } from '#rules/records/progression.ts';
import { readSessionCache, removeSessionCache, writeSessionCache } from '../sessionCache.ts';

const cacheName = 'castle-req-v2';
const cacheLifetimeMs = 600_000;
const cacheKey = (userId: UserId, level: number) => `${userId}:${level}`;

export function forgetCastleRequirements(userId: UserId, level: number) {
  removeSessionCache(cacheName, cacheKey(userId, level));
}

/** Requirements of the level after `level`. Every component that enables the hook requests them again. */
export function useCastleRequirements(level: number, enabled = true) {
  const isSignedIn = useIsSignedIn();
  const userId = useStore(sessionStore, ({ user }) => user?.id) ?? '';
  const key = cacheKey(userId, level);
  return useQuery({
    queryKey: ['castle-requirements', key],
    queryFn: async () => {
      try {
        const requirements = await getGamesCastleRequirements(readSessionToken());
        writeSessionCache(cacheName, key, requirements);
        return requirements;
      } catch (error) {
        console.warn('Failed to load castle requirements:', error);
        throw error;
      }
    },
    initialData: () => readSessionCache<CastleRequirements>(cacheName, key, cacheLifetimeMs) ?? undefined,
    initialDataUpdatedAt: 0,
    enabled: enabled && isSignedIn && userId !== '',
    retry: false,
  });
}
