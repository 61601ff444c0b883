import type { Socket } from 'socket.io-client';
import type { VoiceClientMessages } from '#runtime/rules/channel/voice.ts';
import type { Channel } from '../channel.ts';
import { voiceStore } from './store.ts';

/** The channel as the room's voice uses it. */
let line: Channel | null = null;

export function setLine(socket: Channel | null) {
  line = socket;
}

/** The socket while it is connected. */
export const openLine = () => (line?.connected ? line : null);

/** Tells the server something about the user in the room; without a line nobody needs to know. */
export function tellRoom<Event extends keyof VoiceClientMessages>(
  event: Event,
  message: Omit<VoiceClientMessages[Event], 'roomId'>,
) {
  const { roomId } = voiceStore.getState();
  const socket: Socket | null = openLine();
  if (roomId) socket?.emit<string>(event, { roomId, ...message });
}
