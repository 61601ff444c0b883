import type {
  ModeratedDirectMessage,
  ModeratedPage,
  UserChatPair,
} from '#runtime/rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import { supportAccount } from '../social/support.ts';
import { pairKey } from '../store/social.ts';

/** Every two users who have written to each other, the latest message first; without support. */
export function listUserChats(context: ServerContext): UserChatPair[] {
  const { store } = context;
  const supportId = supportAccount(context).id;
  const pairs = new Map<string, { last: string; lastAt: string; unseen: number }>();
  for (const { adminSeen, createdAt, message, receiverId, senderId } of store.directMessages.all()) {
    if (senderId === supportId || receiverId === supportId) continue;
    const key = pairKey(senderId, receiverId);
    const unseen = (pairs.get(key)?.unseen ?? 0) + (adminSeen ? 0 : 1);
    pairs.set(key, { last: message, lastAt: createdAt, unseen });
  }
  const chats = [...pairs].flatMap(([key, { last, lastAt, unseen }]): UserChatPair[] => {
    const [userA, userB] = key.split(':').map((id) => store.users.get(id));
    if (!userA || !userB) return [];
    return [
      {
        userA: personRecord(userA),
        userB: personRecord(userB),
        unseenCount: unseen,
        lastMessage: last,
        lastMessageAt: lastAt,
      },
    ];
  });
  return chats.sort((a, b) => ((a.lastMessageAt ?? '') < (b.lastMessageAt ?? '') ? 1 : -1));
}

export function readUserChat(
  { store }: ServerContext,
  pair: string,
  limit: number,
  cursor = Number.POSITIVE_INFINITY,
): ModeratedPage<ModeratedDirectMessage> {
  const older = store.directMessages
    .find('pair', pair)
    .filter(({ createdAt }) => Date.parse(createdAt) < cursor);
  return {
    hasMore: older.length > limit,
    messages: older.slice(-limit).map(({ adminSeen = false, createdAt, id, message, senderId }) => {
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
