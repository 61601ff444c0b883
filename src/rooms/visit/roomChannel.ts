import { getSocket } from '#core/channel.ts';
import { hearMessages } from '#core/channelMessages.ts';
import type { ServerEvent, ServerMessages } from '#runtime/rules/channel/messages.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import type { RoomVisitor } from './roomVisit.ts';

/** Those that say which room they are about. */
type RoomEvent = {
  [Event in ServerEvent]: 'roomId' extends keyof ServerMessages[Event] ? Event : never;
}[ServerEvent];

/** Hears what the server says about one room, until it is closed. */
export function openRoomChannel({ roomId, token }: RoomVisitor) {
  const socket = getSocket(token);
  const stops: (() => void)[] = [];
  function on<Event extends ServerEvent>(event: Event, take: (message: ServerMessages[Event]) => void) {
    stops.push(hearMessages(socket, event, take));
  }
  return {
    /** Errors may come without a room; then they belong to this one. */
    listen<Event extends RoomEvent>(event: Event, take: (message: ServerMessages[Event]) => void) {
      on(event, (message) => {
        if (message.roomId === undefined || message.roomId === roomId) take(message);
      });
    },
    onRoom(show: (room: RoomRecord) => void) {
      on(socketEvents.roomState, (room) => {
        if (room.id === roomId) show(room);
      });
    },
    onConnectError(take: (error: Error) => void) {
      socket.on('connect_error', take);
      stops.push(() => socket.off('connect_error', take));
    },
    /** The server forgets a phone whose line breaks: every connection enters the room anew. */
    onConnect(join: () => void) {
      socket.on('connect', join);
      stops.push(() => socket.off('connect', join));
      if (socket.connected) join();
    },
    close() {
      for (const stop of stops) stop();
    },
  };
}
