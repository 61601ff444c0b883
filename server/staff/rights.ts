import type { UserId } from '#rules/records/ids.ts';
import { isSupport, userOrRefuse } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';

/** Observers may change players and bots, but neither administrators nor each other. */
export function refuseUnlessAbove(actor: Readonly<User>, target: Readonly<User>) {
  const isAbove = actor.role === 'admin' || target.role === 'normal' || target.role === 'bot';
  if (!isAbove) throw new Refusal('Forbidden', 403);
}

/** A player or staff member: neither a bot nor the support account. */
export function personOrRefuse(store: Store, id: UserId): Readonly<User> {
  const user = userOrRefuse(store, id);
  if (user.bot || isSupport(user)) throw new Refusal('User not found', 404);
  return user;
}
