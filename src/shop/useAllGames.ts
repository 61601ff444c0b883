import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { getAllGames, getGames } from '#core/rest/games.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';

/** All games that the player may see. */
export function useAllGames(enabled = true) {
  const isSignedIn = useIsSignedIn();
  const hasVipRight = useStore(sessionStore, ({ user }) => user?.superVip === true);
  return useQuery({
    queryKey: ['games', 'all'],
    // Only with VIP access: otherwise the server refuses the VIP list, which browsers log as an error.
    queryFn: () => (hasVipRight ? getAllGames : getGames)(readSessionToken()),
    enabled: enabled && isSignedIn,
  });
}
