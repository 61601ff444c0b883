import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { unseenKey } from '../store/social.ts';
import { pushMessage } from './directChat.ts';

/** The phone gets the messages itself when it reconnects within this time. */
const returnMs = 10_000;

/**
 * Call it when a user's last socket has closed. A phone that was put away counts as connected until its heartbeat is
 * missed, so nothing was pushed since `heardAt`, the time of its last sign of life.
 */
export function pushMissedMessages(context: ServerContext, userId: UserId, heardAt: number) {
  const { alarms, now, presence, store } = context;
  const leftAt = now();
  alarms.set(`missed:${userId}`, leftAt + returnMs, () => {
    if (presence.isConnected(userId) || store.pushSubscriptions.count('user', userId) === 0) return;
    for (const { userIds } of store.threads.find('unseen', userId)) {
      const authorId = userIds[0] === userId ? userIds[1] : userIds[0];
      // One notification for each author shows his newest message. What came later has been pushed already.
      const newest = store.directMessages.last('unseen', unseenKey(userId, authorId));
      const sentAt = newest ? Date.parse(newest.createdAt) : 0;
      if (newest && sentAt >= heardAt && sentAt < leftAt) pushMessage(context, newest);
    }
  });
}
