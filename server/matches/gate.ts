/*
 * Builds the message that tells a room how far the loading of a match has come, and sends it to
 * the members while the room still exists. Players who left are omitted, and a match without a
 * gate gets the present time as its deadline.
 */
import type { LoadingGate } from '#rules/records/match.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { tellMembers } from '../rooms/tell.ts';
import type { Match } from '../store/rooms.ts';
import { readsTutorial } from './newcomers.ts';

export function gateRecord(context: ServerContext, match: Readonly<Match>, phase = 'waiting'): LoadingGate {
  const { now } = context;
  const { deadlineAt = now(), readyIds = [] } = match.gate ?? {};
  return {
    roomId: match.roomId,
    matchId: match.id,
    gameSlug: match.slug,
    phase,
    players: match.players
      .filter(({ hasLeft }) => !hasLeft)
      .map((player) => {
        const { avatarUrl = null, isBot, userId, userUuid } = player;
        // Play can begin at the deadline without everybody's answer, so 'started' marks even those
        // as ready who never reported.
        const isReady = phase === 'started' || isBot || readyIds.includes(userUuid);
        const isNewcomer = readsTutorial(context, match, player);
        return { userUuid, userId, avatarUrl, isReady, isNewcomer };
      }),
    deadlineAt,
    serverTime: now(),
  };
}

export const tellGate = (context: ServerContext, match: Readonly<Match>, phase?: string) => {
  const room = context.store.rooms.get(match.roomId);
  if (room) tellMembers(context, room, socketEvents.gameLoadingState, gateRecord(context, match, phase));
};
