import { Refusal } from '../refusal.ts';

interface TimedMessage {
  createdAt: string;
}

/** Pages are split by time, so every message of a conversation needs its own. */
export function nextMessageTime(last: TimedMessage | undefined, now: number): string {
  return new Date(Math.max(now, last ? Date.parse(last.createdAt) + 1 : 0)).toISOString();
}

/** Milliseconds since the epoch from the client's `before`; later than any message without one. */
export function readCursor(before: string | undefined): number {
  const cursor = before === undefined ? Number.POSITIVE_INFINITY : Date.parse(before);
  if (Number.isNaN(cursor)) throw new Refusal('Invalid before cursor');
  return cursor;
}

/** Characters of a page: 100 typed messages of full length fit, 100 of the longest that a client can make up do not. */
const longestPage = 100_000;

/** The last messages before the cursor. They are sorted by time, and too many to look at each. */
export function pageBefore<Message extends TimedMessage & { message: string }>(
  messages: readonly Message[],
  limit: number,
  cursor: number,
): { messages: Message[]; hasMore: boolean } {
  let [low, end] = [0, messages.length];
  while (low < end) {
    const middle = (low + end) >> 1;
    if (Date.parse(messages[middle]?.createdAt ?? '') < cursor) low = middle + 1;
    else end = middle;
  }
  let start = end;
  for (let room = longestPage; start > 0 && end - start < limit; start -= 1) {
    room -= messages[start - 1]?.message.length ?? 0;
    if (room < 0 && start < end) break;
  }
  return { messages: messages.slice(start, end), hasMore: start > 0 };
}
