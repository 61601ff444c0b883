import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { getAllGames, getGames } from '#core/rest/games.ts';
import { sessionStore } from '#core/session/store.ts';

/** Every game that the player can see. */
export function useAllGames(enabled = true) {
  const token = useStore(sessionStore, (session) => session.token);
  const hasVipRight = useStore(sessionStore, ({ user }) => user?.superVip === true);
  return useQuery({
    queryKey: ['games', 'all'],
    // Asked by others, the VIP list is a refusal that browsers report as an error.
    queryFn: () => (hasVipRight ? getAllGames(token ?? '') : getGames(token ?? '')),
    enabled: enabled && token !== null,
  });
}
