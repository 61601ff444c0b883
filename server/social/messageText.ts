import {
  decodeText,
  encodeChatReply,
  findToken,
  getMessageBody,
  parseChatReply,
  parseItemGift,
  parseRoomInvite,
} from '#rules/chatMarkup.ts';
import { chatMessageMaxLength } from '#rules/sharedRules.ts';
import { Refusal } from '../refusal.ts';

/** Reply previews and song names are URL-encoded: six characters for a Persian letter. */
const storedMaxLength = 8000;

/** Id of the message that this one replies to. */
export const repliedIdOf = (message: string) => parseChatReply(message)?.replyToId.toLowerCase();

/** Whether the message holds words, not a file, a gift or an invitation. */
export const isWritten = (message: string) => findToken(getMessageBody(message).trim()) === null;

/** Clients draw this token as a real gift, so only the server may write it, wherever it stands in a message. */
const giftToken = /\[ITEM_GIFT:/i;

/** Number of characters as people read them, without the encoding of names. */
function lengthOf(body: string): number {
  const token = findToken(body);
  return (token ? decodeText(token.content) : body).length;
}

/**
 * Checks a message that was typed or composed by a client, and returns the text to store. Its reply header is written
 * anew: it quotes what `findText` returns for the id of a message of the same chat, not what the client claims, and
 * nothing when there is no such message.
 */
export function readMessageText(
  message: unknown,
  findText: (messageId: string) => string | undefined = () => undefined,
): string {
  if (typeof message !== 'string') throw new Refusal('Message must be a string');
  const text = message.trim();
  const reply = parseChatReply(text);
  const body = (reply?.body ?? text).trim();
  if (body === '') throw new Refusal('Message cannot be empty');
  if (giftToken.test(body)) throw new Refusal('هدیه را از فروشگاه بفرستید.');
  if (text.length > storedMaxLength || lengthOf(body) > chatMessageMaxLength) {
    throw new Refusal(`Message must be ${chatMessageMaxLength} characters or fewer`);
  }
  if (!reply) return body;
  const answered = findText(reply.replyToId);
  return encodeChatReply(reply.replyToId, answered === undefined ? '' : describeMessage(answered), body);
}

/** The message without its markup, for notifications and quotations. */
export function describeMessage(message: string): string {
  const body = getMessageBody(message);
  const token = findToken(body);
  if (token?.name === 'CHAT_IMAGE') return 'عکس';
  if (token?.name === 'CHAT_VIDEO') return 'ویدیو';
  if (token?.name === 'CHAT_VOICE') return 'ویس';
  if (token?.name === 'CHAT_MUSIC') return decodeText(token.content.split('|')[2] ?? '') || 'موزیک';
  const gift = parseItemGift(body);
  if (gift) return `آیتم ${gift.itemName}`;
  const invite = parseRoomInvite(body);
  if (invite) return `دعوت به ${invite.gameName ?? 'بازی'}`;
  return body.trim() || 'پیام جدید';
}
