/*
 * Gives staff the chats between players, as a list of pairs and as pages of a single chat. The
 * list has two routes: a search that fits at most `fewUsers` people goes through the chats of each
 * of them, while a wider search or none goes through a common list. Both end in the same loop,
 * which filters, writes and counts. Null yields are passed up from each step, so a long search
 * does not hold up the server.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { ModeratedDirectMessage, ModeratedPage, UserChatPair } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { isSupport, personRecord } from '../players/account.ts';
import { plainDigits } from '../players/phone.ts';
import { readPage } from '../social/directMessages.ts';
import type { Thread } from '../store/social.ts';
import type { Store } from '../store.ts';
import { type Rows, writeRow } from './polledList.ts';

export interface UserChatFilter {
  /** Part of a name or handle of one of the two users; empty for all. */
  search: string;
  /**
   * Goes by `unmoderatedCount`, not by what the two players have read.
   */
  unseenOnly: boolean;
}

/** Chats of more users are found sooner by going through all, as the list ends after the latest of them. */
const fewUsers = 5000;

/**
 * Applied to the search and to the searched text alike, so letter case makes no difference between
 * them.
 */
const searchedForm = (text: string) => plainDigits(text).trim().toLowerCase();

/** Like all generators here, it yields null where the server may turn to other work. */
function* findUsers({ users }: Store, search: string): Generator<null, Set<UserId>> {
  const found = new Set<UserId>();
  for (const user of users.all()) {
    const isFound = searchedForm(`${user.fullName} ${user.userId}`).includes(search);
    if (isFound && !isSupport(user)) found.add(user.id);
    yield null;
  }
  return found;
}

function* findChatsOf({ threads }: Store, userIds: Set<UserId>, unseenOnly: boolean) {
  const found = new Map<string, Thread>();
  for (const userId of userIds) {
    for (const thread of threads.fromLatest('user', userId)) {
      const isFound = !thread.support && (!unseenOnly || thread.unmoderatedCount > 0);
      // A chat between two users who both fit comes up twice; the map keeps it once.
      if (isFound) found.set(thread.id, thread);
      yield null;
    }
  }
  // The chats were gathered user by user, so their order in time is only known once all are there.
  yield* [...found.values()].sort((a, b) => (a.last.createdAt < b.last.createdAt ? 1 : -1));
}

/** The latest `most` chats between players that fit, the latest first. */
export function* userChatRows({ store }: ServerContext, filter: UserChatFilter, most = 5000): Rows {
  const { threads, users } = store;
  const { unseenOnly } = filter;
  const search = searchedForm(filter.search);
  // Null means that there is no search, whereas an empty set means that nobody fits and leads to
  // an empty list.
  const wanted = search === '' ? null : yield* findUsers(store, search);
  const chats =
    wanted && wanted.size <= fewUsers
      ? findChatsOf(store, wanted, unseenOnly)
      : threads.fromLatest('list', unseenOnly ? 'unmoderated' : 'players');
  let count = 0;
  for (const chat of chats) {
    // A null from the search for chats leaves both users undefined, so it is passed on below, as
    // is a chat with a user who is gone.
    const [userA, userB] = chat?.userIds.map((id) => users.get(id)) ?? [];
    // Needed for the common list, where chats of other people come by too. One fitting user of the
    // two is enough.
    const isWanted = chat && (!wanted || chat.userIds.some((id) => wanted.has(id)));
    if (!isWanted || !userA || !userB) {
      yield null;
      continue;
    }
    const row: UserChatPair = {
      userA: personRecord(userA),
      userB: personRecord(userB),
      unseenCount: chat.unmoderatedCount,
      lastMessage: chat.last.message,
      lastMessageAt: chat.last.createdAt,
    };
    yield writeRow(row);
    // Counts written rows only: skipped chats do not use up `most`.
    count += 1;
    if (count === most) return;
  }
}

export function readUserChat(
  { store }: ServerContext,
  pair: string,
  limit: number,
  cursor: number,
): ModeratedPage<ModeratedDirectMessage> {
  const { hasMore, messages } = readPage(store, pair, limit, cursor);
  return {
    hasMore,
    messages: messages.map(({ adminSeen = false, createdAt, id, message, senderId }) => {
      // A message outlives its sender's account here: it is still shown, with an empty handle and
      // no name or picture.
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
