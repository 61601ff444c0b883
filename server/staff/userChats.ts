import type { ModeratedDirectMessage, ModeratedPage, UserChatPair } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import { pageBefore } from '../social/messagePages.ts';
import { supportAccount } from '../social/support.ts';
import type { User } from '../store/accounts.ts';
import type { StoredDirectMessage } from '../store/social.ts';
import { createRowWriter, type Rows } from './polledList.ts';

interface Chat {
  users: readonly [Readonly<User>, Readonly<User>];
  last: Readonly<StoredDirectMessage>;
  unseenCount: number;
}

/** Every two users who have written to each other, the latest message first; without support. */
export function createUserChatRows(context: ServerContext) {
  const { directMessages, users } = context.store;
  const writeRow = createRowWriter();
  return function* (): Rows {
    const supportId = supportAccount(context).id;
    /** By pair, which may come twice when the records change meanwhile. */
    const found = new Map<string, Chat>();
    for (const [pair, messages] of directMessages.groups('pair')) {
      yield null;
      const [userA, userB] = pair.split(':').map((id) => users.get(id));
      const last = directMessages.last('pair', pair);
      if (!userA || !userB || !last || pair.includes(supportId)) continue;
      let unseenCount = 0;
      for (const { adminSeen } of messages) if (!adminSeen) unseenCount += 1;
      found.set(pair, { users: [userA, userB], last, unseenCount });
    }
    const chats = [...found.values()].sort((a, b) => (a.last.createdAt < b.last.createdAt ? 1 : -1));
    for (const {
      last,
      unseenCount,
      users: [userA, userB],
    } of chats) {
      yield writeRow(
        [last, userA, userB, unseenCount],
        (): UserChatPair => ({
          userA: personRecord(userA),
          userB: personRecord(userB),
          unseenCount,
          lastMessage: last.message,
          lastMessageAt: last.createdAt,
        }),
      );
    }
  };
}

export function readUserChat(
  { store }: ServerContext,
  pair: string,
  limit: number,
  cursor: number,
): ModeratedPage<ModeratedDirectMessage> {
  const { hasMore, messages } = pageBefore(store.directMessages.find('pair', pair), limit, cursor);
  return {
    hasMore,
    messages: messages.map(({ adminSeen = false, createdAt, id, message, senderId }) => {
      const sender = store.users.get(senderId);
      return {
        id,
        senderId,
        senderUserId: sender?.userId ?? '',
        senderName: sender?.fullName ?? null,
        senderAvatarUrl: sender?.avatarUrl ?? null,
        message,
        createdAt,
        adminSeen,
      };
    }),
  };
}

export function markUserChatSeen({ store }: ServerContext, pair: string) {
  store.change(() => {
    for (const message of store.directMessages.find('pair', pair)) {
      if (!message.adminSeen) store.directMessages.put({ ...message, adminSeen: true });
    }
  });
}
