/*
 * Produces the rows of the staff's support inbox. It first gathers threads from up to three
 * indexes into one map, then sorts them and writes the rows, so no row comes before the gathering
 * has ended.
 */
import type { SupportThread } from '#rules/records/social.ts';
import type { ServerContext } from '../context.ts';
import { isOnline, personRecord } from '../players/account.ts';
import { supportAccount } from '../social/support.ts';
import { type Thread, unseenBy } from '../store/social.ts';
import { type Rows, writeRow } from './polledList.ts';

/**
 * Conversations with the support account, the latest first: all unread ones, and the latest `most` of the others. Those
 * with the welcome alone, which nearly every player has, only on request.
 */
export function createSupportRows(context: ServerContext, hasWelcomes: boolean, most = 5000) {
  const { threads, users } = context.store;
  return function* (): Rows {
    const supportId = supportAccount(context).id;
    // Keyed by thread id, as an unread thread can come up again in a later part and would
    // otherwise give two rows.
    const found = new Map<string, Thread>();
    const parts = [
      { threads: threads.fromLatest('unseen', supportId), most: Number.POSITIVE_INFINITY },
      { threads: threads.fromLatest('list', 'written'), most },
      { threads: hasWelcomes ? threads.fromLatest('list', 'welcomed') : [], most },
    ];
    for (const part of parts) {
      // Starts anew for each part, so written and welcomed threads have a limit of `most` each;
      // for unread ones it is infinite.
      let count = 0;
      for (const thread of part.threads) {
        count += 1;
        if (count > part.most) break;
        found.set(thread.id, thread);
        yield null;
      }
    }
    // Each part has its own order, so the merged threads need sorting. ISO texts compare by time
    // as plain strings.
    const sorted = [...found.values()].sort((a, b) => (a.last.createdAt < b.last.createdAt ? 1 : -1));
    for (const thread of sorted) {
      const { last, support, userIds } = thread;
      // The other one of the two, whichever place the support account has.
      const user = users.get(userIds[0] === supportId ? userIds[1] : userIds[0]);
      if (!user) continue;
      const row: SupportThread = {
        user: { isOnline: isOnline(context, user), lastSeenAt: user.lastSeenAt, ...personRecord(user) },
        lastMessage: { message: last.message },
        unreadCount: unseenBy(thread, supportId),
        hasOnlyWelcomeMessage: support === 'welcomed',
      };
      yield writeRow(row);
    }
  };
}
