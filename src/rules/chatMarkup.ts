import { encodeText } from './encodeText.ts';

/* A message body is plain text or exactly one bracketed token, optionally after a reply header on its own line:
     [CHAT_IMAGE:url]
     [CHAT_VIDEO:url]
     [CHAT_VOICE:url|seconds]
     [CHAT_MUSIC:url|seconds|name|cover]
     [ITEM_GIFT:id|name]
     [ROOM_INVITE:room|game slug|game name]
     [CHAT_REPLY:message id|preview] */

const tokenNames = [
  'CHAT_IMAGE',
  'CHAT_VIDEO',
  'CHAT_VOICE',
  'CHAT_MUSIC',
  'ITEM_GIFT',
  'ROOM_INVITE',
] as const;

export type TokenName = (typeof tokenNames)[number];

export interface ItemGift {
  itemId: string;
  itemName: string;
}

export interface RoomInvite {
  roomId: string;
  gameSlug?: string;
  gameName?: string;
}

export interface ChatReply {
  replyToId: string;
  preview: string;
  body: string;
}

const previewLength = 80;

export function decodeText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

export const encodeItemGift = ({ itemId, itemName }: ItemGift) =>
  `[ITEM_GIFT:${itemId}|${encodeText(itemName)}]`;

export function encodeRoomInvite({ roomId, gameSlug, gameName }: RoomInvite): string {
  if (!gameSlug) return `[ROOM_INVITE:${roomId}]`;
  return `[ROOM_INVITE:${roomId}|${gameSlug}|${encodeText(gameName?.trim() || gameSlug)}]`;
}

export const encodeChatReply = (messageId: string, previewText: string, body: string) =>
  `[CHAT_REPLY:${messageId}|${encodeText(truncatePreview(previewText))}]\n${body}`;

/** The content of the token if the body is exactly that token. */
export function readToken(body: string, name: TokenName): string | null {
  const marker = `[${name}:`;
  return body.startsWith(marker) && body.endsWith(']') ? body.slice(marker.length, -1) : null;
}

/** Name and content of the token if the body is exactly one, whatever it holds. */
export function findToken(body: string): { name: TokenName; content: string } | null {
  for (const name of body.startsWith('[') ? tokenNames : []) {
    const content = readToken(body, name);
    if (content !== null) return { name, content };
  }
  return null;
}

export function parseItemGift(body: string): ItemGift | null {
  const token = readToken(body, 'ITEM_GIFT') ?? '';
  const bar = token.indexOf('|');
  const itemId = token.slice(0, Math.max(0, bar)).trim();
  const itemName = decodeText(token.slice(bar + 1).trim());
  return /^\w+$/.test(itemId) && itemName.trim() ? { itemId, itemName } : null;
}

export function parseRoomInvite(body: string): RoomInvite | null {
  const [roomId, gameSlug, gameName] = (readToken(body, 'ROOM_INVITE') ?? '').split('|');
  if (!roomId) return null;
  return {
    roomId,
    ...(gameSlug && { gameSlug }),
    ...(gameName && { gameName: decodeText(gameName) }),
  };
}

const replyHeader = /^\[CHAT_REPLY:\s*([\da-f-]{36})\s*\|([^\]]*)\]\n?/i;

export function parseChatReply(text: string): ChatReply | null {
  const [header, replyToId, preview] = replyHeader.exec(text) ?? [];
  if (header === undefined || replyToId === undefined || preview === undefined) return null;
  const body = text.slice(header.length);
  return body ? { replyToId, preview: truncatePreview(decodeText(preview.trim())), body } : null;
}

export const getMessageBody = (text: string): string => parseChatReply(text)?.body ?? text;

/** Puts the text on one line and cuts it to `length` characters. */
export function truncatePreview(text: string, length = previewLength): string {
  const line = text.replace(/\s+/g, ' ').trim();
  if (line.length <= length) return line;
  // Removes half of a surrogate pair at the cut.
  return `${line.slice(0, length - 1).replace(/[\ud800-\udbff]$/, '')}…`;
}
