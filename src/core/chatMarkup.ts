import { encodeText } from './encodeText.ts';
import { isChatUploadUrl, secureHostMediaUrl } from './hostMedia.ts';

/* A message body is plain text or exactly one bracketed token, optionally after a reply header on its own line:
     [CHAT_IMAGE:url]
     [CHAT_VIDEO:url]
     [CHAT_VOICE:url|seconds]
     [CHAT_MUSIC:url|seconds|name|cover]
     [ITEM_GIFT:id|name]
     [ROOM_INVITE:room|game slug|game name]
     [CHAT_REPLY:message id|preview] */

export interface ChatMedia {
  url: string;
}

export interface ChatVoice extends ChatMedia {
  durationSec: number;
}

export interface ChatMusic extends ChatVoice {
  fileName: string;
  coverUrl?: string;
}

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

function decodeText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

export const encodeChatImage = (url: string) => `[CHAT_IMAGE:${secureHostMediaUrl(url)}]`;

export const encodeChatVideo = (url: string) => `[CHAT_VIDEO:${secureHostMediaUrl(url)}]`;

const writeSeconds = (seconds: number) => Math.max(1, Math.round(seconds));

export const encodeChatVoice = (url: string, seconds: number) =>
  `[CHAT_VOICE:${secureHostMediaUrl(url)}|${writeSeconds(seconds)}]`;

export function encodeChatMusic(url: string, seconds: number, fileName: string, coverUrl = ''): string {
  const name = encodeText(fileName.trim() || 'music');
  const cover = secureHostMediaUrl(coverUrl);
  return `[CHAT_MUSIC:${secureHostMediaUrl(url)}|${writeSeconds(seconds)}|${name}${cover && `|${cover}`}]`;
}

export function encodeRoomInvite({ roomId, gameSlug, gameName }: RoomInvite): string {
  if (!gameSlug) return `[ROOM_INVITE:${roomId}]`;
  return `[ROOM_INVITE:${roomId}|${gameSlug}|${encodeText(gameName?.trim() || gameSlug)}]`;
}

export const encodeChatReply = (messageId: string, previewText: string, body: string) =>
  `[CHAT_REPLY:${messageId}|${encodeText(truncatePreview(previewText))}]\n${body}`;

/** The content of the token if the body is exactly that token. */
function readToken(body: string, name: string): string | null {
  const marker = `[${name}:`;
  return body.startsWith(marker) && body.endsWith(']') ? body.slice(marker.length, -1) : null;
}

function readUploadUrl(text: string | undefined): string | null {
  const url = text?.trim() ?? '';
  return isChatUploadUrl(url) ? secureHostMediaUrl(url) : null;
}

function readSeconds(text = ''): number {
  const seconds = Number.parseInt(text, 10);
  return seconds > 0 ? seconds : 1;
}

function parseMedia(body: string, name: string): ChatMedia | null {
  const url = readUploadUrl(readToken(body, name) ?? '');
  return url ? { url } : null;
}

export const parseChatImage = (body: string) => parseMedia(body, 'CHAT_IMAGE');

export const parseChatVideo = (body: string) => parseMedia(body, 'CHAT_VIDEO');

export function parseChatVoice(body: string): ChatVoice | null {
  const token = readToken(body, 'CHAT_VOICE') ?? '';
  const bar = token.lastIndexOf('|');
  const url = readUploadUrl(bar < 0 ? token : token.slice(0, bar));
  return url ? { url, durationSec: bar < 0 ? 1 : readSeconds(token.slice(bar + 1)) } : null;
}

export function parseChatMusic(body: string): ChatMusic | null {
  const [address, seconds, name, ...cover] = (readToken(body, 'CHAT_MUSIC') ?? '').split('|');
  const url = readUploadUrl(address);
  if (!url || name === undefined) return null;
  const coverUrl = readUploadUrl(cover.join('|'));
  return {
    url,
    durationSec: readSeconds(seconds),
    fileName: decodeText(name.trim()) || 'موزیک',
    ...(coverUrl && { coverUrl }),
  };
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

/** Puts the text on one line and cuts it to `length` characters. */
export function truncatePreview(text: string, length = previewLength): string {
  const line = text.replace(/\s+/g, ' ').trim();
  if (line.length <= length) return line;
  // Removes half of a surrogate pair at the cut.
  return `${line.slice(0, length - 1).replace(/[\ud800-\udbff]$/, '')}…`;
}

export function describeChatMedia(body: string): string | null {
  if (parseChatImage(body)) return 'عکس';
  if (parseChatVideo(body)) return 'ویدیو';
  if (parseChatVoice(body)) return 'ویس';
  return parseChatMusic(body)?.fileName ?? null;
}

export function describeItemGift(body: string): string | null {
  const gift = parseItemGift(body);
  return gift && `آیتم ${gift.itemName}`;
}

export function describeRoomInvite(body: string): string | null {
  const invite = parseRoomInvite(body);
  return invite && `دعوت به ${invite.gameName ?? 'بازی'}`;
}

const describeToken = (body: string) =>
  describeRoomInvite(body) ?? describeItemGift(body) ?? describeChatMedia(body);

export const getMessageBody = (text: string): string => parseChatReply(text)?.body ?? text;

/** One line for reply bars and chat lists. */
export function getMessagePreview(text: string): string {
  const body = getMessageBody(text);
  return describeToken(body) ?? (truncatePreview(body) || 'پیام');
}

/** The whole message for notifications and staff. */
export function getMessageDisplayText(text: string): string {
  const body = getMessageBody(text);
  return describeToken(body) ?? body;
}

export function isPlainTextMessage(text: string): boolean {
  const body = getMessageBody(text).trim();
  if (!body || body.startsWith('[ROOM_INVITE:')) return false;
  return describeChatMedia(body) === null && parseItemGift(body) === null;
}
