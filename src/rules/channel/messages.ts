import type { ConnectionAcknowledgements, ConnectionClientMessages } from './connection.ts';
import type { MatchAcknowledgements, MatchClientMessages, MatchServerMessages } from './match.ts';
import type { RealtimeClientMessages, RealtimeServerMessages } from './realtime.ts';
import type { RoomChatAcknowledgements, RoomChatClientMessages, RoomChatServerMessages } from './roomChat.ts';
import type { RoomAcknowledgements, RoomClientMessages, RoomServerMessages } from './rooms.ts';
import type { SocialServerMessages } from './social.ts';
import type { VoiceAcknowledgements, VoiceClientMessages, VoiceServerMessages } from './voice.ts';

/** Payload types of events that clients send, by event. */
export interface ClientMessages
  extends ConnectionClientMessages,
    MatchClientMessages,
    RealtimeClientMessages,
    RoomChatClientMessages,
    RoomClientMessages,
    VoiceClientMessages {}

/** Payload types of the server's acknowledgements, by event. */
export interface Acknowledgements
  extends ConnectionAcknowledgements,
    MatchAcknowledgements,
    RoomChatAcknowledgements,
    RoomAcknowledgements,
    VoiceAcknowledgements {}

/** Payload types of events that the server sends, by event. */
export interface ServerMessages
  extends MatchServerMessages,
    RealtimeServerMessages,
    RoomChatServerMessages,
    RoomServerMessages,
    SocialServerMessages,
    VoiceServerMessages {}

export type ClientEvent = keyof ClientMessages;
export type ServerEvent = keyof ServerMessages;

type AnyAcknowledgement = {
  [Event in ClientEvent]: Event extends keyof Acknowledgements ? Acknowledgements[Event] : never;
};
/** `never` for an event without an acknowledgement. */
export type AcknowledgementOf<Event extends ClientEvent> = AnyAcknowledgement[Event];

/** Listener signatures for socket.io's type parameters. */
export type ClientListeners = {
  [Event in ClientEvent]: Event extends keyof Acknowledgements
    ? (message: ClientMessages[Event], acknowledge: (answer: Acknowledgements[Event]) => void) => void
    : (message: ClientMessages[Event]) => void;
};
export type ServerListeners = { [Event in ServerEvent]: (message: ServerMessages[Event]) => void };
