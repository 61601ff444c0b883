import type { ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { Alarms } from './alarms.ts';
import type { Sessions } from './auth/sessions.ts';
import type { BotMemory } from './bots/flow/memory.ts';
import type { PatternSearch } from './bots/flow/patternSearch.ts';
import type { MoveSearch } from './bots/moveSearch.ts';
import type { ChannelServer } from './channel/connection.ts';
import type { Presence } from './channel/presence.ts';
import type { VoiceSeats } from './channel/voiceSeats.ts';
import type { Uploads } from './files/uploads.ts';
import type { ServerOptions } from './options.ts';
import type { Outside } from './outside/outside.ts';
import type { Live } from './realtime/live.ts';
import type { Memberships } from './rooms/memberships.ts';
import type { Store } from './store.ts';

/** Services that every family of REST calls or channel events, every room and every bot receives. */
export interface ServerContext {
  options: ServerOptions;
  store: Store;
  sessions: Sessions;
  presence: Presence;
  uploads: Uploads;
  outside: Outside;
  io: ChannelServer;
  /** Milliseconds since the epoch. */
  now(): number;
  /** Random source: at least 0 and below 1. */
  random(): number;
  memberships: Memberships;
  alarms: Alarms;
  moveSearch: MoveSearch;
  botMemory: BotMemory;
  patternSearch: PatternSearch;
  /** The running worlds of real-time matches. */
  live: Live;
  /** Participants of each room's voice chat. */
  voice: VoiceSeats;
  /** Sends to every socket of these users, once to each, and encodes the message once. */
  tellUsers<Event extends ServerEvent>(userIds: UserId[], event: Event, payload: ServerMessages[Event]): void;
  /** Sends to every socket of one user. */
  tellUser<Event extends ServerEvent>(userId: UserId, event: Event, payload: ServerMessages[Event]): void;
  /** Sends to those who can receive at once; for messages that a newer one soon replaces. */
  stream<Event extends ServerEvent>(userIds: UserId[], event: Event, payload: ServerMessages[Event]): void;
  /** Sends to every connected administrator and observer. */
  tellStaff<Event extends ServerEvent>(event: Event, payload: ServerMessages[Event]): void;
}
