import type { UserId } from '#rules/records/ids.ts';
import type { SupportThread } from '#rules/records/social.ts';
import type { ServerContext } from '../context.ts';
import { isOnline, personRecord } from '../players/account.ts';
import { supportAccount, welcomeMessage } from '../social/support.ts';
import type { User } from '../store/accounts.ts';
import { pairKey, type StoredDirectMessage, unseenKey } from '../store/social.ts';
import { createRowWriter, type Rows } from './polledList.ts';

interface Thread {
  user: Readonly<User>;
  last: Readonly<StoredDirectMessage>;
  length: number;
}

const isWelcomeOnly = ({ last, length }: Thread) => length === 1 && last.message === welcomeMessage;

/** Every player has a thread, most of them with the welcome alone. */
function findThread({ store }: ServerContext, supportId: UserId, user: Readonly<User>): Thread | null {
  const key = pairKey(supportId, user.id);
  const last = store.directMessages.last('pair', key);
  if (!last || user.id === supportId) return null;
  return { user, last, length: store.directMessages.count('pair', key) };
}

/** Conversations with the support account, the latest first; those with the welcome alone only on request. */
export function createSupportRows(context: ServerContext, hasWelcomes: boolean) {
  const { directMessages, users } = context.store;
  const writeRow = createRowWriter();
  return function* (): Rows {
    const supportId = supportAccount(context).id;
    const threads: Thread[] = [];
    for (const user of [...users.all()]) {
      const thread = findThread(context, supportId, user);
      if (thread && (hasWelcomes || !isWelcomeOnly(thread))) threads.push(thread);
      yield null;
    }
    threads.sort((a, b) => (a.last.createdAt < b.last.createdAt ? 1 : -1));
    for (const thread of threads) {
      const { last, length, user } = thread;
      const unreadCount = directMessages.count('unseen', unseenKey(supportId, user.id));
      const online = isOnline(context, user);
      yield writeRow(
        [last, user, online, unreadCount, length],
        (): SupportThread => ({
          user: { isOnline: online, lastSeenAt: user.lastSeenAt, ...personRecord(user) },
          lastMessage: { message: last.message },
          unreadCount,
          hasOnlyWelcomeMessage: isWelcomeOnly(thread),
        }),
      );
    }
  };
}
