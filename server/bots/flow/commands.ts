/*
 * Carries out the command that a document gives a bot, by looking it up in a table of functions
 * that act with the bot's own id. A Refusal ends in runCommand, so its caller goes on as if the
 * command had succeeded, while other errors reach it.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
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
  (context: ServerContext, place: Place, heard: HeardMessage | null) => void | Promise<void>
> = {
  ready(context, { bot, member, room }) {
    if (!member.isReady && !room.matchId) setReady(context, room, bot.id, true);
  },
  start: (context, { bot, room }) => startMatch(context, room, bot.id),
  leave: (context, { bot, room }) => leaveRoom(context, room, bot.id),
  report(context, { bot }, heard) {
    // A run that no message began has nobody to report.
    if (!heard) return;
    reportPlayer(context, bot.id, heard.message.userUuid, heard.text.slice(0, reportReasonLength));
  },
  async 'accept-all-friends'(context, { bot }) {
    const waiting = requestList(bot.id, 'received', 'waiting');
    const findNext = () => context.store.friendRequests.last('list', waiting);
    // Searches afresh each round, so requests that arrive meanwhile are accepted too. The loop
    // ends only because an answered request no longer counts as waiting.
    for (let request = findNext(); request; request = findNext()) {
      answerRequest(context, bot.id, request.id, 'accepted');
      // Thousands at once would hold up the running matches.
      await nextTurn();
    }
  },
  none() {},
};

/** Does nothing when the room's rules do not allow it. */
export async function runCommand(
  context: ServerContext,
  command: BotCommand,
  place: Place,
  heard: HeardMessage | null,
) {
  try {
    // Without this await, a Refusal from an asynchronous command would escape the catch.
    await commands[command](context, place, heard);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
}
