import type { Socket } from 'socket.io-client';
import type { ClientEvent, ClientMessages, ServerEvent, ServerMessages } from '#rules/channel/messages.ts';

// `emit` and `on` of the typed socket accept only literal event names; these two functions also take a type parameter.

export function sendMessage<Event extends ClientEvent>(
  socket: Pick<Socket, 'emit'>,
  event: Event,
  message: ClientMessages[Event],
) {
  socket.emit<string>(event, message);
}

/** Adds a listener; call the returned function to remove it. */
export function listenToMessages<Event extends ServerEvent>(
  socket: Pick<Socket, 'on' | 'off'>,
  event: Event,
  take: (message: ServerMessages[Event]) => void,
): () => void {
  socket.on<string>(event, take);
  return () => socket.off<string>(event, take);
}
