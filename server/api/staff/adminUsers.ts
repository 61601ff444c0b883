/*
 * Registers the staff routes for accounts and payments. A handler typically looks up its target
 * with a helper that refuses unknown ids, reads the body through a zod schema, and then passes
 * both to a staff module or writes the user record itself. The users table comes from one polled
 * list that the handlers share: edits, deletions, bot bans and super VIP changes renew it, in that
 * order, after their write.
 */
import { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import { userOrRefuse } from '../../players/account.ts';
import { Refusal } from '../../refusal.ts';
import { botRecord, isBot } from '../../staff/botRecords.ts';
import { deleteUser } from '../../staff/deleteUser.ts';
import { editUser, userPatch } from '../../staff/editAccount.ts';
import { writeOrderRows } from '../../staff/orders.ts';
import { createPolledList } from '../../staff/polledList.ts';
import { personOrRefuse } from '../../staff/rights.ts';
import { acceptRequestFor, listUserFriends, listUserItems, takeItem } from '../../staff/userDetails.ts';
import {
  adminUserRecord,
  createPeopleRevision,
  createUserRows,
  extendSubscription,
  subscriptionStatus,
} from '../../staff/userRecords.ts';
import type { User } from '../../store/accounts.ts';
import type { RouteFamily } from '../api.ts';

/**
 * Bounds the days of one request, ten years of 365 days.
 */
const longestSubscriptionDays = 3650;
const mostFreshUsers = 1000;
/** Less than the time between two polls of one client. */
const listKeptMs = 4000;
/** Somebody always comes, goes or wins points. */
const listMinorKeptMs = 60_000;

export const adminUsers: RouteFamily = (api, context) => {
  const { now, store } = context;

  /** These calls also serve the bot editor, which observers have too. */
  function accountFor(actor: Readonly<User>, userId: UserId): Readonly<User> {
    // The lookup comes first, so an unknown id is refused as such before the role is weighed.
    const target = userOrRefuse(store, userId);
    if (actor.role !== 'admin' && !isBot(target)) throw new Refusal('Forbidden', 403);
    return target;
  }

  const list = createPolledList(() => store.users.revision, createUserRows(context), {
    mostFreshRows: mostFreshUsers,
    keptMs: listKeptMs,
    majorRevision: createPeopleRevision(store),
    minorKeptMs: listMinorKeptMs,
  });

  // The etag travels in the query string and may be left out, as on a first poll.
  api.staff('GET', '/admin/users', (call) =>
    list.answer(call, call.query(z.object({ etag: z.string().optional() })).etag),
  );
  api.staff('PATCH', '/admin/users/:userId', ({ body, param, user }) => {
    const changed = editUser(context, user, personOrRefuse(store, param('userId')), body(userPatch));
    list.renew();
    return adminUserRecord(context, changed);
  });
  api.admin('DELETE', '/admin/users/:userId', async ({ param, user }) => {
    // Awaited before the renewal: a refused deletion throws here and leaves the list as it was.
    await deleteUser(context, user, personOrRefuse(store, param('userId')));
    list.renew();
    return {};
  });

  api.admin('PATCH', '/admin/users/:userId/bot-ban', ({ body, param }) => {
    const { botBanned } = body(z.object({ botBanned: z.boolean() }));
    store.users.put({ ...personOrRefuse(store, param('userId')), botBanned });
    list.renew();
    return { botBanned };
  });

  api.staff('PATCH', '/admin/users/:userId/super-vip', ({ body, param, user }) => {
    const target = accountFor(user, param('userId'));
    // The zod object drops keys that it does not name, so spreading the body over the record can
    // change superVip and nothing else.
    const changed = store.users.put({ ...target, ...body(z.object({ superVip: z.boolean() })) });
    list.renew();
    // The bot editor and the users table share this route but show different records, so the
    // answer follows the kind of account.
    return isBot(changed) ? botRecord(context, changed) : adminUserRecord(context, changed);
  });
  api.staff('GET', '/admin/users/:userId/subscription', ({ param, user }) =>
    subscriptionStatus(accountFor(user, param('userId')), now()),
  );
  api.staff('POST', '/admin/users/:userId/subscription', ({ body, param, user }) => {
    // Whole days only: 1 and 3650 pass, while 0, 1.5 and 3651 are refused.
    const { days } = body(z.object({ days: z.int().min(1).max(longestSubscriptionDays) }));
    return extendSubscription(context, accountFor(user, param('userId')), days);
  });

  api.admin('GET', '/admin/users/:userId/items', ({ param }) =>
    listUserItems(context, userOrRefuse(store, param('userId')).id),
  );
  api.admin('DELETE', '/admin/users/:userId/items/:itemId', ({ param }) => {
    takeItem(context, userOrRefuse(store, param('userId')).id, param('itemId'));
    return {};
  });
  api.admin('GET', '/admin/users/:userId/friends', ({ param }) =>
    listUserFriends(context, userOrRefuse(store, param('userId')).id),
  );
  api.admin('POST', '/admin/users/:userId/friends/requests/:requestId/accept', ({ param }) => {
    acceptRequestFor(context, param('userId'), param('requestId'));
    return {};
  });

  // Adding the revisions makes a change in either table count: with orders at 12 and users at 40,
  // one step in either turns 52 into 53. This relies on both counters only growing.
  const orders = createPolledList(
    () => store.orders.revision + store.users.revision,
    () => writeOrderRows(store),
  );
  api.staff('GET', '/admin/payments', (call) => orders.answer(call));
};
