import type { UserHandle } from '#rules/records/ids.ts';
import { normalizeDigits } from '#ui/fields/typedInput.ts';

interface Mention {
  /** As written. */
  text: string;
  /** The public 12-digit handle in ASCII digits. */
  userId: UserHandle;
}

const mention = /(?<![\p{L}\p{N}_@])@[0-9۰-۹٠-٩]{12}(?![\p{L}\p{N}_])/gu;

/** The text in order, with its mentions cut out. */
export function splitMentions(text: string): (string | Mention)[] {
  const parts: (string | Mention)[] = [];
  let end = 0;
  for (const { 0: found, index } of text.matchAll(mention)) {
    if (index > end) parts.push(text.slice(end, index));
    parts.push({ text: found, userId: normalizeDigits(found.slice(1)) });
    end = index + found.length;
  }
  if (end < text.length) parts.push(text.slice(end));
  return parts;
}

/** For text without buttons: keeps the @ left of its digits in Persian text. */
export const isolateMentions = (text: string): string => text.replace(mention, '\u2066$&\u2069');
