import { getSocket } from '#core/channel.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { type SocketEventName, socketEvents } from '#runtime/rules/socketEvents.ts';
import type { RoomVisitor } from './roomVisit.ts';

/** Hears what the server says about one room, until it is closed. */
export function openRoomChannel({ roomId, token }: RoomVisitor) {
  const socket = getSocket(token);
  const stops: (() => void)[] = [];
  const on = <Message>(event: string, handle: (message: Message) => void) => {
    socket.on<string>(event, handle);
    stops.push(() => socket.off(event, handle));
  };
  return {
    /** Errors may come without a room; then they belong to this one. */
    listen<Message extends { roomId?: string }>(event: SocketEventName, handle: (message: Message) => void) {
      on<Message>(event, (message) => {
        if (message.roomId === undefined || message.roomId === roomId) handle(message);
      });
    },
    onRoom(show: (room: RoomRecord) => void) {
      on<RoomRecord>(socketEvents.roomState, (room) => {
        if (room.id === roomId) show(room);
      });
    },
    onConnectError: (handle: (error: Error) => void) => on('connect_error', handle),
    /** The server forgets a phone whose line breaks: every connection enters the room anew. */
    onConnect(join: () => void) {
      on('connect', join);
      if (socket.connected) join();
    },
    close() {
      for (const stop of stops) stop();
    },
  };
}
