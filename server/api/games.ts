/*
 * Serves the list of games, leaderboards, the online count, recent results, and the castle and
 * collector actions. The list and the count are put together here from the store, the catalogue,
 * presence and room memberships. Castle and collector calls go straight to the player modules, the
 * collector ones with the current time passed in.
 */
import { z } from 'zod';
import { getGameDefinition } from '#rules/catalogue.ts';
import type { GameListItem, GameResultRecord } from '#rules/records/progression.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { gameStatus } from '../games/status.ts';
import { castleRequirements, upgradeCastle } from '../players/castle.ts';
import { collectGems, collectorStatus, collectXp } from '../players/collector.ts';
import { createLeaderboards } from '../players/leaderboard.ts';
import { readResults } from '../players/results.ts';
import { Refusal } from '../refusal.ts';
import { scoreKey } from '../store/games.ts';
import type { RouteFamily } from './api.ts';

export const games: RouteFamily = (api, context) => {
  const { now, presence, store, memberships } = context;
  const readLeaderboards = createLeaderboards(context);

  api.user('GET', '/games', ({ query, user }): GameListItem[] => {
    // Only the exact text "true" asks for the super VIP list; a missing or different value gives
    // the ordinary one. The filter below compares for equality, so no game is in both lists.
    const isSuperVip = query(z.object({ vip: z.string().optional() })).vip === 'true';
    if (isSuperVip && !user.superVip && !isStaffRole(user.role)) throw new Refusal('Forbidden', 403);
    return [...store.games.all()]
      .filter(({ superVip }) => superVip === isSuperVip)
      .map((game) => {
        const { id, name, slug, superVip, vip } = game;
        // A game without a definition in the catalogue is still listed, for one player.
        const { maxPlayers = 1, minPlayers = 1 } = getGameDefinition(slug) ?? {};
        // No score is stored until there is one, so a missing record reads as 0.
        const score = store.gameScores.get(scoreKey(user.id, id))?.score ?? 0;
        return {
          id,
          slug,
          name,
          status: gameStatus(game),
          roomsCount: store.rooms.count('game', id),
          minPlayers,
          maxPlayers,
          vip,
          superVip,
          score,
        };
      });
  });

  api.user('GET', '/games/leaderboard', ({ user }) => readLeaderboards(user));
  api.user('GET', '/games/online-count', ({ user }) => {
    // Bots count only while they have a room membership, on top of the connections that presence
    // knows.
    const bots = store.users.find('role', 'bot').filter(({ id }) => memberships.has(id));
    // A page may ask before its socket is connected.
    const caller = presence.isOnline(user.id) ? 0 : 1;
    // With 12 online, 3 bots in rooms and a caller whose socket is not connected yet, the answer
    // is 12 + 3 + 1 = 16.
    return { count: presence.count() + bots.length + caller };
  });
  api.user('GET', '/games/results/recent', ({ user }): GameResultRecord[] => {
    const results = readResults(store, user.id);
    // Turns the order of readResults round. A result whose game is gone stays in the list with an
    // empty name.
    return results.reverse().map(({ createdAt, gameId, id, outcome, score }) => {
      const gameName = store.games.get(gameId)?.name ?? '';
      return { id, gameId, gameName, score, outcome, createdAt };
    });
  });

  api.user('GET', '/games/castle/requirements', ({ user }) => castleRequirements(context, user));
  api.user('POST', '/games/castle/upgrade', ({ user }) => upgradeCastle(context, user));
  api.user('GET', '/games/collector/status', ({ user }) => collectorStatus(user, now()));
  api.user('POST', '/games/collector/gems', ({ user }) => collectGems(store, user, now()));
  api.user('POST', '/games/collector/xp', ({ user }) => collectXp(store, user, now()));
};
