/*
 * Draws the loaded messages of a room, divided into days and, within a day, into runs by the same
 * author. The messages come from the chat's store, and the scroll hook gets the same array along
 * with the refs of the box and its content. Bubbles write back to the store: a reply sets the
 * draft, and a long press sets the chosen message, which opens the actions elsewhere.
 */
import { Fragment, type ReactNode } from 'react';
import { useStore } from 'zustand';
import { parseChatReply } from '#rules/chatMarkup.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { formatChatDayLabel } from '#ui/text/dates.ts';
import type { ListScroll } from '../messages/listScroll.ts';
import { MessageBubble } from '../messages/MessageBubble.tsx';
import { groupMessagesByDate } from '../messages/messageList.ts';
import { useLoadOlderOnScroll } from '../messages/useLoadOlderOnScroll.ts';
import { getAuthorName, getReplyAuthorLabel } from './authors.ts';
import { type RoomChat, startReply } from './roomChat.ts';

interface MessageListProps {
  chat: RoomChat;
  scroll: ListScroll;
  currentUserId: UserId;
  /** A banned user cannot reply. */
  isBanned: boolean;
  /** Drawn above few messages. */
  freeSpace: ReactNode;
}

export function MessageList({ chat, scroll, currentUserId, isBanned, freeSpace }: MessageListProps) {
  // Selects just the array, so typing, which changes other fields of the store, does not redraw
  // the list through this subscription.
  const messages = useStore(chat.store, ({ window }) => window.messages);
  const isLoadingOlder = useStore(chat.store, (state) => state.isLoadingOlder);
  const { box, content } = useLoadOlderOnScroll<HTMLDivElement>(scroll, messages);

  // Used directly as the callback of `map`, whose third argument is the array of that day.
  // Neighbours are therefore looked up within the day, and a run ends with it.
  const drawMessage = (message: RoomChatMessage, index: number, day: RoomChatMessage[]) => {
    const isMine = message.userUuid === currentUserId;
    // For the authors A, A, B this gives true, false, true. At index 0 there is no neighbour, and
    // undefined differs from the author, so a run begins.
    const isFirst = day[index - 1]?.userUuid !== message.userUuid;
    // For A, A, B this gives false, true, true; the tail is drawn at the end of a run.
    const isLast = day[index + 1]?.userUuid !== message.userUuid;
    // Parsed here only for the id of the quoted message, which is then searched in all loaded
    // messages and not just in this day.
    const reply = parseChatReply(message.message);
    return (
      <Fragment key={message.id}>
        {isFirst && !isMine && (
          <p dir="auto" className="room-chat-author">
            {getAuthorName(message)}
          </p>
        )}
        <MessageBubble
          isMine={isMine}
          message={message.message}
          createdAt={message.createdAt}
          isSeen={false}
          showTail={isLast}
          isFirstInGroup={isFirst}
          isLastInGroup={isLast}
          onReply={isBanned ? undefined : () => startReply(chat, message)}
          onLongPress={() => chat.store.setState({ chosen: message })}
          replyAuthorLabel={reply ? getReplyAuthorLabel(messages, reply.replyToId, currentUserId) : undefined}
        />
      </Fragment>
    );
  };

  return (
    <div ref={box} className="room-chat-list">
      {isLoadingOlder && (
        <p role="status" className="room-chat-notice">
          در حال بارگذاری پیام‌های قبلی...
        </p>
      )}
      {freeSpace}
      <div ref={content} className="room-chat-messages">
        {messages.length === 0 && <p className="room-chat-empty">هیچ پیامی ارسال نشده</p>}
        {groupMessagesByDate(messages).map((day) => (
          <section key={day.dateKey}>
            <p className="room-chat-day">
              {day.messages[0] && formatChatDayLabel(day.messages[0].createdAt)}
            </p>
            {day.messages.map(drawMessage)}
          </section>
        ))}
      </div>
    </div>
  );
}
