import type { ClientEvent } from '#rules/channel/messages.ts';
import type { AllowanceSize } from '../allowance.ts';

/**
 * What one user may send, over all his sockets: far above what the fastest hands do, even when a phone comes out of a
 * tunnel and sends everything at once.
 */
export const allowances = {
  /** Commands that change a room, of which all members are told. */
  change: { burst: 60, perSecond: 5 },
  /** Questions that are answered with a whole state or a page of messages. */
  question: { burst: 60, perSecond: 5 },
  chat: { burst: 20, perSecond: 2 },
  move: { burst: 200, perSecond: 30 },
  /** Voice chat: a dozen to each of the others when somebody joins, two for each press of the talk button. */
  signal: { burst: 400, perSecond: 30 },
  /** Of the same in characters, as they reach one chosen phone: joining a full room takes less than half of it. */
  signalCharacters: { burst: 150_000, perSecond: 8000 },
  /** Sound for phones without a direct connection: 17 frames a second, and those that a stall held back. */
  frame: { burst: 50, perSecond: 25 },
  /** Inputs, which come regularly. */
  stream: { burst: 5000, perSecond: 300 },
} satisfies Record<string, AllowanceSize>;

export type Effort = Exclude<keyof typeof allowances, 'signalCharacters'>;

interface EventLimit {
  effort: Effort;
  /** Characters of the whole message. */
  longest: number;
}

const small = 1000;
const large = 16_000;

/** Every event that clients may send. */
export const eventLimits: Record<ClientEvent, EventLimit> = {
  'connection:check': { effort: 'stream', longest: small },
  'room:join': { effort: 'question', longest: small },
  'room:leave': { effort: 'change', longest: small },
  'room:ready': { effort: 'change', longest: small },
  'room:unready': { effort: 'change', longest: small },
  'room:start-game': { effort: 'change', longest: small },
  'room:kick': { effort: 'change', longest: small },
  'room:transfer-ownership': { effort: 'change', longest: small },
  'room:change-team': { effort: 'change', longest: small },
  'room:update-settings': { effort: 'change', longest: large },
  'chat:history-request': { effort: 'question', longest: small },
  // Longer than the longest message, so that the writer hears why his text is refused.
  'chat:send': { effort: 'chat', longest: 100_000 },
  'chat:edit': { effort: 'chat', longest: 100_000 },
  'chat:delete': { effort: 'change', longest: small },
  'game:action': { effort: 'move', longest: large },
  'game:sync-request': { effort: 'question', longest: small },
  'game:client-ready': { effort: 'change', longest: small },
  'game:cancel-request': { effort: 'change', longest: small },
  'game:leave': { effort: 'change', longest: small },
  'game:input': { effort: 'stream', longest: small },
  'voice:join': { effort: 'signal', longest: small },
  'voice:leave': { effort: 'signal', longest: small },
  'voice:mute-state': { effort: 'signal', longest: small },
  'voice:deafened-state': { effort: 'signal', longest: small },
  'voice:signal': { effort: 'signal', longest: 66_000 },
  'voice:frame': { effort: 'frame', longest: 5000 },
};
