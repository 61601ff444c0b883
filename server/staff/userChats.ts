import type { ModeratedDirectMessage, ModeratedPage, UserChatPair } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import { pageBefore } from '../social/messagePages.ts';
import { supportAccount } from '../social/support.ts';
import type { StoredDirectMessage } from '../store/social.ts';

/** Every two users who have written to each other, the latest message first; without support. */
export function listUserChats(context: ServerContext): UserChatPair[] {
  const { store } = context;
  const supportId = supportAccount(context).id;
  const chats: UserChatPair[] = [];
  for (const [pair, messages] of store.directMessages.groups('pair')) {
    if (pair.includes(supportId)) continue;
    const [userA, userB] = pair.split(':').map((id) => store.users.get(id));
    if (!userA || !userB) continue;
    let last: Readonly<StoredDirectMessage> | undefined;
    let unseenCount = 0;
    for (const message of messages) {
      last = message;
      if (!message.adminSeen) unseenCount += 1;
    }
    chats.push({
      userA: personRecord(userA),
      userB: personRecord(userB),
      unseenCount,
      lastMessage: last?.message ?? null,
      lastMessageAt: last?.createdAt ?? null,
    });
  }
  return chats.sort((a, b) => ((a.lastMessageAt ?? '') < (b.lastMessageAt ?? '') ? 1 : -1));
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
