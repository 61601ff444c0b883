import type { Socket } from 'socket.io-client';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { getSocket } from '#core/channel.ts';
import { listenToMessages, sendMessage } from '#core/channelMessages.ts';
import { getMessagePreview, isPlainTextMessage } from '#core/chatMarkup.ts';
import { createId } from '#core/messages/createId.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { openRoomChannel, type RoomVisitor } from '#core/roomChannel.ts';
import type { ClientMessages } from '#rules/channel/messages.ts';
import { encodeChatReply, getMessageBody } from '#rules/chatMarkup.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { uneditableMessageNotice } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import {
  addMessage,
  addOlderPage,
  type ChatWindow,
  dropMessage,
  emptyWindow,
  isOlderPage,
  replaceMessage,
  roomChatMessageLimit,
  roomChatPageSize,
  takeNewestPage,
} from './chatWindow.ts';

interface RoomChatState {
  window: ChatWindow;
  isLoadingOlder: boolean;
  /** Typed text. */
  text: string;
  /** The message that the typed text answers or replaces. */
  draft: { kind: 'reply' | 'edit'; message: RoomChatMessage } | null;
  /** The message whose actions are shown. */
  chosen: RoomChatMessage | null;
  /** The chosen message is being deleted. */
  isDeleting: boolean;
}

export interface RoomChat extends Pick<RoomVisitor, 'roomId' | 'token'> {
  store: StoreApi<RoomChatState>;
}

export const createRoomChatStore = () =>
  createStore<RoomChatState>()(() => ({
    window: emptyWindow,
    isLoadingOlder: false,
    text: '',
    draft: null,
    chosen: null,
    isDeleting: false,
  }));

interface RoomChatNews {
  /** A message is new or was changed. */
  onMessage: (message: RoomChatMessage) => void;
  /** Called before the newest page is shown. */
  onNewestPage: () => void;
}

/** Listens to the room's chat and requests its newest messages. Returns a function that ends it. */
export function followRoomChat(
  { roomId, store, token }: RoomChat,
  { onMessage, onNewestPage }: RoomChatNews,
) {
  const channel = openRoomChannel({ roomId, token });

  channel.listen(socketEvents.chatHistory, (page) => {
    const { isLoadingOlder, window } = store.getState();
    if (isOlderPage(window, page.messages, isLoadingOlder)) {
      store.setState({ window: addOlderPage(window, page), isLoadingOlder: false });
      return;
    }
    onNewestPage();
    store.setState({ window: takeNewestPage(window, page), isLoadingOlder: false });
  });

  channel.listen(socketEvents.chatNewMessage, (message) => {
    store.setState(({ window }) => ({ window: addMessage(window, message) }));
    onMessage(message);
  });

  channel.listen(socketEvents.chatMessageUpdated, (message) => {
    store.setState(({ draft, window }) => ({
      window: replaceMessage(window, message),
      draft: draft?.kind === 'edit' && draft.message.id === message.id ? null : draft,
    }));
    onMessage(message);
  });

  channel.listen(socketEvents.chatMessageDeleted, ({ id }) => {
    store.setState(({ chosen, draft, text, window }) => ({
      window: dropMessage(window, id),
      draft: draft?.message.id === id ? null : draft,
      text: draft?.kind === 'edit' && draft.message.id === id ? '' : text,
      chosen: chosen?.id === id ? null : chosen,
      isDeleting: false,
    }));
  });

  channel.listen(socketEvents.chatCleared, () => {
    store.setState(({ draft, text }) => ({
      window: emptyWindow,
      draft: null,
      text: draft?.kind === 'edit' ? '' : text,
      chosen: null,
      isDeleting: false,
    }));
  });

  const socket = getSocket(token);
  const stopErrors = listenToMessages(socket, socketEvents.chatError, ({ message }) => {
    store.setState({ isLoadingOlder: false, isDeleting: false });
    showToast(message);
  });

  sendMessage(socket, socketEvents.chatHistoryRequest, { roomId, limit: roomChatPageSize });
  return () => {
    stopErrors();
    channel.close();
  };
}

/** Does nothing while a page is loading, and once the window is full. */
export function loadOlderMessages({ roomId, store, token }: RoomChat) {
  const { isLoadingOlder, window } = store.getState();
  const [first] = window.messages;
  if (isLoadingOlder || !first || !window.hasMore || window.messages.length >= roomChatMessageLimit) return;
  store.setState({ isLoadingOlder: true });
  const page = { roomId, before: first.createdAt, limit: roomChatPageSize };
  sendMessage(getSocket(token), socketEvents.chatHistoryRequest, page);
}

/**
 * Sends until the server has answered: what a dying connection swallows is sent again by the next one. The server handles
 * a repeated request only once.
 */
async function deliver<Event extends 'chat:send' | 'chat:edit' | 'chat:delete'>(
  socket: Socket,
  event: Event,
  message: ClientMessages[Event],
) {
  for (let isAnswered = false; !isAnswered; ) {
    isAnswered = await socket.emitWithAck<string>(event, message).then(
      () => true,
      () => false,
    );
  }
}

/** Sends the typed text, which appears once the server has sent it back. Returns what was sent, null for nothing. */
export function sendDraft({ roomId, store, token }: RoomChat): 'message' | 'edit' | null {
  const { draft, text: typed } = store.getState();
  const text = typed.trim();
  if (!text) return null;
  const socket = getSocket(token);
  store.setState({ text: '', draft: null });
  if (draft?.kind === 'edit') {
    void deliver(socket, socketEvents.chatEdit, { roomId, messageId: draft.message.id, message: text });
    return 'edit';
  }
  const message = draft
    ? encodeChatReply(draft.message.id, getMessagePreview(draft.message.message), text)
    : text;
  void deliver(socket, socketEvents.chatSend, { roomId, message, messageId: createId() });
  return 'message';
}

export function startReply({ store }: RoomChat, message: RoomChatMessage) {
  store.setState(({ draft, text }) => ({
    draft: { kind: 'reply', message },
    // The text of a message that was being edited is no answer.
    text: draft?.kind === 'edit' ? '' : text,
  }));
}

/** Only text can be edited. */
export function startEdit({ store }: RoomChat, message: RoomChatMessage) {
  store.setState({ chosen: null });
  if (!isPlainTextMessage(message.message)) {
    showToast(uneditableMessageNotice);
    return;
  }
  store.setState({ draft: { kind: 'edit', message }, text: getMessageBody(message.message) });
}

export function cancelDraft({ store }: RoomChat) {
  store.setState(({ draft, text }) => ({ draft: null, text: draft?.kind === 'edit' ? '' : text }));
}

export function deleteChosen({ roomId, store, token }: RoomChat) {
  const { chosen, isDeleting } = store.getState();
  if (!chosen || isDeleting) return;
  store.setState({ isDeleting: true });
  void deliver(getSocket(token), socketEvents.chatDelete, { roomId, messageId: chosen.id });
}
