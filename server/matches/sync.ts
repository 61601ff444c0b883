import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ChannelSocket } from '../channel/connection.ts';
import type { ServerContext } from '../context.ts';
import { sendLatestSnapshot } from '../realtime/live.ts';
import { memberOf, playsIn } from '../rooms/members.ts';
import { roomRecord, viewOf } from '../rooms/records.ts';
import type { Match, Room } from '../store/rooms.ts';
import { gateRecord } from './gate.ts';

function tellMatch(context: ServerContext, socket: ChannelSocket, userId: UserId, match: Readonly<Match>) {
  socket.emit(socketEvents.gameSync, {
    roomId: match.roomId,
    matchId: match.id,
    gameSlug: match.slug,
    version: match.version,
    state: viewOf(match, userId),
    serverTime: context.now(),
    loadingGate: match.gate !== null,
  });
  sendLatestSnapshot(context, socket, match.id);
  if (match.gate) socket.emit(socketEvents.gameLoadingState, gateRecord(context, match));
}

interface Visitor {
  socket: ChannelSocket;
  userId: UserId;
  /** Since when the socket receives the user's messages. */
  joinedAt: number;
}

/**
 * Sends the result again to a member who has reconnected since: the old socket may have been dead when it was sent. A
 * page that still shows the match has missed it, even if another page of the user has not.
 */
function tellMissedResult(
  { store }: ServerContext,
  { joinedAt, socket, userId }: Visitor,
  room: Room,
  shownMatchId: string | undefined,
) {
  const { lastFinish } = room;
  if (!lastFinish) return;
  const { at, message, unseenBy } = lastFinish;
  const isUnseen = unseenBy.includes(userId);
  if (isUnseen) {
    const others = unseenBy.filter((id) => id !== userId);
    store.rooms.put({ ...room, lastFinish: { ...lastFinish, unseenBy: others } });
  }
  if (message.matchId === shownMatchId || (isUnseen && joinedAt >= Date.parse(at))) {
    socket.emit(socketEvents.gameFinished, message);
  }
}

/** Everything that a page needs to show the room and its match, whatever it has missed. */
export function tellBundle(
  context: ServerContext,
  visitor: Visitor,
  roomId: string,
  shownMatchId: string | undefined,
) {
  const { store } = context;
  const { socket, userId } = visitor;
  const room = store.rooms.get(roomId);
  if (!room) return;
  const match = store.matches.get(room.matchId ?? '');
  if (match && playsIn(match, userId)) tellMatch(context, socket, userId, match);
  tellMissedResult(context, visitor, room, shownMatchId);
  socket.emit(socketEvents.roomState, roomRecord(context, room));
}

/** Answers a page that missed a state; the match may be over by then. */
export function answerSync(
  context: ServerContext,
  socket: ChannelSocket,
  userId: UserId,
  { matchId, roomId }: { matchId: string; roomId: string },
) {
  const match = context.store.matches.get(matchId);
  if (match?.roomId === roomId && playsIn(match, userId)) return tellMatch(context, socket, userId, match);
  const room = context.store.rooms.get(roomId);
  if (room && memberOf(room, userId)) {
    socket.emit(socketEvents.roomState, roomRecord(context, room));
  }
}
