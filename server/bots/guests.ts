import {
  botAutoJoinLowDelaySeconds,
  botAutoJoinLowPoints,
  botAutoJoinMidDelaySeconds,
  botAutoJoinMidPoints,
} from '#runtime/rules/administrativeDefaults.ts';
import type { ServerContext } from '../context.ts';
import { setReady } from '../rooms/commands.ts';
import { joinRefusal, joinRoom } from '../rooms/entry.ts';
import { leaveRoom } from '../rooms/leave.ts';
import { hasHumans, isActedAs } from '../rooms/members.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { playersOf } from '../rooms/records.ts';
import { botReadyMs, botRoundMs } from '../rooms/timing.ts';
import { scoreKey } from '../store/games.ts';
import type { Room } from '../store/rooms.ts';

/** New players get bots sooner. */
function joinDelaySeconds({ store }: ServerContext, { gameId, ownerId }: Readonly<Room>): number {
  const points = store.gameScores.get(scoreKey(ownerId, gameId))?.score ?? 0;
  if (points < botAutoJoinLowPoints) return botAutoJoinLowDelaySeconds;
  if (points < botAutoJoinMidPoints) return botAutoJoinMidDelaySeconds;
  return readPlaySettings(store).bots.joinAfterEmptySeconds;
}

function wantsBot(context: ServerContext, room: Readonly<Room>): boolean {
  const { now, store } = context;
  return (
    readPlaySettings(store).bots.autoJoinEnabled &&
    room.members.length < playersOf(room.slug).maxPlayers &&
    room.settings.privateRoom !== true &&
    hasHumans(room) &&
    !room.members.some(({ userId }) => store.users.get(userId)?.botBanned) &&
    now() >= Date.parse(room.quietSince) + joinDelaySeconds(context, room) * 1000
  );
}

function findFreeBot(context: ServerContext, room: Readonly<Room>) {
  const { random, store, whereabouts } = context;
  const free = store.users
    .find('role', 'bot')
    .filter(
      (user) =>
        !user.bot?.excludedGames.includes(room.slug) &&
        !whereabouts.has(user.id) &&
        !isActedAs(context, user.id) &&
        joinRefusal(context, user, room) === null,
    );
  return free[Math.floor(random() * free.length)];
}

/** One step of the bots in a waiting room: leave after a match, become ready, or take a free seat. */
function tendRoom(context: ServerContext, room: Readonly<Room>) {
  const now = context.now();
  const { least, most } = botReadyMs;
  const bots = room.members.filter(({ isBot, userId }) => isBot && !isActedAs(context, userId));
  const leaving = bots.find(({ leavesAt }) => leavesAt && now >= Date.parse(leavesAt));
  if (leaving) return leaveRoom(context, room, leaving.userId);
  const isDecided = (joinedAt: string) =>
    now >= Date.parse(joinedAt) + least + context.random() * (most - least);
  const unready = bots.find(
    ({ isReady, joinedAt, leavesAt }) => !isReady && !leavesAt && isDecided(joinedAt),
  );
  if (unready) return setReady(context, room, unready.userId, true);
  const newcomer = wantsBot(context, room) ? findFreeBot(context, room) : undefined;
  if (newcomer) joinRoom(context, newcomer, room.id);
}

/** Lets free bots join people in waiting rooms. */
export function startGuests(context: ServerContext) {
  const { alarms, store } = context;
  alarms.repeat('guests', botRoundMs, () => {
    for (const room of [...store.rooms.all()]) if (!room.matchId) tendRoom(context, room);
  });
}
