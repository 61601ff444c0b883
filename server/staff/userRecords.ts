import type { AdminSubscriptionStatus, AdminUserRecord } from '#rules/records/staffPeople.ts';
import type { ServerContext } from '../context.ts';
import { isSupport, personRecord } from '../players/account.ts';
import { addSubscription } from '../shop/payments.ts';
import type { User } from '../store/accounts.ts';
import { createRowWriter, type Rows } from './polledList.ts';

/** Staff see and type birth dates as "1370-01-01". */
export const showBirthDate = (date: string | null) => date?.replaceAll('/', '-') ?? null;

export function adminUserRecord({ presence }: ServerContext, user: Readonly<User>): AdminUserRecord {
  return {
    phone: user.phone,
    role: user.role === 'admin' || user.role === 'observer' ? user.role : 'normal',
    superVip: user.superVip,
    botBanned: user.botBanned,
    showStaffBadge: user.showStaffBadge,
    xp: user.xp,
    gem: user.gem,
    castleLevel: user.castleLevel,
    xpMinerLevel: user.xpMinerLevel,
    gemMinerLevel: user.gemMinerLevel,
    isOnline: presence.isOnline(user.id),
    lastSeenAt: user.lastSeenAt,
    lastLoginAt: user.lastLoginAt,
    createdAt: user.createdAt,
    birthDateShamsi: showBirthDate(user.birthDateShamsi),
    gender: user.gender,
    province: user.province,
    city: user.city,
    bio: user.bio,
    lastLoginAppVersion: user.lastLoginAppVersion,
    lastLoginAppSource: user.lastLoginAppSource,
    // Last, because V8 needs a hundred times longer for an object that begins with a spread.
    ...personRecord(user),
  };
}

/** All people, for the list that staff poll. */
export function createUserRows(context: ServerContext) {
  const writeRow = createRowWriter();
  return function* (): Rows {
    const people = [...context.store.users.all()].filter((user) => !user.bot && !isSupport(user));
    // Coming and going also changes the account: when he was last seen.
    for (const user of people) yield writeRow([user], () => adminUserRecord(context, user));
  };
}

/** What neither visits nor matches change. */
const majorFields = [
  'fullName',
  'phone',
  'avatarUrl',
  'role',
  'superVip',
  'botBanned',
  'showStaffBadge',
  'birthDateShamsi',
  'gender',
  'province',
  'city',
  'bio',
] as const satisfies (keyof User)[];

/** Grows when somebody joins, goes for good or changes one of `majorFields`. */
export function createPeopleRevision({ users }: ServerContext['store']): () => number {
  let revision = 0;
  let checked = -1;
  let known: Readonly<User>[] = [];
  return () => {
    if (users.revision === checked) return revision;
    checked = users.revision;
    const people = [...users.all()];
    const isSame = (user: Readonly<User>, index: number) => {
      const before = known[index];
      return (
        user === before ||
        (user.id === before?.id && majorFields.every((field) => user[field] === before[field]))
      );
    };
    if (people.length !== known.length || !people.every(isSame)) revision += 1;
    known = people;
    return revision;
  };
}

export function subscriptionStatus(
  { subscriptionUntil }: Readonly<User>,
  now: number,
): AdminSubscriptionStatus {
  const remainingMs = subscriptionUntil ? Math.max(0, Date.parse(subscriptionUntil) - now) : 0;
  const active = remainingMs > 0;
  return {
    active,
    remainingSeconds: Math.ceil(remainingMs / 1000),
    expiresAt: active ? subscriptionUntil : null,
  };
}

/** Adds days to the present end, or to now when there is none. */
export function extendSubscription({ now, store }: ServerContext, user: Readonly<User>, days: number) {
  return subscriptionStatus(store.users.put(addSubscription(user, days, now())), now());
}
