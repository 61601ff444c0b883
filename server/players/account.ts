/*
 * Creates accounts and turns stored ones into the records that clients receive. The records grow
 * in width with the viewer: a short one that names a person, one for chat partners that adds
 * presence, and the owner's own with balances and restrictions. Each is built field by field, so
 * stored data stays on the server unless it is listed. Times are kept as ISO strings and compared
 * with a `now` that the caller passes in, and a null time means that nothing runs.
 */
import { randomInt, randomUUID } from 'node:crypto';
import type { PersonRecord } from '#rules/records/account.ts';
import type { UserHandle, UserId } from '#rules/records/ids.ts';
import type { ChatPartner } from '#rules/records/social.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { ageOn } from './persianDate.ts';

/** Without characters that look alike. */
const inviteAlphabet = 'abcdefghjkmnpqrstuvwxyzABCDEFGHJKMNPQRSTUVWXYZ23456789';

/**
 * Five draws from 54 characters give about 459 million codes. A code that is taken is drawn again
 * by recursion, and the result is reserved only once the account is stored.
 */
function freeInviteCode(store: Store): string {
  const code = Array.from({ length: 5 }, () => inviteAlphabet[randomInt(inviteAlphabet.length)]).join('');
  return store.users.first('inviteCode', code) ? freeInviteCode(store) : code;
}

function freeHandle(store: Store): UserHandle {
  // The upper bound is excluded, so a handle lies between 200000000000 and 999999999999 and has 12
  // digits without a leading zero.
  const handle = String(randomInt(200_000_000_000, 1_000_000_000_000));
  return store.users.first('handle', handle) ? freeHandle(store) : handle;
}

/** A new account; `given` overrides the defaults. */
export function createUser(
  store: Store,
  now: number,
  given: Partial<User> & Pick<User, 'fullName'>,
): Readonly<User> {
  // One moment serves as the creation time and as the start of both collection clocks.
  const createdAt = new Date(now).toISOString();
  // `given` is spread last, so it can replace any default, even the id or the invite code. A key
  // that is present with the value undefined replaces the default too.
  return store.users.put({
    id: randomUUID(),
    userId: freeHandle(store),
    phone: null,
    role: 'normal',
    avatarUrl: null,
    gem: 0,
    xp: 0,
    birthDateShamsi: null,
    gender: null,
    province: null,
    city: null,
    bio: null,
    castleLevel: 1,
    xpMinerLevel: 1,
    gemMinerLevel: 1,
    lastGemCollectionAt: createdAt,
    lastXpCollectionAt: createdAt,
    lastChangelogVersion: null,
    hasCompletedAppTutorial: false,
    superVip: false,
    showStaffBadge: true,
    botBanned: false,
    subscriptionUntil: null,
    chatBanUntil: null,
    chatBanReason: null,
    timeoutUntil: null,
    timeoutReason: null,
    hidesSupport: false,
    agentName: '',
    inviteCode: freeInviteCode(store),
    referredBy: null,
    claimedReferralSteps: [],
    lastLoginAt: null,
    lastLoginAppVersion: null,
    lastLoginAppSource: null,
    lastSeenAt: null,
    createdAt,
    bot: null,
    ...given,
  });
}

/**
 * False for null, and also at the exact moment: a time equal to `now` has passed.
 */
const isAhead = (time: string | null, now: number) => time !== null && Date.parse(time) > now;

/** The account as its owner sees it; expired restrictions are left out. */
export function ownRecord(user: Readonly<User>, now: number): UserRecord {
  // Decides for the end and the reason together, so an expired timeout does not leave its reason
  // behind.
  const isTimedOut = isAhead(user.timeoutUntil, now);
  // The phone number, the invite code and the reason of a chat ban are not in this record. A new
  // field of the stored account reaches its owner only when it is added here.
  return {
    id: user.id,
    userId: user.userId,
    role: user.role,
    fullName: user.fullName,
    avatarUrl: user.avatarUrl,
    gem: user.gem,
    xp: user.xp,
    age: ageOn(user.birthDateShamsi, now),
    birthDateShamsi: user.birthDateShamsi,
    province: user.province,
    city: user.city,
    gender: user.gender,
    bio: user.bio,
    castleLevel: user.castleLevel,
    xpMinerLevel: user.xpMinerLevel,
    gemMinerLevel: user.gemMinerLevel,
    lastGemCollectionAt: user.lastGemCollectionAt,
    lastXpCollectionAt: user.lastXpCollectionAt,
    lastChangelogVersion: user.lastChangelogVersion,
    hasCompletedAppTutorial: user.hasCompletedAppTutorial,
    superVip: user.superVip,
    showStaffBadge: user.showStaffBadge,
    botDifficulty: user.bot?.difficulty ?? null,
    botExcludedGames: user.bot?.excludedGames ?? [],
    chatBanUntil: isAhead(user.chatBanUntil, now) ? user.chatBanUntil : null,
    timeoutUntil: isTimedOut ? user.timeoutUntil : null,
    timeoutReason: isTimedOut ? user.timeoutReason : null,
  };
}

/**
 * Copies four fields instead of passing the account on, which also holds the phone number and the
 * balances.
 */
export function personRecord({ id, userId, fullName, avatarUrl }: Readonly<User>): PersonRecord {
  return { id, userId, fullName, avatarUrl };
}

/**
 * Support is recognised by its public handle, not by its role or UUID.
 */
export const isSupport = (user: Pick<User, 'userId'>) => user.userId === supportUserId;

/** Support is always online; a bot is while it sits in a room. */
export function isOnline({ presence, memberships }: ServerContext, user: Readonly<User>): boolean {
  // A membership counts only for bots. A person who sits in a room but has lost the connection is
  // online only if presence says so.
  return isSupport(user) || presence.isOnline(user.id) || (user.bot !== null && memberships.has(user.id));
}

/**
 * Being online and being in a game are independent here: a person whose connection dropped during
 * a game can be offline and in the game at once. Without a membership, isInGame is false.
 */
export function partnerRecord(context: ServerContext, user: Readonly<User>): ChatPartner {
  return {
    role: user.role,
    showStaffBadge: user.showStaffBadge,
    isOnline: isOnline(context, user),
    isInGame: context.memberships.get(user.id)?.roomStatus === 'in_game',
    lastSeenAt: user.lastSeenAt,
    // Last, because V8 needs far longer for an object that begins with a spread.
    ...personRecord(user),
  };
}

/**
 * An account that never subscribed has null here and counts as having no subscription, like one
 * whose time is over.
 */
export const hasSubscription = (user: Pick<User, 'subscriptionUntil'>, now: number) =>
  isAhead(user.subscriptionUntil, now);

/**
 * For callers that cannot go on without the account: the refusal ends the request with 404, so
 * they need no check for undefined.
 */
export function userOrRefuse(store: Store, id: UserId): Readonly<User> {
  const user = store.users.get(id);
  if (!user) throw new Refusal('User not found', 404);
  return user;
}

/** Finds an account by UUID or by public handle. */
export const referredUserOrRefuse = (store: Store, idOrHandle: string): Readonly<User> =>
  store.users.first('handle', idOrHandle) ?? userOrRefuse(store, idOrHandle);
