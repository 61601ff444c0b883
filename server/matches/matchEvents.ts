/*
 * Connects one client's match messages to the match and room logic. Every listener pairs a message
 * shape with a handler and a refusal callback. A handler fails by throwing, and the callback
 * decides what the client hears: a rejection, a room error, an acknowledgement or nothing. The
 * user id comes from the connection, not from the payload, so a client cannot name another player.
 */
import { z } from 'zod';
import { socketEvents } from '#rules/socketEvents.ts';
import { type ChannelFamily, listen } from '../channel/connection.ts';
import { userOrRefuse } from '../players/account.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import { roomOrRefuse } from '../rooms/entry.ts';
import { cancelMatch, leaveRoom, voteToCancel } from '../rooms/leave.ts';
import { memberOf } from '../rooms/members.ts';
import { reasonOf } from '../rooms/roomEvents.ts';
import { act, passGate } from './match.ts';
import { answerSync } from './sync.ts';

const matchShape = z.object({ roomId: z.string(), matchId: z.string() });
const actionShape = matchShape.extend({
  type: z.string().max(64),
  payload: z.unknown().pipe(z.looseObject({})).optional(),
  actionId: z.string().min(1).max(64),
  baseVersion: z.int(),
});

export const matchEvents: ChannelFamily = (context, connection) => {
  const { socket, userId } = connection;
  const { now, store } = context;

  listen(
    connection,
    socketEvents.gameAction,
    actionShape,
    (action) => {
      // Runs before act, so a refused player's action never reaches the match.
      refuseDuringTimeout(userOrRefuse(store, userId), now());
      act(context, userId, action);
    },
    (refusal, payload) => {
      // The payload may be the very thing that failed, so it is parsed again here. Without both
      // ids the client could not assign the rejection to a match, and nothing is sent.
      const match = matchShape.safeParse(payload).data;
      if (!match) return;
      // Read apart from the ids: an actionId of 65 characters fails here and becomes undefined,
      // but the rejection still goes out.
      const actionId = actionShape.pick({ actionId: true }).safeParse(payload).data?.actionId;
      const reason = refusal.message === 'Invalid request' ? 'Invalid game action' : reasonOf(refusal);
      socket.emit(socketEvents.gameRejected, { ...match, actionId, reason });
    },
  );

  const stayQuiet = () => {};
  listen(
    connection,
    socketEvents.gameSyncRequest,
    matchShape,
    (reference) => answerSync(context, socket, userId, reference),
    stayQuiet,
  );
  listen(
    connection,
    socketEvents.gameClientReady,
    matchShape,
    (reference) => passGate(context, userId, reference),
    stayQuiet,
  );

  listen(
    connection,
    socketEvents.gameCancelRequest,
    matchShape,
    ({ matchId, roomId }) => {
      const room = roomOrRefuse(context, roomId);
      if (!memberOf(room, userId)) throw new Refusal('You are not a member of this room', 403);
      // A late vote about an earlier match does not count for the next one.
      if (room.matchId === null || room.matchId === matchId) voteToCancel(context, room, userId);
    },
    (refusal) => socket.emit(socketEvents.roomError, { message: reasonOf(refusal) }),
  );

  listen(
    connection,
    socketEvents.gameLeave,
    matchShape.extend({ forceCancel: z.boolean().optional(), validUntil: z.number().optional() }),
    ({ forceCancel, matchId, roomId, validUntil = Number.POSITIVE_INFINITY }, acknowledge) => {
      // The player was told that it failed, and may have changed his mind.
      if (now() > validUntil) return acknowledge({ ok: false });
      const done = () => acknowledge({ ok: true });
      if (!forceCancel) return leaveRoom(context, { id: roomId }, userId, done);
      // An account that is not found has no role and is refused too.
      if (store.users.get(userId)?.role !== 'admin') throw new Refusal('Forbidden', 403);
      const room = roomOrRefuse(context, roomId);
      done();
      // An outdated matchId has been acknowledged with ok by now, but cancels nothing.
      if (room.matchId === matchId) cancelMatch(context, room);
    },
    (refusal, _payload, acknowledge) => acknowledge({ ok: false, message: reasonOf(refusal) }),
  );
};
