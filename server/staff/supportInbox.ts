import type { SupportThread } from '#runtime/rules/records/social.ts';
import type { ServerContext } from '../context.ts';
import { isOnline, personRecord } from '../players/account.ts';
import { supportAccount, welcomeMessage } from '../social/support.ts';
import { pairKey, unseenKey } from '../store/social.ts';

/** Conversations with the support account, the latest first. */
export function listSupportThreads(context: ServerContext): SupportThread[] {
  const { directMessages, users } = context.store;
  const support = supportAccount(context).id;
  const found: { time: string; thread: SupportThread }[] = [];
  for (const user of users.all()) {
    const messages = user.id === support ? [] : directMessages.find('pair', pairKey(support, user.id));
    const last = messages.at(-1);
    if (!last) continue;
    const thread = {
      user: { isOnline: isOnline(context, user), lastSeenAt: user.lastSeenAt, ...personRecord(user) },
      lastMessage: { message: last.message },
      unreadCount: directMessages.count('unseen', unseenKey(support, user.id)),
      hasOnlyWelcomeMessage: messages.length === 1 && last.message === welcomeMessage,
    };
    found.push({ time: last.createdAt, thread });
  }
  return found.sort((a, b) => (a.time < b.time ? 1 : -1)).map(({ thread }) => thread);
}
