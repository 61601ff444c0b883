/*
 * Renders a slice of one day's messages and swaps it for an empty box while it is far from view,
 * which keeps the number of elements in a long thread low. The callback given to the watcher
 * drives the swap.
 */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import type { DirectMessage } from '#rules/records/social.ts';
import { MessageBubble } from '../messages/MessageBubble.tsx';
import { type Conversation, canShare, isOwnMessage, startReply } from './conversation.ts';
import type { WatchNearbyPart } from './nearbyParts.ts';

interface MessageRowProps {
  conversation: Conversation;
  message: DirectMessage;
  /**
   * At the edge of a part the neighbours previous and next are asked, so a group of one sender can
   * run across parts, but not across days.
   */
  isFirstInGroup: boolean;
  isLastInGroup: boolean;
  replyAuthorLabel: string | undefined;
}

/**
 * Skipped by memo while the message object, the conversation, the group flags and the label stay
 * the same.
 */
const MessageRow = memo(function MessageRow({ conversation, message, ...place }: MessageRowProps) {
  const isMine = isOwnMessage(conversation, message);
  return (
    <MessageBubble
      {...place}
      isMine={isMine}
      message={message.message}
      createdAt={message.createdAt}
      isSeen={message.isSeen}
      agentName={message.agentName}
      showTail={place.isLastInGroup}
      onReply={() => startReply(conversation, message)}
      onLongPress={
        isMine || canShare(conversation, message)
          ? () => conversation.store.setState({ selected: message })
          : undefined
      }
    />
  );
});

interface MessagePartProps {
  conversation: Conversation;
  messages: readonly DirectMessage[];
  /** The message before the first one, on the same day. */
  previous: DirectMessage | undefined;
  /** The message after the last one, on the same day. */
  next: DirectMessage | undefined;
  labelOf: (message: DirectMessage) => string | undefined;
  watch: WatchNearbyPart;
}

/** A few consecutive messages. Far from the visible area they give way to an empty box of their height. */
export function MessagePart({ conversation, messages, previous, next, labelOf, watch }: MessagePartProps) {
  const part = useRef<HTMLDivElement>(null);
  // Null draws the messages; a number is the height of the box in pixels.
  const [emptyHeight, setEmptyHeight] = useState<number | null>(null);
  useLayoutEffect(() => {
    if (!part.current) return;
    // On leaving, the height is taken while the messages are still drawn, so the box fills the
    // same room and the scroll length does not jump.
    return watch(part.current, ({ boundingClientRect, isIntersecting }) =>
      setEmptyHeight(isIntersecting ? null : boundingClientRect.height),
    );
  }, [watch]);

  // Both branches return a div in the same position, so React keeps the DOM element and the
  // watcher goes on observing it. Another tag or a key here would replace the element, but the
  // effect would not run again for the new one.
  if (emptyHeight !== null)
    return <div ref={part} className="message-part" style={{ height: emptyHeight }} />;
  return (
    <div ref={part} className="message-part">
      {messages.map((message, index) => (
        <MessageRow
          key={message.id}
          conversation={conversation}
          message={message}
          isFirstInGroup={(messages[index - 1] ?? previous)?.senderId !== message.senderId}
          isLastInGroup={(messages[index + 1] ?? next)?.senderId !== message.senderId}
          replyAuthorLabel={labelOf(message)}
        />
      ))}
    </div>
  );
}
