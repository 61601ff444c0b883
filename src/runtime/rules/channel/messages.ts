import type { MatchAcknowledgements, MatchClientMessages, MatchServerMessages } from './match.ts';
import type { RealtimeClientMessages, RealtimeServerMessages } from './realtime.ts';
import type { RoomAcknowledgements, RoomClientMessages, RoomServerMessages } from './rooms.ts';
import type { SocialServerMessages } from './social.ts';
import type { VoiceAcknowledgements, VoiceClientMessages, VoiceServerMessages } from './voice.ts';

/** What pages send over the channel, by event. */
export interface ClientMessages
  extends MatchClientMessages,
    RealtimeClientMessages,
    RoomClientMessages,
    VoiceClientMessages {}

/** How the server answers those that are acknowledged. */
export interface Acknowledgements
  extends MatchAcknowledgements,
    RoomAcknowledgements,
    VoiceAcknowledgements {}

/** What the server sends over the channel, by event. */
export interface ServerMessages
  extends MatchServerMessages,
    RealtimeServerMessages,
    RoomServerMessages,
    SocialServerMessages,
    VoiceServerMessages {}

export type ClientEvent = keyof ClientMessages;
export type ServerEvent = keyof ServerMessages;

/** Never for an event that is not acknowledged. */
export type AcknowledgementOf<Event extends ClientEvent> = Event extends keyof Acknowledgements
  ? Acknowledgements[Event]
  : never;

/** The same in the form that socket.io asks for. */
export type ClientListeners = {
  [Event in ClientEvent]: Event extends keyof Acknowledgements
    ? (message: ClientMessages[Event], acknowledge: (answer: Acknowledgements[Event]) => void) => void
    : (message: ClientMessages[Event]) => void;
};
export type ServerListeners = { [Event in ServerEvent]: (message: ServerMessages[Event]) => void };
