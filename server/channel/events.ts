import { matchEvents } from '../matches/matchEvents.ts';
import { inputEvents } from '../realtime/inputEvents.ts';
import { chatEvents } from '../rooms/chatEvents.ts';
import { roomEvents } from '../rooms/roomEvents.ts';
import type { ChannelFamily } from './connection.ts';
import { voiceEvents } from './voice.ts';

/** Every family of channel events that clients may send. */
export const channelFamilies: ChannelFamily[] = [
  roomEvents,
  chatEvents,
  matchEvents,
  inputEvents,
  voiceEvents,
];
