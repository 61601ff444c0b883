/*
 * Shows the messages of a conversation in a scrolling box that loads older pages as staff scroll.
 * The caller supplies the paging state and a function that maps its own message type to what a row
 * displays, so one view serves different kinds of chat. Notices stand in for the rows during the
 * first load and when there are no messages.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { UserId } from '#rules/records/ids.ts';
import { createListScroll } from '#social/messages/listScroll.ts';
import { useLoadOlderOnScroll } from '#social/messages/useLoadOlderOnScroll.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { formatChatTime } from './chatTimes.ts';
import type { useMessagePages } from './useMessagePages.ts';

interface ShownMessage {
  /** UUID of the author. */
  authorId: UserId;
  name: string;
  avatarUrl: string | null;
  message: string;
  /** Beside the name. */
  mark?: ReactNode;
  /**
   * Gives the row a light blue background.
   */
  isHighlighted?: boolean;
}

/**
 * Messages of any shape fit as long as they have an id, used as the row key, and a createdAt for
 * the time shown.
 */
interface ModeratedMessagesProps<Message extends { id: string; createdAt: string }> {
  pages: ReturnType<typeof useMessagePages<Message>>;
  emptyText: string;
  show: (message: Message) => ShownMessage;
}

/** A conversation as staff read it. */
export function ModeratedMessages<Message extends { id: string; createdAt: string }>(
  props: ModeratedMessagesProps<Message>,
) {
  // An error does not replace the rows: messages that were already loaded stay readable below the
  // notice.
  const { error, loading, messages } = props.pages;
  return (
    <>
      {error && <ErrorNotice text={error} />}
      {loading === 'first' ? (
        <ListNotice text="در حال بارگذاری پیام‌ها..." />
      ) : messages.length === 0 ? (
        <ListNotice text={props.emptyText} />
      ) : (
        <MessageRows {...props} />
      )}
    </>
  );
}

/**
 * Separate from the parent so that its hooks start when there are rows to scroll, not during the
 * first load.
 */
function MessageRows<Message extends { id: string; createdAt: string }>({
  pages: { loading, loadOlder, messages },
  show,
}: ModeratedMessagesProps<Message>) {
  // The scroll object below is created once and keeps its first callback. Going through this ref
  // lets it reach the newest loadOlder instead of the one from the first render.
  const latestLoad = useRef(loadOlder);
  // Has no dependency list, so it runs after each render of this component, before the browser
  // paints and a scroll can ask for more.
  useLayoutEffect(() => {
    latestLoad.current = loadOlder;
  });
  // The initializer function runs on mount alone, so scroll state survives re-renders.
  const [scroll] = useState(() => createListScroll(() => void latestLoad.current()));
  const { box, content } = useLoadOlderOnScroll<HTMLUListElement>(scroll, messages);
  // A flex child needs min-h-0 to shrink and scroll. Browser scroll anchoring is turned off so
  // that it does not move the position by itself when older rows appear above. The list is at
  // least as high as the box and aligned to its end, so a few messages sit at the bottom.
  return (
    <div
      ref={box}
      // Not higher than a page of short messages, or there would be nothing to scroll for the next one.
      className="max-h-[900px] min-h-0 flex-1 overflow-y-auto overscroll-contain rounded-xl bg-white [overflow-anchor:none]"
    >
      {loading === 'older' && (
        <p role="status" className="p-2 text-center text-xs font-bold text-ink/70">
          در حال بارگذاری پیام‌های قبلی...
        </p>
      )}
      <ul ref={content} className="flex min-h-full flex-col justify-end">
        {messages.map((message) => (
          <MessageRow key={message.id} createdAt={message.createdAt} {...show(message)} />
        ))}
      </ul>
    </div>
  );
}

/**
 * The name is isolated and the text picks its own direction, so Persian and Latin content do not
 * reorder each other. Line breaks in a message are kept.
 */
function MessageRow(props: ShownMessage & { createdAt: string }) {
  const { authorId, name, avatarUrl, message, mark, isHighlighted, createdAt } = props;
  return (
    <li
      className={joinClasses(
        'flex gap-2 border-b border-ink/8 p-2 last:border-0',
        isHighlighted && 'bg-[#eef4ff]',
      )}
    >
      <UserAvatar size="sm" avatarUrl={avatarUrl} userId={authorId} alt={name} />
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-1.5">
          <bdi className="truncate text-sm font-bold">{name}</bdi>
          {mark}
          <time className="ms-auto shrink-0 text-xs font-bold text-ink/70">{formatChatTime(createdAt)}</time>
        </p>
        <p dir="auto" className="text-right text-sm leading-6 break-words whitespace-pre-wrap">
          {getMessageDisplayText(message)}
        </p>
      </div>
    </li>
  );
}
