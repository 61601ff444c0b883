import type { DirectMessage } from '#rules/records/social.ts';
import { groupMessagesByDate } from '../messages/messageList.ts';

const partLength = 20;

export interface DayPart {
  key: string;
  messages: DirectMessage[];
  previous: DirectMessage | undefined;
  next: DirectMessage | undefined;
}

export interface ChatDay {
  key: string;
  /** ISO time of a message of this day. */
  time: string;
  parts: DayPart[];
}

/**
 * Splits a conversation into days, and days into parts of at most 20 messages. Parts are counted from the message that
 * was first when the conversation was opened: an older page or a new message leaves the other parts as they are.
 */
export function splitIntoParts(messages: readonly DirectMessage[], origin: string): ChatDay[] {
  const olderCount = messages.filter(({ createdAt }) => createdAt < origin).length;
  let position = -olderCount;
  return groupMessagesByDate(messages).map((day) => {
    const parts: DayPart[] = [];
    let number = Number.NaN;
    for (const [index, message] of day.messages.entries()) {
      const wanted = Math.floor(position / partLength);
      position += 1;
      if (wanted === number) {
        parts.at(-1)?.messages.push(message);
        continue;
      }
      number = wanted;
      parts.push({
        key: String(number),
        messages: [message],
        previous: day.messages[index - 1],
        next: undefined,
      });
    }
    for (const [index, part] of parts.entries()) part.next = parts[index + 1]?.messages[0];
    return { key: day.dateKey, time: day.messages[0]?.createdAt ?? '', parts };
  });
}
