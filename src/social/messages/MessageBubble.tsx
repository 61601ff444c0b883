import { getMessageDisplayText } from '#core/chatMarkup.ts';

export interface MessageBubbleProps {
  isMine: boolean;
  /** In the markup of `#core/chatMarkup.ts`. */
  message: string;
  /** ISO time. */
  createdAt: string;
  isSeen: boolean;
  /** Staff member who wrote a message of the support account. */
  agentName?: string | null;
  showTail?: boolean;
  /** First and last message of consecutive ones by the same author. */
  isFirstInGroup?: boolean;
  isLastInGroup?: boolean;
  /** Without it the bubble cannot be swiped. */
  onReply?: () => void;
  onLongPress?: () => void;
  replyAuthorLabel?: string;
}

export function MessageBubble({ isMine, message }: MessageBubbleProps) {
  return (
    <p dir="auto" className={`m-1 w-fit rounded-2xl bg-white px-3 py-2 text-ink ${isMine ? 'ml-auto' : ''}`}>
      {getMessageDisplayText(message)}
    </p>
  );
}
