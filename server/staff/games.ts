/*
 * Gives staff the list of games and lets them edit one. The stored game is only the base of what
 * staff get: the list and the result of an edit pass through the same builder, which adds player
 * limits from the rules and a computed status. An edit is checked in full before it is stored.
 */
import { z } from 'zod';
import { getGameDefinition } from '#rules/catalogue.ts';
import type { AdminGameRecord } from '#rules/records/staffContent.ts';
import { findGameModule } from '../games/modules.ts';
import { gameStatus } from '../games/status.ts';
import { Refusal } from '../refusal.ts';
import type { Game } from '../store/games.ts';
import type { Store } from '../store.ts';

const longestName = 60;

export const gamePatch = z.object({
  name: z
    .string()
    .trim()
    .min(1, 'نام بازی نمی‌تواند خالی باشد')
    .max(longestName, 'نام بازی طولانی است')
    .optional(),
  status: z.enum(['active', 'inactive', 'coming_soon']).optional(),
  vip: z.boolean().optional(),
  superVip: z.boolean().optional(),
});

function adminGameRecord(game: Readonly<Game>): AdminGameRecord {
  const { maxPlayers = 1, minPlayers = 1 } = getGameDefinition(game.slug) ?? {};
  return { ...game, status: gameStatus(game), minPlayers, maxPlayers };
}

export const listAdminGames = (store: Store) => [...store.games.all()].map(adminGameRecord);

/** Waiting rooms and running matches stay: a closed game only starts no new match. */
export function editGame(store: Store, gameId: string, patch: z.infer<typeof gamePatch>): AdminGameRecord {
  const game = store.games.get(gameId);
  if (!game) throw new Refusal('Game not found', 404);
  // Only a patch that opens the game needs its module, so a game without one can still be renamed
  // or closed.
  if (patch.status === 'active' && !findGameModule(game.slug)) {
    throw new Refusal('این بازی هنوز آماده نیست.', 409);
  }
  // Fields missing from the patch keep their stored values: { vip: true } changes nothing else.
  return adminGameRecord(store.games.put({ ...game, ...patch }));
}
