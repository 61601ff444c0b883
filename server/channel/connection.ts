import type { DefaultEventsMap, Server, Socket } from 'socket.io';
import type { z } from 'zod';
import type {
  AcknowledgementOf,
  ClientEvent,
  ClientListeners,
  ClientMessages,
  ServerListeners,
} from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { Identity } from '../auth/sessions.ts';
import type { ServerContext } from '../context.ts';
import { checkInput, type Reads, Refusal } from '../refusal.ts';

export type ChannelServer = Server<ClientListeners, ServerListeners, DefaultEventsMap, Identity>;
export type ChannelSocket = Socket<ClientListeners, ServerListeners, DefaultEventsMap, Identity>;

export interface Connection {
  socket: ChannelSocket;
  /** UUID. Read the account from the store when its fields matter: they may have changed since. */
  userId: UserId;
}

/** One family of channel events: its own file and a row in `events.ts`. Called once for each socket. */
export type ChannelFamily = (context: ServerContext, connection: Connection) => void;

type Acknowledge<Event extends ClientEvent> = (answer: AcknowledgementOf<Event>) => void;

/**
 * Handles one event. Errors of `handle` and payloads of another shape go to `refuse`, which reports them in the form
 * that this family uses; unexpected errors arrive there as "Internal server error".
 */
export function listen<Event extends ClientEvent, Shape extends z.ZodType>(
  connection: Connection,
  event: Event,
  shape: Shape & Reads<Shape, ClientMessages[Event]>,
  handle: (payload: z.output<Shape>, acknowledge: Acknowledge<Event>) => void | Promise<void>,
  refuse: (refusal: Refusal, payload: unknown, acknowledge: Acknowledge<Event>) => void,
) {
  // The widened type allows event names that are type parameters.
  const socket: Socket = connection.socket;
  socket.on<string>(event, async (payload: unknown, reply: unknown) => {
    const acknowledge: Acknowledge<Event> = (answer) => {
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
