import { getGameDefinition } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { failureNotice } from '../matches/failure.ts';
import { finishMatch } from '../matches/finish.ts';
import { proceedNow } from '../matches/match.ts';
import { realtimeGames } from '../realtime/games.ts';
import { isAtGateway } from '../shop/payments.ts';
import type { Match, Room, RoomMember } from '../store/rooms.ts';
import { keepAbsenceNotice } from './absence.ts';
import { closeRoomIfDeserted, graceAlarm, leaveRoom } from './leave.ts';
import { memberOf } from './members.ts';
import { viewOf } from './records.ts';
import { tellRoom } from './tell.ts';
import { graceMs } from './timing.ts';

/** How exactly the server knows after a crash when it stopped. */
const pulseMs = 5000;

function changeMember(room: Readonly<Room>, userId: UserId, change: Partial<RoomMember>): Room {
  const members = room.members.map((member) =>
    member.userId === userId ? { ...member, ...change } : member,
  );
  return { ...room, members };
}

/** Whether the gateway has taken this member out of his match; it brings him back. */
function isPaying(
  context: ServerContext,
  { disconnectedUntil, joinedAt, returnedAt = joinedAt, userId }: RoomMember,
): boolean {
  if (!disconnectedUntil) return false;
  const leftAt = Date.parse(disconnectedUntil) - graceMs;
  return isAtGateway(context, userId, { cameAt: Date.parse(returnedAt), leftAt });
}

/**
 * The match whose people are all away, if the first who stays away would lose it to the others; `until` is when the last
 * of them may still come back.
 */
function findDesertedMatch(context: ServerContext, roomId: string): { match: Match; until: number } | null {
  const { matches, rooms } = context.store;
  const room = rooms.get(roomId);
  const match = matches.get(room?.matchId ?? '');
  if (!room || !match || getGameDefinition(match.slug)?.midMatchLeave !== 'finish_match') return null;
  if (gameModuleOrRefuse(match.slug).ending(match.state)) return null;
  const people = room.members.filter(({ isBot }) => !isBot);
  const returns = people.flatMap((member) => {
    if (!member.disconnectedUntil) return [];
    return isPaying(context, member) ? context.now() + graceMs : Date.parse(member.disconnectedUntil);
  });
  if (people.length < 2 || returns.length < people.length) return null;
  return { match, until: Math.max(...returns) };
}

/** Starts the grace period of a disconnected member; he leaves the room when it ends. */
export function startGracePeriod(context: ServerContext, room: Readonly<Room>, userId: UserId) {
  const { alarms, now, store } = context;
  const until = memberOf(room, userId)?.disconnectedUntil;
  if (!until) return;
  const end = () => {
    const latest = store.rooms.get(room.id);
    const member = latest && memberOf(latest, userId);
    if (latest?.matchId && member && isPaying(context, member)) return beginAbsence(context, latest, userId);
    // Nobody wins against others who are away too; whoever returns first does.
    const deserted = findDesertedMatch(context, room.id);
    if (deserted && deserted.until > now()) return alarms.set(graceAlarm(userId), deserted.until, end);
    if (deserted) finishMatch(context, deserted.match, null);
    keepAbsenceNotice(context, room.id, userId);
    leaveRoom(context, room, userId);
  };
  alarms.set(graceAlarm(userId), Date.parse(until), end);
}

function beginAbsence(context: ServerContext, room: Readonly<Room>, userId: UserId) {
  const disconnectedUntil = new Date(context.now() + graceMs).toISOString();
  const left = context.store.rooms.put(changeMember(room, userId, { disconnectedUntil }));
  startGracePeriod(context, left, userId);
  tellRoom(context, left);
}

export function memberReconnected(context: ServerContext, userId: UserId) {
  const { alarms, now, store } = context;
  alarms.runNow(graceAlarm(userId), () => {
    const room = store.rooms.first('member', userId);
    if (!room || !memberOf(room, userId)?.disconnectedUntil) return;
    const returnedAt = new Date(now()).toISOString();
    const present = store.rooms.put(changeMember(room, userId, { disconnectedUntil: null, returnedAt }));
    tellRoom(context, present);
    // The others may have stayed only because everybody was away.
    for (const member of present.members) startGracePeriod(context, present, member.userId);
  });
}

/** The user's last socket has closed. A bot that staff acted as plays by itself again. */
export function memberDisconnected(context: ServerContext, userId: UserId) {
  const { alarms, now, store } = context;
  alarms.runNow(graceAlarm(userId), () => {
    const room = store.rooms.first('member', userId);
    if (!room) return;
    if (memberOf(room, userId)?.isBot) {
      if (room.matchId) proceedNow(context, room.matchId);
      // The staff member may only have reloaded the page.
      alarms.set(graceAlarm(userId), now() + graceMs, () => closeRoomIfDeserted(context, room.id));
      return;
    }
    beginAbsence(context, room, userId);
  });
}

/**
 * Restarts the clocks that run since the last change, as players need time to reconnect. The match's time limit goes on
 * from where the server stopped.
 */
function withFreshClocks({ now, store }: ServerContext, match: Readonly<Match>): Match {
  const ms = now() - match.changedAt;
  const downMs = now() - Math.max(match.changedAt, store.matchPulses.get('latest')?.at ?? 0);
  const { endsAt, gate, slug, state } = match;
  return {
    ...match,
    state: gameModuleOrRefuse(slug).postpone(state, ms, downMs),
    endsAt: endsAt && endsAt + downMs,
    gate: gate && { ...gate, deadlineAt: gate.deadlineAt + ms },
    changedAt: now(),
  };
}

/** A new version of a game may fail on an old state: then only this match is cancelled. */
function resumeMatch(context: ServerContext, match: Readonly<Match>) {
  // The simulation of a real-time match is in memory only, so a restart loses it.
  const isLost = realtimeGames.has(match.slug) && !match.gate && match.state.status === 'playing';
  if (isLost) return finishMatch(context, match, null);
  let resumed: Match;
  try {
    resumed = withFreshClocks(context, match);
    for (const { userUuid } of match.players) viewOf(resumed, userUuid);
  } catch (error) {
    console.error(`[rooms] a match of ${match.slug} could not go on`, error);
    return finishMatch(context, match, null, failureNotice);
  }
  context.store.matches.put(resumed);
  proceedNow(context, match.id);
}

/** After a restart: all members are disconnected and get a grace period; matches go on. */
export function resumeRooms(context: ServerContext) {
  const { now, store } = context;
  const disconnectedUntil = new Date(now() + graceMs).toISOString();
  store.change(() => {
    for (const room of [...store.rooms.all()]) {
      const members = room.members.map((member) =>
        member.isBot ? member : { ...member, disconnectedUntil },
      );
      store.rooms.put({ ...room, members });
    }
  });
  for (const match of [...store.matches.all()]) resumeMatch(context, match);
  for (const room of [...store.rooms.all()]) {
    for (const { userId } of room.members) startGracePeriod(context, room, userId);
    closeRoomIfDeserted(context, room.id);
  }
  context.alarms.repeat('match pulse', pulseMs, () => {
    if (store.matches.size > 0) store.matchPulses.put({ id: 'latest', at: now() });
  });
}
