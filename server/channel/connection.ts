import type { DefaultEventsMap, Server, Socket } from 'socket.io';
import type { z } from 'zod';
import type { SocketEventName } from '#runtime/rules/socketEvents.ts';
import type { Identity } from '../auth/sessions.ts';
import type { ServerContext } from '../context.ts';
import { checkInput, Refusal } from '../refusal.ts';

type Events = DefaultEventsMap;
export type ChannelServer = Server<Events, Events, Events, Identity>;
export type ChannelSocket = Socket<Events, Events, Events, Identity>;

export interface Connection {
  socket: ChannelSocket;
  /** UUID. Read the account from the store when its fields matter: it may have changed since. */
  userId: string;
}

/** One family of channel events: a file with its subject and a row in `events.ts`. Runs once a connection. */
export type ChannelFamily = (context: ServerContext, connection: Connection) => void;

type Acknowledge = (answer: object) => void;

/**
 * Hears one event. A payload of another shape and everything that `handle` throws go to `refuse`, which tells
 * the sender in the way of that family; a fault reaches it as "Internal server error".
 */
export function listen<T>(
  { socket }: Connection,
  event: SocketEventName,
  shape: z.ZodType<T>,
  handle: (payload: T, acknowledge: Acknowledge) => void | Promise<void>,
  refuse: (refusal: Refusal, payload: unknown, acknowledge: Acknowledge) => void,
) {
  socket.on(event, async (payload: unknown, reply: unknown) => {
    const acknowledge: Acknowledge = (answer) => {
      if (typeof reply === 'function') reply(answer);
    };
    try {
      await handle(checkInput(shape, payload), acknowledge);
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(`[channel] ${event} failed`, error);
      refuse(
        error instanceof Refusal ? error : new Refusal('Internal server error', 500),
        payload,
        acknowledge,
      );
    }
  });
}
