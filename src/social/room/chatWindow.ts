import type { RoomChatMessage } from '#rules/records/social.ts';
import { keepLastMessages, mergeChatMessages } from '../messages/messageList.ts';

export const roomChatPageSize = 20;
export const roomChatMessageLimit = 40;

/** The newest messages of a room, oldest first. */
export interface ChatWindow {
  messages: RoomChatMessage[];
  /** The server has messages before the first one. */
  hasMore: boolean;
}

export const emptyWindow: ChatWindow = { messages: [], hasMore: false };

const timeOf = ({ createdAt }: RoomChatMessage) => Date.parse(createdAt);

function merge({ hasMore, messages }: ChatWindow, incoming: RoomChatMessage[]): ChatWindow {
  const merged = mergeChatMessages(messages, incoming);
  return {
    messages: keepLastMessages(merged, roomChatMessageLimit),
    hasMore: hasMore || merged.length > roomChatMessageLimit,
  };
}

export const addMessage = (window: ChatWindow, message: RoomChatMessage) => merge(window, [message]);

/** A changed message from before the window stays out of it: the messages between them would be missing. */
export function replaceMessage(window: ChatWindow, message: RoomChatMessage): ChatWindow {
  const [first] = window.messages;
  const isBefore = first !== undefined && timeOf(message) < timeOf(first);
  return isBefore && window.hasMore ? window : merge(window, [message]);
}

export const dropMessage = ({ hasMore, messages }: ChatWindow, id: string): ChatWindow => ({
  hasMore,
  messages: messages.filter((message) => message.id !== id),
});

/** Whether a page from the server is the awaited older one, and not the newest, which the server also sends unasked. */
export function isOlderPage({ messages }: ChatWindow, page: RoomChatMessage[], isAwaited: boolean): boolean {
  const [first, last] = [messages[0], page.at(-1)];
  return last && first ? timeOf(last) < timeOf(first) : isAwaited && first !== undefined;
}

export const addOlderPage = (window: ChatWindow, page: ChatWindow) =>
  merge({ messages: window.messages, hasMore: page.hasMore }, page.messages);

/**
 * The newest page replaces everything in its time, so that messages deleted during a lost connection disappear. Older
 * ones are kept only when the page continues them without a gap.
 */
export function takeNewestPage(window: ChatWindow, page: ChatWindow): ChatWindow {
  const ids = new Set(page.messages.map(({ id }) => id));
  const isContinued = page.hasMore && window.messages.some(({ id }) => ids.has(id));
  const [first] = page.messages;
  const older = isContinued && first ? window.messages.filter((held) => timeOf(held) < timeOf(first)) : [];
  return merge({ messages: older, hasMore: older.length > 0 ? window.hasMore : page.hasMore }, page.messages);
}
