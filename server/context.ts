import type { SocketEventName } from '#runtime/rules/socketEvents.ts';
import type { Sessions } from './auth/sessions.ts';
import type { ChannelServer } from './channel/connection.ts';
import type { Presence } from './channel/presence.ts';
import type { Uploads } from './files/uploads.ts';
import type { ServerOptions } from './options.ts';
import type { Outside } from './outside/outside.ts';
import type { Store } from './store.ts';

/** The room a user is a member of. */
export interface Whereabouts {
  roomId: string;
  gameId: string;
  roomStatus: 'waiting' | 'in_game';
}

/** What every family of REST calls or channel events, every room and every bot is handed. */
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
  /** At least 0 and below 1. */
  random(): number;
  /** By user UUID. The rooms keep it; friends lists and the games list read it. */
  whereabouts: Map<string, Whereabouts>;
  /** Reaches every connection of one user. */
  tellUser(userId: string, event: SocketEventName, payload?: object): void;
  /** Reaches every connected administrator and observer. */
  tellStaff(event: SocketEventName, payload?: object): void;
  /** Work that ends with the server: called once, before the database closes. */
  onClose(stop: () => void | Promise<void>): void;
}
