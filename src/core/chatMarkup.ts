/*
 * Writes and reads the bracketed tokens with which a chat message carries an image, a video, a
 * voice recording or music, and turns messages into short texts. The encoders and parsers share
 * one order of fields, separated by bars, so a change on one side needs the same change on the
 * other. A parser returns null unless isChatUploadUrl accepts the address, and the describing
 * functions build on that: a token with another address counts as ordinary text. Preview and
 * display text first take the body out of the raw message, then try the descriptions, then fall
 * back to the body.
 */
import {
  decodeText,
  getMessageBody,
  parseItemGift,
  parseRoomInvite,
  readToken,
  type TokenName,
  truncatePreview,
} from '#rules/chatMarkup.ts';
import { encodeText } from '#rules/encodeText.ts';
import { isChatUploadUrl, secureHostMediaUrl } from './hostMedia.ts';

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

export const encodeChatImage = (url: string) => `[CHAT_IMAGE:${secureHostMediaUrl(url)}]`;

export const encodeChatVideo = (url: string) => `[CHAT_VIDEO:${secureHostMediaUrl(url)}]`;

/**
 * Rounds to whole seconds, but at least 1: 0.3 becomes 1 and 2.5 becomes 3.
 */
const writeSeconds = (seconds: number) => Math.max(1, Math.round(seconds));

export const encodeChatVoice = (url: string, seconds: number) =>
  `[CHAT_VOICE:${secureHostMediaUrl(url)}|${writeSeconds(seconds)}]`;

export function encodeChatMusic(url: string, seconds: number, fileName: string, coverUrl = ''): string {
  const name = encodeText(fileName.trim() || 'music');
  const cover = secureHostMediaUrl(coverUrl);
  // Without a cover the last bar is left out too, so the token then has three fields.
  return `[CHAT_MUSIC:${secureHostMediaUrl(url)}|${writeSeconds(seconds)}|${name}${cover && `|${cover}`}]`;
}

function readUploadUrl(text: string | undefined): string | null {
  const url = text?.trim() ?? '';
  return isChatUploadUrl(url) ? secureHostMediaUrl(url) : null;
}

/**
 * Text that is missing, not a number, zero or negative gives 1, as NaN > 0 is false.
 */
function readSeconds(text = ''): number {
  const seconds = Number.parseInt(text, 10);
  return seconds > 0 ? seconds : 1;
}

function parseMedia(body: string, name: TokenName): ChatMedia | null {
  const url = readUploadUrl(readToken(body, name) ?? '');
  return url ? { url } : null;
}

export const parseChatImage = (body: string) => parseMedia(body, 'CHAT_IMAGE');

export const parseChatVideo = (body: string) => parseMedia(body, 'CHAT_VIDEO');

export function parseChatVoice(body: string): ChatVoice | null {
  const token = readToken(body, 'CHAT_VOICE') ?? '';
  // Split at the last bar, so bars within the address stay in it. A token without a bar is
  // accepted and lasts 1 second.
  const bar = token.lastIndexOf('|');
  const url = readUploadUrl(bar < 0 ? token : token.slice(0, bar));
  return url ? { url, durationSec: bar < 0 ? 1 : readSeconds(token.slice(bar + 1)) } : null;
}

export function parseChatMusic(body: string): ChatMusic | null {
  // The rest element takes all fields after the third, and joining them again restores a cover
  // address that contains bars.
  const [address, seconds, name, ...cover] = (readToken(body, 'CHAT_MUSIC') ?? '').split('|');
  const url = readUploadUrl(address);
  // An empty name passes and gets the substitute below; only a token with fewer than three fields
  // is refused.
  if (!url || name === undefined) return null;
  const coverUrl = readUploadUrl(cover.join('|'));
  return {
    url,
    durationSec: readSeconds(seconds),
    fileName: decodeText(name.trim()) || 'موزیک',
    ...(coverUrl && { coverUrl }),
  };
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
  // An invite is known by its start alone, whether or not it can be parsed.
  if (!body || body.startsWith('[ROOM_INVITE:')) return false;
  return describeChatMedia(body) === null && parseItemGift(body) === null;
}
