import type { BotCommand } from '#rules/records/botFlow.ts';
import type { ServerContext } from '../../context.ts';
import { startMatch } from '../../matches/start.ts';
import { Refusal } from '../../refusal.ts';
import { setReady } from '../../rooms/commands.ts';
import { leaveRoom } from '../../rooms/leave.ts';
import { answerRequest } from '../../social/friends.ts';
import { reportPlayer, reportReasonLength } from '../../social/reports.ts';
import { requestList } from '../../store/social.ts';
import type { HeardMessage } from './memory.ts';
import type { Place } from './place.ts';

const commands: Record<
  BotCommand,
  (context: ServerContext, place: Place, heard: HeardMessage | null) => void
> = {
  ready(context, { bot, member, room }) {
    if (!member.isReady && !room.matchId) setReady(context, room, bot.id, true);
  },
  start: (context, { bot, room }) => startMatch(context, room, bot.id),
  leave: (context, { bot, room }) => leaveRoom(context, room, bot.id),
  report(context, { bot }, heard) {
    if (!heard) return;
    reportPlayer(context, bot.id, heard.message.userUuid, heard.text.slice(0, reportReasonLength));
  },
  'accept-all-friends'(context, { bot }) {
    for (const { id } of context.store.friendRequests.find(
      'list',
      requestList(bot.id, 'received', 'waiting'),
    )) {
      answerRequest(context, bot.id, id, 'accepted');
    }
  },
  none() {},
};

/** Does nothing when the room's rules do not allow it. */
export function runCommand(
  context: ServerContext,
  command: BotCommand,
  place: Place,
  heard: HeardMessage | null,
) {
  try {
    commands[command](context, place, heard);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
}
