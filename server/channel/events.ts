import { z } from 'zod';
import { socketEvents } from '#rules/socketEvents.ts';
import { matchEvents } from '../matches/matchEvents.ts';
import { inputEvents } from '../realtime/inputEvents.ts';
import { chatEvents } from '../rooms/chatEvents.ts';
import { roomEvents } from '../rooms/roomEvents.ts';
import { type ChannelFamily, listen } from './connection.ts';
import { voiceEvents } from './voice.ts';

/** Clients ask it during a match, as a lost connection is noticed by its silence only. */
const connectionEvents: ChannelFamily = (_context, connection) =>
  listen(
    connection,
    socketEvents.connectionCheck,
    z.object({}),
    (_message, acknowledge) => acknowledge(null),
    () => {},
  );

/** Every family of channel events that clients may send. */
export const channelFamilies: ChannelFamily[] = [
  connectionEvents,
  roomEvents,
  chatEvents,
  matchEvents,
  inputEvents,
  voiceEvents,
];
