import type { UserHandle } from '#rules/records/ids.ts';
import { normalizeDigits } from '#ui/fields/typedInput.ts';

interface Mention {
  /** As written. */
  text: string;
  /** The public 12-digit handle in ASCII digits. */
  userId: UserHandle;
}

/** Also takes the character before it, as iPhones before iOS 16.4 cannot look behind. */
const mention = /(^|[^\p{L}\p{N}_@])(@[0-9۰-۹٠-٩]{12})(?![\p{L}\p{N}_])/gu;

/** The text in order, with its mentions cut out. */
export function splitMentions(text: string): (string | Mention)[] {
  const parts: (string | Mention)[] = [];
  let end = 0;
  for (const { 1: before = '', 2: found = '', index } of text.matchAll(mention)) {
    const start = index + before.length;
    if (start > end) parts.push(text.slice(end, start));
    parts.push({ text: found, userId: normalizeDigits(found.slice(1)) });
    end = start + found.length;
  }
  if (end < text.length) parts.push(text.slice(end));
  return parts;
}

/** For text without buttons: keeps the @ left of its digits in Persian text. */
export const isolateMentions = (text: string): string => text.replace(mention, '$1\u2066$2\u2069');
