/*
 * Draws the scrolling list of a conversation: the loaded messages by day and part, then files that
 * were not sent, then the running upload. Older pages are requested in two places, by an upward
 * scroll near the top and by a layout effect for a list too short to scroll. The list element is
 * held in state, because the days need it for measuring and watching, and so render only once it
 * exists.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { LoadedThread } from '#people/chats/cachedThread.ts';
import { displayNameOf } from '#people/names.ts';
import { parseChatReply } from '#rules/chatMarkup.ts';
import type { DirectMessage } from '#rules/records/social.ts';
import { formatChatDayLabel } from '#ui/text/dates.ts';
import { type Conversation, isOwnMessage } from './conversation.ts';
import { MessagePart } from './MessagePart.tsx';
import { dropUnsentFile } from './media/sendUpload.ts';
import { UnsentBubble, UploadingBubble } from './media/UploadingBubble.tsx';
import { splitIntoParts } from './messageParts.ts';
import { watchNearbyParts } from './nearbyParts.ts';
import { loadOlderPage } from './thread.ts';
import { useNewMessageMotion } from './useNewMessageMotion.ts';
import { useReadingPlace } from './useReadingPlace.ts';

/** Distance from the top at which older messages are loaded. */
const chatLoadMoreThresholdPx = 80;

/** Names the author of the answered message, as far as it is loaded. */
function useReplyLabels(conversation: Conversation, { friend, messages }: LoadedThread) {
  const friendName = displayNameOf(friend);
  return useMemo(() => {
    // Indexed once per change of the messages, so that naming an author does not search the whole
    // thread for each reply.
    const byId = new Map(messages.map((message) => [message.id, message]));
    return ({ message }: DirectMessage) => {
      // Messages without a leading bracket skip the parser.
      const reply = message.startsWith('[') ? parseChatReply(message) : null;
      if (!reply) return undefined;
      const answered = byId.get(reply.replyToId);
      // The answered message may lie in an older page; the general label turns into a name once
      // that page is loaded.
      if (!answered) return 'پاسخ';
      return isOwnMessage(conversation, answered) ? 'شما' : friendName;
    };
  }, [conversation, messages, friendName]);
}

interface MessageThreadProps {
  conversation: Conversation;
  thread: LoadedThread | undefined;
  isLoading: boolean;
}

export function MessageThread({ conversation, isLoading, thread }: MessageThreadProps) {
  const [list, setList] = useState<HTMLElement | null>(null);
  const { isSending, unsentFiles, upload } = useStore(
    conversation.store,
    useShallow((state) => ({
      isSending: state.isSending,
      unsentFiles: state.unsentFiles,
      upload: state.upload,
    })),
  );
  // Without a thread the length is undefined, not 0, so the invitation does not appear while
  // loading. An upload or an unsent file also counts as content.
  const isEmpty = thread?.messages.length === 0 && !upload && unsentFiles.length === 0;
  const lastTop = useRef(0);
  useReadingPlace(list);

  useEffect(() => {
    // Shares the element with code that has only the conversation object.
    conversation.list.current = list;
  }, [conversation, list]);

  /** Only an upward movement loads older messages. */
  const handleScroll = () => {
    if (!list) return;
    // In a reversed column scrollTop is 0 at the newest message and negative above it: going from
    // -200 to -260 is upward. The margin of 1 px ignores tiny shifts.
    const isUpward = list.scrollTop < lastTop.current - 1;
    lastTop.current = list.scrollTop;
    const overflow = list.scrollHeight - list.clientHeight;
    // The sum is the distance left to the top. With an overflow of 2000 and scrollTop at -1930, 70
    // px remain, which is within the 80 and loads a page.
    if (isUpward && overflow + list.scrollTop <= chatLoadMoreThresholdPx) void loadOlderPage(conversation);
  };

  return (
    // Laid out from its end: older messages above and pictures that load late do not move what is being read.
    <div
      ref={setList}
      className="chat-list flex min-h-0 bg-night/30 flex-1 flex-col-reverse overflow-y-auto overscroll-contain [overflow-anchor:none]"
      onScroll={handleScroll}
    >
      <div className="mx-auto w-full max-w-[40rem] shrink-0 px-1.5 py-2">
        {isLoading && <Note text="در حال بارگذاری گفتگو..." />}
        {isEmpty && <Note text="اولین پیام را برای شروع گفتگو بفرست." />}
        {list && thread && <Days conversation={conversation} thread={thread} list={list} />}
        {unsentFiles.map((file) => (
          <UnsentBubble
            key={file.key}
            file={file}
            isBusy={isSending || upload !== null}
            onDrop={() => dropUnsentFile(conversation, file.key)}
          />
        ))}
        {upload && <UploadingBubble upload={upload} />}
      </div>
    </div>
  );
}

const Note = ({ text }: { text: string }) => (
  <p className="mx-auto my-3 w-fit rounded-full bg-night/70 px-4 py-1.5 text-center text-sm font-bold text-white">
    {text}
  </p>
);

interface DaysProps {
  conversation: Conversation;
  thread: LoadedThread;
  list: HTMLElement;
}

function Days({ conversation, list, thread }: DaysProps) {
  const { hasMore, messages } = thread;
  const isLoadingOlder = useStore(conversation.store, (state) => state.isLoadingOlder);
  // Fixed at mount: older pages change the first message, but splitIntoParts goes on receiving the
  // same origin.
  const [origin] = useState(() => messages[0]?.createdAt ?? '');
  const days = useMemo(() => splitIntoParts(messages, origin), [messages, origin]);
  // One watcher per list element, shared by the parts. It must keep its identity between renders,
  // because a part starts observing anew whenever watch changes.
  const watch = useMemo(() => watchNearbyParts(list), [list]);
  const labelOf = useReplyLabels(conversation, thread);
  useNewMessageMotion(conversation, list, messages);

  // On a tall screen one page leaves nothing to scroll, and older messages could never be reached.
  useLayoutEffect(() => {
    const overflow = list.scrollHeight - list.clientHeight;
    // The end of a load changes isLoadingOlder and runs this again, so short pages follow one
    // another until the overflow exceeds 80 px or hasMore is false. Content of 700 px in a list
    // 900 px high has an overflow of 0 and asks for more.
    if (hasMore && !isLoadingOlder && overflow <= chatLoadMoreThresholdPx) void loadOlderPage(conversation);
  }, [conversation, list, hasMore, isLoadingOlder]);

  return (
    <>
      {isLoadingOlder && <Note text="در حال بارگذاری پیام‌های قبلی..." />}
      {days.map((day) => (
        <section key={day.key}>
          <div className="pointer-events-none sticky top-2 z-10 my-2 text-center">
            <span className="rounded-full bg-night/70 px-3 py-1 text-xs font-bold text-white">
              {formatChatDayLabel(day.time)}
            </span>
          </div>
          {day.parts.map((part) => (
            <MessagePart
              key={part.key}
              conversation={conversation}
              messages={part.messages}
              previous={part.previous}
              next={part.next}
              labelOf={labelOf}
              watch={watch}
            />
          ))}
        </section>
      ))}
    </>
  );
}
