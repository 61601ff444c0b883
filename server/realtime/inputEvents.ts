import { socketEvents } from '#rules/socketEvents.ts';
import type { ChannelFamily } from '../channel/connection.ts';
import { listenEarly } from '../channel/socketInternals.ts';
import { timeoutRefusal } from '../players/restrictions.ts';
import { playerReconnected, takeInput } from './live.ts';
import { readInput } from './readInput.ts';

/** Invalid inputs are dropped without an error: nobody waits for an answer. */
export const inputEvents: ChannelFamily = (context, { socket, userId }) => {
  // Sequence numbers come from the client's clock, so they are compared within one socket only.
  let lastSeq = 0;
  playerReconnected(context, userId);

  listenEarly(socket, socketEvents.gameInput, (message) => {
    const read = readInput(message);
    if (!read || read.input.seq <= lastSeq || (read.input.pose && read.input.pose.id !== userId)) return;
    const user = context.store.users.get(userId);
    if (!user || timeoutRefusal(user, context.now())) return;
    lastSeq = read.input.seq;
    takeInput(context, userId, read, read.input);
  });
};
