import type { Socket } from 'socket.io-client';
import type { SocketEventName } from '#runtime/rules/socketEvents.ts';
import { voiceStore } from './store.ts';

/** The channel as the room's voice uses it. */
let line: Socket | null = null;

export function setLine(socket: Socket | null) {
  line = socket;
}

/** The socket while it is connected. */
export const openLine = () => (line?.connected ? line : null);

/** Tells the server something about the user in the room; without a line nobody needs to know. */
export function tellRoom(event: SocketEventName, message: object = {}) {
  const { roomId } = voiceStore.getState();
  if (roomId) openLine()?.emit(event, { roomId, ...message });
}
