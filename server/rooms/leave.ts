import { getGameDefinition } from '#rules/catalogue.ts';
import { usesPlacementPoints } from '#rules/matchPoints.ts';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { runGame } from '../games/failure.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { playBeganAt } from '../matches/clocks.ts';
import { giveBackStart } from '../matches/dailyStarts.ts';
import { cancelFailedMatch } from '../matches/failure.ts';
import { finishMatch } from '../matches/finish.ts';
import { tellGate } from '../matches/gate.ts';
import { advance, announceState, proceedNow } from '../matches/match.ts';
import { Refusal } from '../refusal.ts';
import type { Match, MatchPlayer, Room } from '../store/rooms.ts';
import { archiveChat } from './closedChats.ts';
import { hasHumans, isImpersonated, memberOf, withoutMember } from './members.ts';
import { tellMembers, tellRoom } from './tell.ts';

/** A match that somebody's leaving ends within this time of its start is nobody's victory. */
const shortestMatchMs = 10_000;
/** Who leaves the lobby within this time of a match's start may not have seen that it has begun. */
const unseenMs = 3000;
const tooSoonNotice = 'بازی در همان آغاز نیمه‌کاره ماند و لغو شد.';

/** Deletes the room and its running match; nobody's points change. */
function deleteRoom({ alarms, store }: ServerContext, { id, matchId }: Readonly<Room>) {
  store.change(() => {
    if (matchId) store.matches.delete(matchId);
    store.rooms.delete(id);
    archiveChat(store, id);
  });
  if (matchId) alarms.clear(matchId);
}

/** People who were out before they left have earned the points of their place, though only bots play on. */
function rewardEliminated(context: ServerContext, { matchId }: Readonly<Room>) {
  const { now, random, store } = context;
  const match = store.matches.get(matchId ?? '');
  if (!match || !usesPlacementPoints(match.slug)) return;
  if (!match.players.some(({ isBot, wasOut }) => wasOut && !isBot)) return;
  const { ending, onTimeLimit } = gameModuleOrRefuse(match.slug);
  try {
    const state = ending(match.state) ? match.state : onTimeLimit(match.state, { now: now(), random });
    finishMatch(context, match, ending(state));
  } catch (error) {
    cancelFailedMatch(context, match.id, error);
  }
}

/**
 * Deletes a room that has no people left, not even staff who act as a bot; one that bots have opened stays while a bot is
 * in it.
 */
export function closeRoomIfDeserted(context: ServerContext, roomId: string) {
  const { store } = context;
  const room = store.rooms.get(roomId);
  if (!room || hasHumans(room) || (room.fake && room.members.length > 0)) return;
  if (room.members.some(({ userId }) => isImpersonated(context, userId))) return;
  rewardEliminated(context, room);
  deleteRoom(context, store.rooms.get(roomId) ?? room);
}

/** Deletes a room and sends its members away with a Persian notice. `settle` belongs to the same transaction. */
export function closeRoom(
  context: ServerContext,
  room: Readonly<Room>,
  closingNotice: string,
  settle = () => {},
) {
  for (const { userId } of room.members) {
    context.voice.leave(userId);
    context.alarms.clear(graceAlarm(userId));
  }
  context.store.change(() => {
    settle();
    deleteRoom(context, room);
  });
  const reason = { roomId: room.id, code: 'ROOM_NOT_FOUND', message: 'Room not found', closingNotice };
  tellMembers(context, room, socketEvents.roomError, reason);
}

/** What a player's leaving makes of his match. */
interface Departure {
  match: Match;
  hasNewState: boolean;
  /** It has ended the match, which had hardly begun: friends could collect victories that way. */
  endsTooSoon: boolean;
}

function withoutPlayer(context: ServerContext, match: Readonly<Match>, userId: UserId): Departure {
  const now = context.now();
  const { ending, isOut, leave } = gameModuleOrRefuse(match.slug);
  const { world } = context.live.matches.get(match.id) ?? {};
  const wasOut = isOut?.(match.state, userId) ?? runGame(() => world?.isOut?.(userId)) ?? false;
  const players = match.players.map((player) =>
    player.userUuid === userId ? { ...player, hasLeft: true, wasOut } : player,
  );
  const left = { ...match, players };
  const state = leave(match.state, userId, { now, random: context.random });
  // Without a new version, moves that are on their way stay valid.
  if (state === match.state) return { match: left, hasNewState: false, endsTooSoon: false };
  const endsTooSoon = ending(state) !== null && now < (playBeganAt(match) ?? now) + shortestMatchMs;
  return { match: advance(context, left, state), hasNewState: true, endsTooSoon };
}

/** Null when there is no match any more: a decided one counts as won or lost, not as left. */
function leaveMatch(context: ServerContext, match: Readonly<Match>, userId: UserId): Departure | null {
  try {
    const ending = gameModuleOrRefuse(match.slug).ending(match.state);
    if (!ending) return withoutPlayer(context, match, userId);
    finishMatch(context, match, ending);
  } catch (error) {
    cancelFailedMatch(context, match.id, error);
  }
  return null;
}

/** Cancels a match that has hardly begun; for those who stayed it does not count as one of the day. */
function cancelEarly(
  context: ServerContext,
  match: Readonly<Match>,
  hasStayed: (player: MatchPlayer) => boolean,
  notice?: string,
) {
  const stayed = match.players.filter(hasStayed);
  finishMatch(context, match, null, notice, () => giveBackStart(context.store, match, stayed));
}

/** The others play on, or the match ends. */
function goOnWithout(context: ServerContext, { endsTooSoon, hasNewState, match }: Departure) {
  if (match.gate) tellGate(context, match);
  if (endsTooSoon) {
    const hasStayed = ({ hasLeft }: MatchPlayer) => !hasLeft;
    context.alarms.runNow(match.id, () => cancelEarly(context, match, hasStayed, tooSoonNotice));
  } else if (hasNewState) announceState(context, match, { type: 'match.player_left' });
  else proceedNow(context, match.id);
}

/**
 * Removes a member from the room and from its running match for good. `acknowledge` is called before any message about
 * it is sent.
 */
export function leaveRoom(
  context: ServerContext,
  { id: roomId }: Pick<Room, 'id'>,
  userId: UserId,
  acknowledge = () => {},
) {
  const { alarms, now, store } = context;
  const joined = store.rooms.get(roomId);
  if (!joined || !memberOf(joined, userId)) return acknowledge();
  const running = store.matches.get(joined.matchId ?? '');
  const departure = running ? leaveMatch(context, running, userId) : null;
  const room = store.rooms.get(roomId) ?? joined;
  const remaining = withoutMember(room, userId, now());
  store.change(() => {
    store.rooms.put(remaining);
    if (departure) store.matches.put(departure.match);
  });
  alarms.clear(graceAlarm(userId));
  context.voice.leave(userId);
  acknowledge();

  const { fullName = '', userId: handle = '' } = store.users.get(userId) ?? {};
  const match = departure && { id: departure.match.id, playerName: fullName || handle };
  const news = { roomId, userId, ...(match && { match }) };
  tellMembers(context, remaining, socketEvents.roomUserLeft, news);
  context.tellUser(userId, socketEvents.roomUserLeft, news);
  if (departure) goOnWithout(context, departure);
  // When this ended the match, `finishMatch` has sent the room's state already.
  const after = store.rooms.get(roomId);
  if (after?.matchId === remaining.matchId) tellRoom(context, after);
  alarms.runNow(`left:${roomId}`, () => closeRoomIfDeserted(context, roomId));
  cancelIfAgreed(context, roomId);
}

/**
 * Removes a member who leaves the lobby. If a match has started just now, which he may not have seen, nobody loses points:
 * one that would end without him is cancelled. With `onlyWaiting` he does not leave a match that began earlier.
 */
export function leaveLobby(
  context: ServerContext,
  roomId: string,
  userId: UserId,
  onlyWaiting: boolean,
  acknowledge: () => void,
) {
  const { now, store } = context;
  const room = store.rooms.get(roomId);
  const match = store.matches.get(room?.matchId ?? '');
  if (room && match && memberOf(room, userId)) {
    const isUnseen = now() < match.startedAt + unseenMs;
    if (onlyWaiting && !isUnseen) {
      throw new Refusal('بازی پیش از خروج شما شروع شده است.', 409, { code: 'MATCH_HAS_BEGUN' });
    }
    const isForfeit = getGameDefinition(match.slug)?.midMatchLeave === 'finish_match';
    if (isForfeit && isUnseen) cancelEarly(context, match, ({ userUuid }) => userUuid !== userId);
  }
  leaveRoom(context, { id: roomId }, userId, acknowledge);
}

export const graceAlarm = (userId: UserId) => `grace:${userId}`;

/** Ends the running match without a result, so that nobody's points change. A decided match keeps its result. */
export function cancelMatch(context: ServerContext, room: Readonly<Room>) {
  const match = context.store.matches.get(room.matchId ?? '');
  if (match) finishMatch(context, match, gameModuleOrRefuse(match.slug).ending(match.state));
}

/** Cancels when all people agree, including disconnected ones within their grace period. Bots always agree. */
function cancelIfAgreed(context: ServerContext, roomId: string) {
  context.alarms.runNow(`agreed:${roomId}`, () => {
    const room = context.store.rooms.get(roomId);
    if (!room || !hasHumans(room)) return;
    if (room.members.every(({ cancelRequested, isBot }) => isBot || cancelRequested))
      cancelMatch(context, room);
  });
}

/** Toggles the member's vote to cancel the match, which ends when all people agree. */
export function voteToCancel(context: ServerContext, room: Readonly<Room>, userId: UserId) {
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
