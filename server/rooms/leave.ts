import { socketEvents } from '#runtime/rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { finishMatch } from '../matches/finish.ts';
import { advance, announceState } from '../matches/match.ts';
import { Refusal } from '../refusal.ts';
import type { Match, Room } from '../store/rooms.ts';
import { hasHumans, memberOf, withoutMember } from './members.ts';
import { tellMembers, tellRoom } from './tell.ts';

/** Bots don't keep a room open. */
export function closeRoomIfDeserted({ alarms, store }: ServerContext, roomId: string) {
  const room = store.rooms.get(roomId);
  if (!room || hasHumans(room)) return;
  store.change(() => {
    if (room.matchId) store.matches.delete(room.matchId);
    store.rooms.delete(roomId);
  });
  if (room.matchId) alarms.clear(room.matchId);
}

/** The match as it goes on, or ends, without this player. */
function withoutPlayer(context: ServerContext, match: Readonly<Match>, userId: string): Match {
  const { now, random } = context;
  const { leave } = gameModuleOrRefuse(match.slug);
  const players = match.players.map((player) =>
    player.userUuid === userId ? { ...player, hasLeft: true } : player,
  );
  const state = leave(match.state, userId, { now: now(), random });
  return advance(context, { ...match, players }, state);
}

/**
 * Takes a member out of the room and, while one runs, out of the match for good. `acknowledge` tells the
 * leaver before any news that follows.
 */
export function leaveRoom(
  context: ServerContext,
  { id: roomId }: Pick<Room, 'id'>,
  userId: string,
  acknowledge = () => {},
) {
  const { alarms, now, store } = context;
  const joined = store.rooms.get(roomId);
  if (!joined || !memberOf(joined, userId)) return acknowledge();
  const running = store.matches.get(joined.matchId ?? '');
  // A match that is decided already is lost or won, not left.
  const ending = running && gameModuleOrRefuse(running.slug).ending(running.state);
  if (running && ending) finishMatch(context, running, ending);

  const room = store.rooms.get(roomId) ?? joined;
  const left = running && !ending ? withoutPlayer(context, running, userId) : null;
  const remaining = withoutMember(room, userId, now());
  store.change(() => {
    store.rooms.put(remaining);
    if (left) store.matches.put(left);
  });
  alarms.clear(graceAlarm(userId));
  context.voice.leave(userId);
  acknowledge();

  const { fullName = '', userId: handle = '' } = store.users.get(userId) ?? {};
  const match = left && { id: left.id, playerName: fullName || handle };
  const news = { roomId, userId, ...(match && { match }) };
  tellMembers(context, remaining, socketEvents.roomUserLeft, news);
  context.tellUser(userId, socketEvents.roomUserLeft, news);
  if (left) announceState(context, left, { type: 'match.player_left' });
  // Where that ended the match, everybody has heard of the room already.
  const after = store.rooms.get(roomId);
  if (after?.matchId === remaining.matchId) tellRoom(context, after);
  alarms.ringNow(`left:${roomId}`, () => closeRoomIfDeserted(context, roomId));
  cancelIfAgreed(context, roomId);
}

export const graceAlarm = (userId: string) => `grace:${userId}`;

/** Ends the running match without winners, at no cost for anybody. */
export function cancelMatch(context: ServerContext, room: Readonly<Room>) {
  const match = context.store.matches.get(room.matchId ?? '');
  if (match) finishMatch(context, match, null);
}

/** Whoever lost the connection has a vote too, for as long as they may come back. Bots agree to everything. */
function cancelIfAgreed(context: ServerContext, roomId: string) {
  context.alarms.ringNow(`agreed:${roomId}`, () => {
    const room = context.store.rooms.get(roomId);
    if (!room || !hasHumans(room)) return;
    if (room.members.every(({ cancelRequested, isBot }) => isBot || cancelRequested))
      cancelMatch(context, room);
  });
}

/** Flips the member's vote; when all people of the match agree, it is off. */
export function voteToCancel(context: ServerContext, room: Readonly<Room>, userId: string) {
  if (!room.matchId) throw new Refusal('Cancel requests are only available during games', 409);
  const voted = context.store.rooms.put({
    ...room,
    members: room.members.map((member) =>
      member.userId === userId ? { ...member, cancelRequested: !member.cancelRequested } : member,
    ),
  });
  tellRoom(context, voted);
  cancelIfAgreed(context, room.id);
}
