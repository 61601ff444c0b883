import { chatMessageMaxLength } from '#rules/sharedRules.ts';
import { Refusal } from '../refusal.ts';

/** Reply previews and song names are URL-encoded: six characters for a Persian letter. */
const storedMaxLength = 8000;

const replyHeader = /^\[CHAT_REPLY:([\da-f-]{36})\|[^\]]*\]\n?/i;

/** Id of the message that this one replies to. */
export const repliedIdOf = (message: string) => replyHeader.exec(message)?.[1]?.toLowerCase();

export const bodyOf = (message: string) => message.replace(replyHeader, '');

const token = /^\[(CHAT_(IMAGE|VIDEO|VOICE|MUSIC)|ITEM_GIFT|ROOM_INVITE):[^\]]*\]$/;

const isToken = (body: string) => token.test(body);

/** Whether the message holds words, not a file, a gift or an invitation. */
export const isWritten = (message: string) => !isToken(bodyOf(message).trim());

/** Checks a message that was typed or composed by a client, and returns the text to store. */
export function readMessageText(message: unknown): string {
  if (typeof message !== 'string') throw new Refusal('Message must be a string');
  const text = message.trim();
  const body = bodyOf(text).trim();
  if (body === '') throw new Refusal('Message cannot be empty');
  // The client draws this token as a real gift, so only the server may write it.
  if (/^\s*\[ITEM_GIFT:/i.test(body)) throw new Refusal('هدیه را از فروشگاه بفرستید.');
  if ((!isToken(body) && body.length > chatMessageMaxLength) || text.length > storedMaxLength) {
    throw new Refusal(`Message must be ${chatMessageMaxLength} characters or fewer`);
  }
  return text;
}

export const writeGift = (itemId: string, name: string) =>
  `[ITEM_GIFT:${itemId}|${encodeURIComponent(name)}]`;

function decode(text: string | undefined): string {
  try {
    return decodeURIComponent(text ?? '');
  } catch {
    return text ?? '';
  }
}

/** Text of the notification about a message. */
export function describeMessage(message: string): string {
  const body = bodyOf(message);
  const [, kind, content] = /^\[([A-Z_]+):(.*)\]$/s.exec(body) ?? [];
  const parts = content?.split('|');
  if (kind === 'CHAT_IMAGE') return 'عکس';
  if (kind === 'CHAT_VIDEO') return 'ویدیو';
  if (kind === 'CHAT_VOICE') return 'ویس';
  if (kind === 'CHAT_MUSIC') return decode(parts?.[2]) || 'موزیک';
  if (kind === 'ITEM_GIFT') return `آیتم ${decode(parts?.[1])}`;
  if (kind === 'ROOM_INVITE') return `دعوت به ${decode(parts?.[2]) || 'بازی'}`;
  return body.trim() || 'پیام جدید';
}
