/*
 * Shows a text message with its mentions as buttons. The text is cut into strings and mentions,
 * which are rendered in their order, and a button opens the profile of its user.
 */
import { useState } from 'react';
import { PlayerProfileSheet } from '#people/profileOnDemand.ts';
import type { UserHandle } from '#rules/records/ids.ts';
import { splitMentions } from './mentions.ts';

/**
 * Each button has its own open state, so two mentions of one person open separate sheets.
 */
function MentionButton({ text, userId }: { text: string; userId: UserHandle }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" dir="ltr" className="font-bold underline" onClick={() => setIsOpen(true)}>
        {text}
      </button>
      <PlayerProfileSheet isOpen={isOpen} userId={userId} onClose={() => setIsOpen(false)} />
    </>
  );
}

export function MessageText({ text }: { text: string }) {
  return (
    <p className="message-text">
      {splitMentions(text).map((part, index) =>
        typeof part === 'string' ? (
          part
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same person may be mentioned twice.
          <MentionButton key={index} text={part.text} userId={part.userId} />
        ),
      )}
    </p>
  );
}
