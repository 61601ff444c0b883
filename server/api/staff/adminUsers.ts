import { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import { userOrRefuse } from '../../players/account.ts';
import { lift, restrict, restrictionStatus, timeoutRefusal } from '../../players/restrictions.ts';
import { Refusal } from '../../refusal.ts';
import { leaveRoom } from '../../rooms/leave.ts';
import { botRecord, isBot } from '../../staff/botRecords.ts';
import { deleteUser } from '../../staff/deleteUser.ts';
import { editUser, userPatch } from '../../staff/editAccount.ts';
import { writeOrderRows } from '../../staff/orders.ts';
import { createPolledList } from '../../staff/polledList.ts';
import { listVisitDays, readPeaks, readVisitDay } from '../../staff/presenceHistory.ts';
import { writeReportRows } from '../../staff/reportRows.ts';
import { personOrRefuse, refuseUnlessAbove } from '../../staff/rights.ts';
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

const longestSubscriptionDays = 3650;
const mostFreshUsers = 1000;
/** Less than the time between two polls of one client. */
const listKeptMs = 4000;
/** Somebody always comes, goes or wins points. */
const listMinorKeptMs = 60_000;

const restriction = z.object({
  untilDate: z.string('Date/time is invalid').max(32),
  untilTime: z.string('Time must be in HH:mm format').max(32),
  reason: z.string().max(500).optional(),
});

const addRestrictions: RouteFamily = (api, context) => {
  const { now, sessions, store } = context;

  /** An observer in a timeout has no staff rights: his sockets reconnect without the messages for staff. */
  function renewRights(target: Readonly<User>) {
    if (target.role !== 'observer') return;
    if (timeoutRefusal(userOrRefuse(store, target.id), now())) sessions.endBots(target.id);
    sessions.reconnect(target.id);
  }

  for (const scope of ['timeout', 'chat-ban'] as const) {
    const path = `/admin/users/:userId/${scope}` as const;
    api.staff('GET', path, ({ param }) =>
      restrictionStatus(userOrRefuse(store, param('userId')), scope, now()),
    );
    api.staff('POST', path, ({ body, param, user }) => {
      const target = userOrRefuse(store, param('userId'));
      refuseUnlessAbove(user, target);
      const answer = restrict(context, target, scope, body(restriction));
      const room = scope === 'timeout' ? store.rooms.first('member', target.id) : undefined;
      if (room) leaveRoom(context, room, target.id);
      if (scope === 'timeout') renewRights(target);
      return answer;
    });
    api.staff('DELETE', path, ({ param, user }) => {
      const target = userOrRefuse(store, param('userId'));
      refuseUnlessAbove(user, target);
      lift(context, target, scope);
      if (scope === 'timeout') renewRights(target);
      return {};
    });
  }
};

const addReports: RouteFamily = (api, context) => {
  const { now, store } = context;
  const reports = createPolledList(
    // Always written anew, as timeouts also end by themselves.
    () => store.reports.revision + now(),
    () => writeReportRows(context),
  );
  api.staff('GET', '/admin/reports', (call) => reports.answer(call));
  /** Deletes every report against this player. */
  api.staff('DELETE', '/admin/reports/:reportedId', ({ param, user }) => {
    const reported = store.users.get(param('reportedId'));
    if (reported) refuseUnlessAbove(user, reported);
    const found = store.reports.find('reported', param('reportedId'));
    if (found.length === 0) throw new Refusal('Report not found', 404);
    store.change(() => {
      for (const { id } of found) store.reports.delete(id);
    });
    return {};
  });
};

export const adminUsers: RouteFamily = (api, context) => {
  const { now, store } = context;

  /** These calls also serve the bot editor, which observers have too. */
  function accountFor(actor: Readonly<User>, userId: UserId): Readonly<User> {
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

  api.staff('GET', '/admin/users', (call) =>
    list.answer(call, call.query(z.object({ etag: z.string().optional() })).etag),
  );
  api.staff('PATCH', '/admin/users/:userId', ({ body, param, user }) => {
    const changed = editUser(context, user, personOrRefuse(store, param('userId')), body(userPatch));
    list.renew();
    return adminUserRecord(context, changed);
  });
  api.admin('DELETE', '/admin/users/:userId', async ({ param, user }) => {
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
    const changed = store.users.put({ ...target, ...body(z.object({ superVip: z.boolean() })) });
    list.renew();
    return isBot(changed) ? botRecord(context, changed) : adminUserRecord(context, changed);
  });
  api.staff('GET', '/admin/users/:userId/subscription', ({ param, user }) =>
    subscriptionStatus(accountFor(user, param('userId')), now()),
  );
  api.staff('POST', '/admin/users/:userId/subscription', ({ body, param, user }) => {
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

  api.admin('GET', '/admin/users/:userId/presence', ({ param, query }) => {
    const { before, day } = query(z.object({ day: z.string().optional(), before: z.string().optional() }));
    const { id } = userOrRefuse(store, param('userId'));
    return day === undefined
      ? { days: listVisitDays(store, id, now()) }
      : readVisitDay(store, id, day, before, now());
  });
  api.admin('GET', '/admin/presence/peaks', () => readPeaks(store, now()));

  const orders = createPolledList(
    () => store.orders.revision + store.users.revision,
    () => writeOrderRows(store),
  );
  api.staff('GET', '/admin/payments', (call) => orders.answer(call));

  addRestrictions(api, context);
  addReports(api, context);
};
