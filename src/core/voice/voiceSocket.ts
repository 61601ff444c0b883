import type { Socket } from 'socket.io-client';
import type { VoiceClientMessages } from '#rules/channel/voice.ts';
import type { Channel } from '../channel.ts';
import { voiceStore } from './store.ts';

/** The socket as the room's voice chat uses it. */
let voiceSocket: Channel | null = null;

export function setVoiceSocket(socket: Channel | null) {
  voiceSocket = socket;
}

/** The socket if it is connected, else null. */
export const connectedVoiceSocket = () => (voiceSocket?.connected ? voiceSocket : null);

/** Sends a change of the user's own state. Without a connection it is dropped, as nobody needs it. */
export function sendVoiceEvent<Event extends keyof VoiceClientMessages>(
  event: Event,
  message: Omit<VoiceClientMessages[Event], 'roomId'>,
) {
  const { roomId } = voiceStore.getState();
  const socket: Socket | null = connectedVoiceSocket();
  if (roomId) socket?.emit<string>(event, { roomId, ...message });
}
