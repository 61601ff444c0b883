/*
 * Draws one chat message as a row that holds a coloured bubble. The row takes the press callbacks
 * and the swipe state, while the memoised bubble gets only plain values: it splits the markup into
 * an optional quote and a body, then adds the footer, ticks and tail. A press is handed to
 * followMessagePress, which reports the start and end of a swipe through the row's state; the
 * distance moved goes into a CSS variable on the row and never passes through React.
 */
import { memo, useState } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { formatFaTime } from '#ui/text/dates.ts';
import { chatBubbleColors } from './bubbleColors.ts';
import { MessageBody } from './MessageBody.tsx';
import { isolateMentions } from './mentions.ts';
import { readMessage } from './messageContent.ts';
import { followMessagePress } from './messageGesture.ts';
import { BubbleTail, ReplyArrowIcon, SeenTickIcon, SentTickIcon } from './messageIcons.tsx';
import './messages.css';

interface BubbleProps {
  isMine: boolean;
  /** In the markup of `#rules/chatMarkup.ts`. */
  message: string;
  /** ISO time. */
  createdAt: string;
  isSeen: boolean;
  /** Staff member who wrote a message of the support account. */
  agentName?: string | null;
  showTail?: boolean;
  /** First and last message of consecutive ones by the same author. */
  isFirstInGroup?: boolean;
  /**
   * Read by the row alone, which marks the end of a group with is-last; the bubble receives it too
   * but does not use it.
   */
  isLastInGroup?: boolean;
  replyAuthorLabel?: string;
}

export interface MessageBubbleProps extends BubbleProps {
  /** Without it the bubble cannot be swiped. */
  onReply?: () => void;
  onLongPress?: () => void;
}

/**
 * The inner shadow comes first in the list, and both are joined here because an inline style has a
 * single boxShadow.
 */
function boxStyleOf(colors: (typeof chatBubbleColors)['mine' | 'other']) {
  return {
    background: colors.background,
    borderColor: colors.border,
    color: colors.text,
    boxShadow: `${colors.innerShadow}, ${colors.outerShadow}`,
  };
}
/**
 * Built once when the module loads, so that every bubble of a side shares one style object and no
 * render builds it again.
 */
const boxStyles = { mine: boxStyleOf(chatBubbleColors.mine), other: boxStyleOf(chatBubbleColors.other) };

/** Callers pass new callbacks with every render; what they do not concern is rendered only when it changes. */
const Bubble = memo(function Bubble({
  isMine,
  message,
  createdAt,
  isSeen,
  agentName = null,
  showTail = true,
  isFirstInGroup = true,
  replyAuthorLabel = 'پاسخ',
}: BubbleProps) {
  const side = isMine ? 'mine' : 'other';
  const colors = chatBubbleColors[side];
  // The markup is parsed in each render of the bubble; memo keeps this from happening while the
  // message and the other values stay the same.
  const { reply, content } = readMessage(message);
  // A picture or video that answers another message has a quote above it, so it keeps the ordinary
  // bubble: with a reply, an image gives false here.
  const isFramed = !reply && (content.kind === 'image' || content.kind === 'video');
  const isWide = content.kind === 'voice' || content.kind === 'music';
  return (
    <div className={joinClasses('message-column', isWide && 'is-wide')}>
      <div
        className={joinClasses('message-bubble', isFramed && 'is-framed', !isFirstInGroup && 'is-continued')}
        style={boxStyles[side]}
      >
        {reply && (
          <div
            className="message-reply"
            style={{ background: colors.replyBg, borderColor: colors.replyBorder }}
          >
            <p className="text-xs font-extrabold">{replyAuthorLabel}</p>
            {reply.preview && (
              <p dir="auto" className="line-clamp-2 text-[0.8125rem]">
                {isolateMentions(reply.preview)}
              </p>
            )}
          </div>
        )}
        <MessageBody content={content} isMine={isMine} />
        <p className="message-footer" style={{ color: colors.timeText }}>
          {formatFaTime(createdAt)}
          {isMine && (
            <>
              <span>•</span>
              {isSeen ? <SeenTickIcon /> : <SentTickIcon />}
            </>
          )}
        </p>
        {showTail && <BubbleTail isMine={isMine} />}
      </div>
      {agentName && <bdi className="message-agent">{agentName}</bdi>}
    </div>
  );
});

/** A message in its row, with the space to the next one. */
export function MessageBubble({ onReply, onLongPress, ...message }: MessageBubbleProps) {
  // Changes only when a swipe starts or ends. The bubble's own props stay equal then, so just the
  // row and the arrow are rendered.
  const [isSwiping, setIsSwiping] = useState(false);
  const { isMine, isLastInGroup = true } = message;
  return (
    <div
      className={joinClasses(
        'message-row',
        isMine && 'is-mine',
        isLastInGroup && 'is-last',
        isSwiping && 'is-swiping',
      )}
      onPointerDown={(event) => followMessagePress(event, { onReply, onLongPress, onSwipe: setIsSwiping })}
    >
      <Bubble {...message} />
      {isSwiping && (
        <span className="message-reply-arrow">
          <ReplyArrowIcon />
        </span>
      )}
    </div>
  );
}
