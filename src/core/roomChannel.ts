import type { ClientEvent, ClientMessages, ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { getSocket } from './channel.ts';
import { listenToMessages, sendMessage } from './channelMessages.ts';

/** Who is in which room. Everything on a room's pages keeps the session with which they were opened. */
export interface RoomVisitor {
  roomId: string;
  token: string;
  /** UUID. A string instead of the user record, which is replaced repeatedly while the page is open. */
  userId: UserId;
}

/** Events with a room id. */
type RoomEvent = {
  [Event in ServerEvent]: 'roomId' extends keyof ServerMessages[Event] ? Event : never;
}[ServerEvent];

/** Listens to the socket messages of one room, until it is closed. */
export function openRoomChannel({ roomId, token }: Pick<RoomVisitor, 'roomId' | 'token'>) {
  const socket = getSocket(token);
  const stops: (() => void)[] = [];
  function on<Event extends ServerEvent>(event: Event, take: (message: ServerMessages[Event]) => void) {
    stops.push(listenToMessages(socket, event, take));
  }
  return {
    /** Errors without a room id are treated as this room's. */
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
    /** The server drops a disconnected socket from the room, so every new connection has to join again. */
    onConnect(join: () => void) {
      socket.on('connect', join);
      stops.push(() => socket.off('connect', join));
      if (socket.connected) join();
    },
    /**
     * Sends again what `read` returns as unanswered: now, as the answer may have come before the page was opened, and
     * whenever the connection is lost. It then goes out first on the next one, before anything that is sent because of it.
     */
    repeatUnanswered<Event extends ClientEvent>(event: Event, read: () => ClientMessages[Event] | null) {
      const repeat = () => {
        const message = read();
        if (message) sendMessage(socket, event, message);
      };
      repeat();
      socket.on('disconnect', repeat);
      stops.push(() => socket.off('disconnect', repeat));
    },
    close() {
      for (const stop of stops) stop();
    },
  };
}
