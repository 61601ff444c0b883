import type { Socket } from 'socket.io-client';
import type {
  ClientEvent,
  ClientMessages,
  ServerEvent,
  ServerMessages,
} from '#runtime/rules/channel/messages.ts';

// The socket's own type checks only events that are known by name; these two are for functions that are told one.

export function sendMessage<Event extends ClientEvent>(
  socket: Pick<Socket, 'emit'>,
  event: Event,
  message: ClientMessages[Event],
) {
  socket.emit<string>(event, message);
}

/** Hears an event until the returned function is called. */
export function hearMessages<Event extends ServerEvent>(
  socket: Pick<Socket, 'on' | 'off'>,
  event: Event,
  take: (message: ServerMessages[Event]) => void,
): () => void {
  socket.on<string>(event, take);
  return () => socket.off<string>(event, take);
}
