/*
 * Loads the normal or the VIP list, starting from the session cache, and leads the user away from
 * a VIP list that he may not see. `isVipList` joins the request with the user's right and selects
 * the query, the cache entry and the filter.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { ApiError } from '#core/rest/apiError.ts';
import { getGames } from '#core/rest/games.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import { readSessionCacheEntry, removeSessionCache, writeSessionCache } from '#shop/sessionCache.ts';

const cacheName = 'games-list';

const isRefusal = (error: unknown) => error instanceof ApiError && error.statusCode === 403;

/** The games of one list, cached from the last visit until the server answers. Without access there is no VIP list. */
export function useGamesList(isVipAsked: boolean) {
  const isSignedIn = useIsSignedIn();
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const hasVipRight = useStore(sessionStore, ({ user }) => user?.superVip === true);
  const navigate = useNavigate();
  const isVipList = isVipAsked && hasVipRight;
  const listName = isVipList ? 'vip' : 'std';
  // The user id keeps one user's cached list from another's: user 7 gets `7:vip` or `7:std`.
  const cacheKey = userId ? `${userId}:${listName}` : listName;

  const query = useQuery({
    queryKey: ['games', isVipList],
    queryFn: async () => {
      const games = await getGames(readSessionToken(), isVipList);
      writeSessionCache(cacheName, cacheKey, games);
      return games;
    },
    enabled: isSignedIn && (!isVipAsked || hasVipRight),
    initialData: () => readSessionCacheEntry<GameListItem[]>(cacheName, cacheKey)?.value,
    // Gives the cached list its real age; otherwise the query would count it as fetched just now.
    initialDataUpdatedAt: () => readSessionCacheEntry(cacheName, cacheKey)?.savedAt,
    // Allows two retries, so three requests in all, but none after a 403, which is taken as final.
    retry: (failures, error) => failures < 2 && !isRefusal(error),
  });

  const isRefused = isVipList && isRefusal(query.error);
  // Waits for a known user, because before that a missing right proves nothing.
  const isMisplaced = isVipAsked && userId !== undefined && !hasVipRight;
  useEffect(() => {
    // A refused list must leave the cache, or it would be the initial data of the next visit.
    if (isRefused) removeSessionCache(cacheName, cacheKey);
    if (isRefused || isMisplaced) navigate('/games/list', { replace: true });
  }, [isRefused, isMisplaced, cacheKey, navigate]);

  return { ...query, data: query.data?.filter((game) => game.superVip === isVipList), isVipList };
}
