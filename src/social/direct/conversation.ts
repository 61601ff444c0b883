import type { QueryClient } from '@tanstack/react-query';
import type { RefObject } from 'react';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { getMessagePreview } from '#core/chatMarkup.ts';
import type { ThreadPlace } from '#people/chats/cachedThread.ts';
import { getMessageBody, parseItemGift } from '#rules/chatMarkup.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { DirectMessage } from '#rules/records/social.ts';
import type { UserRole } from '#rules/records/user.ts';

/** The message that the next one answers. */
export interface ChatReplyTarget {
  id: string;
  preview: string;
  isMine: boolean;
}

export interface ChosenFile {
  kind: 'image' | 'video' | 'voice' | 'music';
  file: Blob;
  /** Of music only. */
  fileName?: string;
}

export interface PendingChatUpload extends ChosenFile {
  /** 0 to 100. */
  progress: number;
}

/** A file that the connection has kept from being sent. */
export interface UnsentFile extends ChosenFile {
  key: string;
  sendAgain: () => void;
}

interface ConversationState {
  /** Text in the composer. */
  draft: string;
  reply: ChatReplyTarget | null;
  edited: DirectMessage | null;
  /** Message whose actions are shown. */
  selected: DirectMessage | null;
  /** Body that is being offered to other friends. */
  shared: string | null;
  upload: PendingChatUpload | null;
  unsentFiles: UnsentFile[];
  /** What could not be sent, or was sent without an answer. Sending it again must not double it. */
  unsent: { text: string; id: string | undefined } | null;
  /** A new or an edited message is on its way. */
  isSending: boolean;
  isDeleting: boolean;
  isLoadingOlder: boolean;
}

/** One open conversation. A late answer changes only the conversation that asked for it. */
export interface Conversation extends ThreadPlace {
  token: string;
  /** UUID of the signed-in user. */
  userId: UserId;
  cache: QueryClient;
  store: StoreApi<ConversationState>;
  /** The scrolling list of messages. */
  list: RefObject<HTMLElement | null>;
  /** The composer's text field. */
  field: RefObject<HTMLTextAreaElement | null>;
}

export function createConversation(
  place: Pick<Conversation, 'friendId' | 'asSupport' | 'token' | 'userId' | 'cache'>,
): Conversation {
  const store = createStore<ConversationState>()(() => ({
    draft: '',
    reply: null,
    edited: null,
    selected: null,
    shared: null,
    upload: null,
    unsentFiles: [],
    unsent: null,
    isSending: false,
    isDeleting: false,
    isLoadingOlder: false,
  }));
  return { ...place, store, list: { current: null }, field: { current: null } };
}

/** Whether the message belongs to the side of the person at this screen: the user, or the support account. */
export const isOwnMessage = ({ asSupport, friendId, userId }: Conversation, message: DirectMessage) =>
  asSupport ? message.receiverId === friendId : message.senderId === userId;

/** Gifts stay with their receiver: forwarded, the card would name a giver who has given nothing. */
export const canShare = ({ asSupport }: Conversation, { message }: DirectMessage) =>
  !asSupport && !parseItemGift(getMessageBody(message));

const panelPaths = ['/panel', '/observer-panel'];

/** Path of the page that the back button leads to. */
export function backPathOf(query: URLSearchParams, role: UserRole | undefined): string {
  const from = query.get('from');
  if (from && panelPaths.includes(from)) return from;
  if (query.get('asSupport') !== '1') return '/chat';
  return role === 'observer' ? '/observer-panel' : '/panel';
}

function focusField({ field }: Conversation) {
  requestAnimationFrame(() => field.current?.focus());
}

export function startReply(conversation: Conversation, message: DirectMessage) {
  const { edited } = conversation.store.getState();
  conversation.store.setState({
    reply: {
      id: message.id,
      preview: getMessagePreview(message.message),
      isMine: isOwnMessage(conversation, message),
    },
    ...(edited && { edited: null, draft: '' }),
  });
  focusField(conversation);
}

export function startEdit(conversation: Conversation, message: DirectMessage, body: string) {
  conversation.store.setState({ selected: null, reply: null, edited: message, draft: body });
  focusField(conversation);
}

/** After a change by hand, even an equal text is another message. */
export const writeDraft = ({ store }: Conversation, draft: string) => store.setState({ draft, unsent: null });

export const cancelEdit = ({ store }: Conversation) => store.setState({ edited: null, draft: '' });

/** A long way is not animated, because it would show only blurred lines. */
const longestSlide = 2000;

export function scrollToEnd({ list }: Conversation, isSmooth = true) {
  requestAnimationFrame(() => {
    if (!list.current) return;
    // The list is laid out from its end, where the offset is 0.
    const isNear = -list.current.scrollTop < longestSlide;
    list.current.scrollTo({ top: 0, behavior: isSmooth && isNear ? 'smooth' : 'instant' });
  });
}
