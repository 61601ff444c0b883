/*
 * Turns the stored markup of a message into typed content for display. A reply is taken off first,
 * then its body, or the whole message without one, is offered to the parsers until one accepts it.
 * What none accepts is text.
 */
import {
  type ChatMedia,
  type ChatMusic,
  type ChatVoice,
  parseChatImage,
  parseChatMusic,
  parseChatVideo,
  parseChatVoice,
} from '#core/chatMarkup.ts';
import {
  type ChatReply,
  type ItemGift,
  parseChatReply,
  parseItemGift,
  parseRoomInvite,
  type RoomInvite,
} from '#rules/chatMarkup.ts';

export type MessageContent =
  | ({ kind: 'image' | 'video' } & ChatMedia)
  | ({ kind: 'voice' } & ChatVoice)
  | ({ kind: 'music' } & ChatMusic)
  | ({ kind: 'invite' } & RoomInvite)
  | ({ kind: 'gift' } & ItemGift)
  | { kind: 'text'; text: string };

/**
 * Tried in this order, and the first result wins.
 */
const parsers: ((body: string) => MessageContent | null)[] = [
  (body) => withKind('image', parseChatImage(body)),
  (body) => withKind('video', parseChatVideo(body)),
  (body) => withKind('voice', parseChatVoice(body)),
  (body) => withKind('music', parseChatMusic(body)),
  (body) => withKind('invite', parseRoomInvite(body)),
  (body) => withKind('gift', parseItemGift(body)),
];

/**
 * Null passes through unchanged, which tells readBody to try the next parser.
 */
function withKind<Kind extends string, Parsed>(kind: Kind, parsed: Parsed | null) {
  return parsed && { kind, ...parsed };
}

function readBody(body: string): MessageContent {
  // Most messages are text, and texts rarely begin with a bracket.
  if (body.startsWith('[')) {
    for (const parse of parsers) {
      const content = parse(body);
      if (content) return content;
    }
  }
  return { kind: 'text', text: body };
}

/**
 * The quote and the content are independent, so a reply may carry a picture. An empty reply body
 * stays empty instead of falling back to the raw markup.
 */
export function readMessage(message: string): { reply: ChatReply | null; content: MessageContent } {
  const reply = parseChatReply(message);
  return { reply, content: readBody(reply?.body ?? message) };
}
