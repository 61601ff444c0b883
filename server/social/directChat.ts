import { randomUUID } from 'node:crypto';
import type { UserId } from '#rules/records/ids.ts';
import type { DirectChatThread, DirectMessage } from '#rules/records/social.ts';
import { isStaffRole, uneditableMessageNotice } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { Identity } from '../auth/sessions.ts';
import type { ServerContext } from '../context.ts';
import { isSupport, partnerRecord, userOrRefuse } from '../players/account.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import { pairKey, type StoredDirectMessage, unseenBy } from '../store/social.ts';
import { markSeen, putMessages, readPage } from './directMessages.ts';
import { eraseDirectMessages } from './eraseMessages.ts';
import { nextMessageTime, readCursor } from './messagePages.ts';
import { describeMessage, isWritten, readMessageText } from './messageText.ts';
import { publicMessage } from './publicMessage.ts';
import { pushToUser } from './push.ts';
import { supportAccount } from './support.ts';

/** A pair of users who may write to each other; `self` is the support account when staff write for it. */
export interface Conversation {
  self: Readonly<User>;
  friend: Readonly<User>;
  /** Name of the staff member who answers for support; null otherwise. */
  agentName: string | null;
}

export function openConversation(
  context: ServerContext,
  { session, user }: Identity,
  friendId: UserId,
  asSupport: boolean,
): Conversation {
  const { store } = context;
  if (asSupport) {
    if (session.kind !== 'player' || !isStaffRole(user.role)) throw new Refusal('Forbidden', 403);
    refuseDuringTimeout(user, context.now());
  }
  const self = asSupport ? supportAccount(context) : user;
  const friend = store.users.get(friendId);
  const mayTalk =
    friend && (isSupport(self) || isSupport(friend) || store.friendships.get(pairKey(self.id, friendId)));
  if (!friend || !mayTalk || friend.id === self.id) throw new Refusal('Friend not found', 404);
  return { self, friend, agentName: asSupport ? user.agentName || user.fullName : null };
}

const pairOf = ({ friend, self }: Conversation) => pairKey(self.id, friend.id);

type MessageEvent = `direct-chat:${'new-message' | 'message-updated' | 'message-deleted'}`;

/** Sends the event to both users and, if one of them is support, to all staff. */
function tellBoth(context: ServerContext, event: MessageEvent, message: Readonly<DirectMessage>) {
  const { senderId, receiverId } = message;
  const supportId = supportAccount(context).id;
  for (const id of [senderId, receiverId]) {
    if (id === supportId) context.tellStaff(event, message);
    else context.tellUser(id, event, message);
  }
}

/** `text` must have been checked, or be the server's own. */
export function postMessage(
  context: ServerContext,
  conversation: Conversation,
  message: string,
  id: string = randomUUID(),
): DirectMessage {
  const { agentName, friend, self } = conversation;
  const last = context.store.threads.get(pairOf(conversation))?.last;
  const posted = {
    id,
    senderId: self.id,
    receiverId: friend.id,
    message,
    isSeen: false,
    createdAt: nextMessageTime(last, context.now()),
    agentName,
  };
  putMessages(context.store, [posted]);
  return posted;
}

export function pushMessage(context: ServerContext, { message, receiverId, senderId }: DirectMessage) {
  pushToUser(context, receiverId, {
    type: 'direct-message',
    title: userOrRefuse(context.store, senderId).fullName,
    body: describeMessage(message),
    friendId: senderId,
    tag: `dm:${senderId}`,
  });
}

export function announceMessage(context: ServerContext, message: DirectMessage) {
  tellBoth(context, socketEvents.directChatNewMessage, message);
  pushMessage(context, message);
}

function ownMessage(context: ServerContext, { friend, self }: Conversation, messageId: string) {
  const message = context.store.directMessages.get(messageId);
  if (message?.senderId !== self.id || message.receiverId !== friend.id)
    throw new Refusal('Message not found', 404);
  return message;
}

/** Reads a text in which the user may answer another message of the conversation. */
function readText({ store }: ServerContext, conversation: Conversation, text: unknown) {
  const pair = pairOf(conversation);
  return readMessageText(text, (id) => {
    const answered = store.directMessages.get(id);
    return answered && pairKey(answered.senderId, answered.receiverId) === pair
      ? answered.message
      : undefined;
  });
}

/** An answer of support's puts it back into the list of a player who has removed it. */
function showSupport({ store, tellUser }: ServerContext, { friend, self }: Conversation) {
  const player = store.users.get(friend.id);
  if (!isSupport(self) || !player?.hidesSupport) return;
  store.users.put({ ...player, hidesSupport: false });
  tellUser(player.id, socketEvents.socialFriendsUpdated, {});
}

/** A phone that got no answer sends the message again with the same id. */
export function sendMessage(
  context: ServerContext,
  conversation: Conversation,
  text: unknown,
  id?: string,
): DirectMessage {
  if (id && context.store.directMessages.get(id)) return publicMessage(ownMessage(context, conversation, id));
  const message = postMessage(context, conversation, readText(context, conversation, text), id);
  showSupport(context, conversation);
  announceMessage(context, message);
  return message;
}

export function editMessage(
  context: ServerContext,
  conversation: Conversation,
  messageId: string,
  text: unknown,
) {
  const message = ownMessage(context, conversation, messageId);
  const changed = readText(context, conversation, text);
  if (!isWritten(message.message) || !isWritten(changed)) {
    throw new Refusal(uneditableMessageNotice);
  }
  const edited: StoredDirectMessage = { ...message, message: changed, adminSeen: false };
  putMessages(context.store, [edited]);
  tellBoth(context, socketEvents.directChatMessageUpdated, publicMessage(edited));
  return publicMessage(edited);
}

export async function deleteMessage(context: ServerContext, conversation: Conversation, messageId: string) {
  // A client that has lost the answer asks again.
  if (!context.store.directMessages.get(messageId)) return { id: messageId };
  const message = ownMessage(context, conversation, messageId);
  const erasing = eraseDirectMessages(context, [message]);
  tellBoth(context, socketEvents.directChatMessageDeleted, publicMessage(message));
  await erasing;
  return { id: messageId };
}

async function seeAll(context: ServerContext, conversation: Conversation) {
  const { friend, self } = conversation;
  const { store } = context;
  const thread = store.threads.get(pairOf(conversation));
  if (!thread || unseenBy(thread, self.id) === 0) return;
  await markSeen(store, self.id, friend.id);
  // Message times can be ahead of the clock; the newest message must count as seen.
  const seenAt = new Date(Math.max(context.now(), Date.parse(thread.last.createdAt))).toISOString();
  context.tellUser(friend.id, socketEvents.directChatMessagesSeen, { friendId: self.id, seenAt });
}

/** The newest messages, or those before a given time. Reading the newest marks them as seen. */
export async function readThread(
  context: ServerContext,
  conversation: Conversation,
  limit: number,
  before?: string,
): Promise<DirectChatThread> {
  const cursor = readCursor(before);
  if (before === undefined) await seeAll(context, conversation);
  const { hasMore, messages } = readPage(context.store, pairOf(conversation), limit, cursor);
  return {
    friend: partnerRecord(context, conversation.friend),
    messages: messages.map(publicMessage),
    hasMore,
  };
}
