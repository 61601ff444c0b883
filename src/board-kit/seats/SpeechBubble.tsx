/*
 * Shows a chat message in a tooltip beside an anchor and hides it again after a set time. An
 * effect opens the tooltip and starts a timer for each change of the text, and the tooltip's place
 * comes from the caller's element or from a marker rendered here.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AnchoredTooltip } from './AnchoredTooltip.tsx';
import type { TooltipSide } from './tooltipPlace.ts';

export const speechBubbleMs = 5000;

interface SpeechBubbleProps {
  /** Chat message with its markup tokens. */
  message: string | undefined;
  className?: string;
  contentClassName?: string;
  /** Milliseconds. */
  duration?: number;
  anchorRef?: RefObject<HTMLElement | null>;
  sides?: readonly TooltipSide[];
  preferredSide?: TooltipSide;
  /** Distance from the anchor. */
  offset?: number;
}

/** Shows each new message of a player for `duration`. */
export function SpeechBubble({
  message,
  className,
  contentClassName = 'max-w-[180px]',
  duration = speechBubbleMs,
  anchorRef,
  sides,
  preferredSide = 'top',
  offset,
}: SpeechBubbleProps) {
  const ownAnchor = useRef<HTMLSpanElement>(null);
  // Stays true if the message is taken away early, since the cleanup cancels the timer that would
  // reset it; the check for a message at `open` closes the bubble then.
  const [isShown, setIsShown] = useState(false);

  // A new text within the duration clears the old timer and so gets its full time. The same text
  // again is no change, so it does not restart the time.
  useEffect(() => {
    if (!message) return;
    setIsShown(true);
    const timer = setTimeout(() => setIsShown(false), duration);
    return () => clearTimeout(timer);
  }, [message, duration]);

  return (
    <>
      {!anchorRef && <span ref={ownAnchor} aria-hidden className="absolute top-0 left-1/2 size-0" />}
      <AnchoredTooltip
        open={isShown && Boolean(message)}
        content={
          <span dir="auto" className="line-clamp-2 text-start break-words">
            {getMessageDisplayText(message ?? '')}
          </span>
        }
        anchorRef={anchorRef ?? ownAnchor}
        sides={sides}
        preferredSide={preferredSide}
        offset={offset}
        layer="banner"
        className={joinClasses('speech-bubble', className)}
        contentClassName={contentClassName}
      />
    </>
  );
}
