import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { finishMatch } from '../matches/finish.ts';
import { proceed } from '../matches/match.ts';
import { realtimeGames } from '../realtime/games.ts';
import type { Match, Room } from '../store/rooms.ts';
import { closeRoomIfDeserted, graceAlarm, leaveRoom } from './leave.ts';
import { memberOf } from './members.ts';
import { tellRoom } from './tell.ts';
import { graceMs } from './timing.ts';

function setAbsent(room: Readonly<Room>, userId: string, disconnectedUntil: string | null): Room {
  const members = room.members.map((member) =>
    member.userId === userId ? { ...member, disconnectedUntil } : member,
  );
  return { ...room, members };
}

/** Takes a member who is not connected out of the room unless he comes back in time. */
export function awaitReturn(context: ServerContext, room: Readonly<Room>, userId: string) {
  const until = memberOf(room, userId)?.disconnectedUntil;
  if (!until) return;
  context.alarms.set(graceAlarm(userId), Date.parse(until), () => leaveRoom(context, room, userId));
}

export function memberCameBack(context: ServerContext, userId: string) {
  const { alarms, store } = context;
  alarms.ringNow(graceAlarm(userId), () => {
    const room = store.rooms.first('member', userId);
    if (!room || !memberOf(room, userId)?.disconnectedUntil) return;
    tellRoom(context, store.rooms.put(setAbsent(room, userId, null)));
  });
}

/** The last connection of a user is gone. Where staff acted as a bot, it plays on by itself. */
export function memberWentAway(context: ServerContext, userId: string) {
  const { alarms, now, store } = context;
  const disconnectedUntil = new Date(now() + graceMs).toISOString();
  alarms.ringNow(graceAlarm(userId), () => {
    const room = store.rooms.first('member', userId);
    if (!room || memberOf(room, userId)?.isBot) return;
    const left = store.rooms.put(setAbsent(room, userId, disconnectedUntil));
    awaitReturn(context, left, userId);
    tellRoom(context, left);
  });
}

/** The time since the last change may have passed without a server, so it counts for nobody. */
function withFreshClocks({ now }: ServerContext, match: Readonly<Match>): Match {
  const ms = now() - match.changedAt;
  const { endsAt, gate, slug, state } = match;
  return {
    ...match,
    state: gameModuleOrRefuse(slug).postpone(state, ms),
    endsAt: endsAt && endsAt + ms,
    gate: gate && { ...gate, deadlineAt: gate.deadlineAt + ms },
    changedAt: now(),
  };
}

/** A new version of a game may not know what the old one kept: then the match is off, not the server. */
function resumeMatch(context: ServerContext, match: Readonly<Match>) {
  // The world of a real-time match went with the server.
  const isLost = realtimeGames.has(match.slug) && !match.gate && match.state.status === 'playing';
  if (isLost) return finishMatch(context, match, null);
  try {
    proceed(context, context.store.matches.put(withFreshClocks(context, match)));
  } catch (error) {
    console.error(`[rooms] a match of ${match.slug} could not go on`, error);
    finishMatch(context, match, null);
  }
}

/** After a restart: nobody is connected yet, everybody may come back, and the matches go on. */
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
    for (const { userId } of room.members) awaitReturn(context, room, userId);
    closeRoomIfDeserted(context, room.id);
  }
}
