/*
 * Serves a signed-in user's friendships, friend requests, address book matches and notifications.
 * Handlers check the input and find the person meant, then leave the change or the list to the
 * functions of social/friends.ts. Looking people up by phone number is rationed per user: one
 * hourly limit covers single numbers in requests, another covers slices of an address book. The
 * map of slices already sent lives in this closure, so it starts empty whenever the family is set
 * up.
 */
import { createHash } from 'node:crypto';
import { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import type { ContactMatch } from '#rules/records/social.ts';
import { contactsChunkSize } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { createLimit } from '../auth/limits.ts';
import { personRecord, referredUserOrRefuse, userOrRefuse } from '../players/account.ts';
import { findPhone, readPhone } from '../players/phone.ts';
import { Refusal } from '../refusal.ts';
import {
  answerRequest,
  endFriendship,
  listFriends,
  listNotifications,
  listSentRequests,
  requestFriendship,
} from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import type { RouteFamily } from './api.ts';

/**
 * Each field may be missing as far as the schema goes; findTarget then demands exactly one of the
 * three.
 */
const target = z.object({
  receiverId: z.string('Invalid identifier').optional(),
  userId: z
    .string('Invalid user id')
    .regex(/^\d{8,16}$/, 'Invalid user id')
    .optional(),
  phone: z.string('Phone number is invalid').optional(),
});
const contacts = z.object({ phones: z.array(z.string().max(200)).max(contactsChunkSize) });
const hourMs = 3_600_000;
/** A large address book needs a few requests; more would be a search for registered phone numbers. */
const contactSlicesPerHour = 20;
/**
 * Spent only by requests that name their receiver by phone; receiverId and userId leave it alone.
 */
const numbersPerHour = 30;

export const friends: RouteFamily = (api, context) => {
  const { now, store, tellUser } = context;
  const contactLimit = createLimit(now, contactSlicesPerHour, hourMs);
  /** Hashes of the slices that each user has sent: the client sends the address book whenever it shows the contacts. */
  const sentSlices = new Map<UserId, Set<string>>();
  const numberLimit = createLimit(now, numbersPerHour, hourMs);

  function findTarget(sender: Readonly<User>, { phone, receiverId, userId }: z.infer<typeof target>) {
    // Counts the fields given: none makes 0 and a phone with a userId makes 2, and both are
    // refused, so there is never a question which one wins.
    if ([phone, receiverId, userId].filter((given) => given !== undefined).length !== 1) {
      throw new Refusal('Receiver id, user id, or phone number is required');
    }
    // With phone and userId both absent, the count above guarantees a receiverId; the fallback
    // only satisfies the type.
    if (phone === undefined)
      return userId === undefined
        ? userOrRefuse(store, receiverId ?? '')
        : referredUserOrRefuse(store, userId);
    const number = readPhone(phone);
    // Checked and counted before the lookup, so that misses use up the allowance just as hits do.
    numberLimit.check(sender.id);
    numberLimit.count(sender.id);
    const user = store.users.first('phone', number);
    if (!user) throw new Refusal('User not found', 404);
    return user;
  }

  api.user('GET', '/friends', ({ user }) => listFriends(context, user));
  api.user('GET', '/friends/support', ({ user }) => ({ isFriend: !user.hidesSupport }));
  api.user('POST', '/friends/support', ({ user }) => {
    store.users.put({ ...user, hidesSupport: false });
    tellUser(user.id, socketEvents.socialFriendsUpdated, {});
    return {};
  });
  api.user('DELETE', '/friends/:friendId', async ({ param, user }) => {
    await endFriendship(context, user, param('friendId'));
    return {};
  });

  api.user('GET', '/friends/requests/sent', ({ user }) => listSentRequests(context, user.id));
  api.user(
    'POST',
    '/friends/requests',
    ({ body, user }) => {
      requestFriendship(context, user, findTarget(user, body(target)));
      return {};
    },
    { mostPerHour: 200 },
  );
  // Accept, reject and cancel share answerRequest and differ only in the outcome they pass; it
  // gets the caller's id to judge by.
  api.user('POST', '/friends/requests/:requestId/accept', ({ param, user }) => {
    answerRequest(context, user.id, param('requestId'), 'accepted');
    return {};
  });
  api.user('POST', '/friends/requests/:requestId/reject', ({ param, user }) => {
    answerRequest(context, user.id, param('requestId'), 'rejected');
    return {};
  });
  api.user('DELETE', '/friends/requests/:requestId', ({ param, user }) => {
    answerRequest(context, user.id, param('requestId'), 'cancelled');
    return {};
  });

  api.user('POST', '/friends/contacts/match', ({ body, user }): ContactMatch[] => {
    const { phones } = body(contacts);
    const slices = sentSlices.get(user.id) ?? new Set();
    // The hash covers the numbers in their order, so the same contacts sorted or cut differently
    // make a new slice.
    const slice = createHash('sha256').update(JSON.stringify(phones)).digest('base64');
    // A slice sent before skips the limit but is still matched below, so a contact who has
    // registered since then turns up.
    if (!slices.has(slice)) {
      contactLimit.check(user.id);
      contactLimit.count(user.id);
      // Keeps at most 20 hashes per user: a 21st empties the set first, and older slices then
      // count again when they are resent.
      if (slices.size >= contactSlicesPerHour) slices.clear();
      sentSlices.set(user.id, slices.add(slice));
    }
    // contactIndex is the position in the list as sent, which lets the client find its own entry.
    // Unknown numbers and the caller's own are left out, and a number listed twice matches twice.
    return phones.flatMap((typed, contactIndex) => {
      const found = store.users.first('phone', findPhone(typed) ?? '');
      return found && found.id !== user.id ? [{ user: personRecord(found), contactIndex }] : [];
    });
  });

  api.user('GET', '/notifications', ({ user }) => listNotifications(context, user.id));
};
