import type { UserHandle } from '#rules/records/ids.ts';
import { normalizeDigits } from '#ui/fields/typedInput.ts';

/** Invisible marks that contact lists and chats add around numbers in right-to-left texts. */
const directionMarks = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** Reads what was typed to find a friend: a public handle or a phone number; null when it is neither. */
export function parseFriendQuery(text: string): { userId: UserHandle } | { phone: string } | null {
  const cleaned = normalizeDigits(text).replace(directionMarks, '').trim();
  const compact = cleaned.replace(/\s/g, '');
  if (compact === '') return null;
  if (compact.startsWith('@')) {
    const userId = compact.slice(1);
    return /^\d{8,16}$/.test(userId) ? { userId } : null;
  }
  if (/^\d{12}$/.test(compact)) return { userId: compact };
  if (/^[+0]/.test(cleaned)) return { phone: cleaned };
  const digits = cleaned.replace(/\D/g, '');
  if (digits === '') return null;
  if (/^(9\d{9}|\d{10,15})$/.test(digits)) return { phone: cleaned };
  return /^\d{8,16}$/.test(cleaned) ? { userId: cleaned } : { phone: cleaned };
}
