import { maintenanceMessage } from '#rules/administrativeDefaults.ts';
import type { UserId } from '#rules/records/ids.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { gameStatus } from '../games/status.ts';
import { hasSubscription } from '../players/account.ts';
import { timeoutRefusal } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import { readSettings } from '../settings.ts';
import type { User } from '../store/accounts.ts';
import type { Game } from '../store/games.ts';

/** While the app is closed, only staff and bots open rooms and start games. */
export function refuseDuringLockdown({ store }: ServerContext, players: readonly Readonly<User>[]) {
  const { enabled, message } = readSettings(store).lockdown;
  if (enabled && players.some(({ bot, role }) => !bot && !isStaffRole(role))) {
    throw new Refusal(message || maintenanceMessage, 403);
  }
}

/** What the game asks of a player, as staff have set it. Bots may play every active game. */
function gameRefusal({ now }: ServerContext, user: Readonly<User>, game: Readonly<Game>): Refusal | null {
  if (gameStatus(game) !== 'active') return new Refusal('این بازی در دسترس نیست.', 409);
  if (user.bot) return null;
  if (game.superVip && !user.superVip) {
    return new Refusal('برای ورود به این بازی باید مجوز Super VIP داشته باشید', 403);
  }
  if (game.vip && !hasSubscription(user, now())) {
    return new Refusal('برای ورود به این بازی باید اشتراک فعال داشته باشید', 403, {
      code: 'SUBSCRIPTION_NEEDED',
    });
  }
  return null;
}

/** Why this user may not enter a room of the game; null when he may. */
export function accessRefusal(context: ServerContext, user: Readonly<User>, game: Readonly<Game>) {
  const timeout = user.bot ? null : timeoutRefusal(user, context.now());
  return timeout ?? gameRefusal(context, user, game);
}

/** The game may have been closed, or its access changed, since the players came into the room. */
export function refuseClosedGame(
  context: ServerContext,
  gameId: string,
  players: readonly Readonly<User>[],
  ownerId: UserId,
) {
  const game = context.store.games.get(gameId);
  if (!game) throw new Refusal('Game not found', 404);
  for (const player of players) {
    const refusal = gameRefusal(context, player, game);
    if (!refusal) continue;
    if (player.id === ownerId || gameStatus(game) !== 'active') throw refusal;
    const right = game.superVip && !player.superVip ? 'مجوز Super VIP' : 'اشتراک فعال';
    throw new Refusal(`بازیکن «${player.fullName || player.userId}» ${right} ندارد.`, 409, {
      own: { userId: player.id, message: refusal.message },
    });
  }
}
