import {
  botAutoJoinLowDelaySeconds,
  botAutoJoinLowPoints,
  botAutoJoinMidDelaySeconds,
  botAutoJoinMidPoints,
} from '#rules/administrativeDefaults.ts';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { GameFailure } from '../games/failure.ts';
import { startMatch } from '../matches/start.ts';
import { Refusal } from '../refusal.ts';
import { setReady } from '../rooms/commands.ts';
import { joinRoom } from '../rooms/entry.ts';
import { leaveRoom } from '../rooms/leave.ts';
import { countKeptSeats, hasHumans, isImpersonated } from '../rooms/members.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { canStart, playersOf } from '../rooms/records.ts';
import { tellRoom } from '../rooms/tell.ts';
import { botReadyMs, botRoundMs } from '../rooms/timing.ts';
import { scoreKey } from '../store/games.ts';
import type { Room } from '../store/rooms.ts';
import { findCompanion } from './freeBots.ts';

/** Share of bots that stay in the room after a match. */
const stayChance = 0.5;

/** New players get bots sooner, and so does who has entered a room of bots. */
function joinDelaySeconds({ store }: ServerContext, { gameId, ownerId }: Readonly<Room>): number {
  if (store.users.get(ownerId)?.bot) return botAutoJoinLowDelaySeconds;
  const points = store.gameScores.get(scoreKey(ownerId, gameId))?.score ?? 0;
  if (points < botAutoJoinLowPoints) return botAutoJoinLowDelaySeconds;
  if (points < botAutoJoinMidPoints) return botAutoJoinMidDelaySeconds;
  return readPlaySettings(store).bots.joinAfterEmptySeconds;
}

/** Nobody has come or gone for so long that a bot may join. */
const isQuiet = (context: ServerContext, room: Readonly<Room>) =>
  context.now() >= Date.parse(room.quietSince) + joinDelaySeconds(context, room) * 1000;

function wantsBot(context: ServerContext, room: Readonly<Room>): boolean {
  const { store } = context;
  return (
    readPlaySettings(store).bots.autoJoinEnabled &&
    room.members.length + countKeptSeats(room, context.now()) < playersOf(room.slug).mostWithBots &&
    room.settings.privateRoom !== true &&
    hasHumans(room) &&
    !room.members.some(({ userId }) => store.users.get(userId)?.botBanned) &&
    isQuiet(context, room)
  );
}

/** Why the match did not start, as an owner would learn it. Throws errors of the store, which pass. */
function refusalOf(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  if (!(error instanceof GameFailure)) throw error;
  console.error('[bots] a match could not start', error.cause);
  return new Refusal('Realtime room action failed', 500);
}

/**
 * A bot that owns the room starts the match. When that is refused, for example because a player may not play any more
 * today, the players are told so and have to get ready again.
 */
function startAsOwner(context: ServerContext, room: Readonly<Room>) {
  try {
    startMatch(context, room, room.ownerId);
  } catch (error) {
    const { details, message: reason } = refusalOf(error);
    const { code, own } = details;
    for (const { userId } of room.members) {
      const message = userId === own?.userId ? own.message : reason;
      context.tellUser(userId, socketEvents.roomError, { roomId: room.id, code, message });
    }
    const members = room.members.map((member) => (member.isBot ? member : { ...member, isReady: false }));
    tellRoom(context, context.store.rooms.put({ ...room, members }));
  }
}

/** After a match some bots get ready for another one. */
function leaveOrStay(context: ServerContext, room: Readonly<Room>, botId: UserId) {
  if (context.random() >= stayChance) return leaveRoom(context, room, botId);
  const members = room.members.map((member) =>
    member.userId === botId ? { ...member, leavesAt: null } : member,
  );
  context.store.rooms.put({ ...room, members });
}

/** One step of the bots in a waiting room: leave or stay after a match, become ready, or take a free seat. */
function updateRoom(context: ServerContext, room: Readonly<Room>) {
  const now = context.now();
  const { least, most } = botReadyMs;
  const bots = room.members.filter(({ isBot, userId }) => isBot && !isImpersonated(context, userId));
  const leaving = bots.find(({ leavesAt }) => leavesAt && now >= Date.parse(leavesAt));
  if (leaving) return leaveOrStay(context, room, leaving.userId);
  const isDecided = (joinedAt: string) =>
    now >= Date.parse(joinedAt) + least + context.random() * (most - least);
  const unready = bots.find(
    ({ isReady, joinedAt, leavesAt }) => !isReady && !leavesAt && isDecided(joinedAt),
  );
  if (unready) return setReady(context, room, unready.userId, true);
  const newcomer = wantsBot(context, room) ? findCompanion(context, room) : undefined;
  if (newcomer) return joinRoom(context, newcomer, room.id);
  const isComplete = room.members.length >= playersOf(room.slug).maxPlayers || isQuiet(context, room);
  const hasBotOwner = bots.some(({ leavesAt, userId }) => userId === room.ownerId && !leavesAt);
  if (isComplete && hasBotOwner && hasHumans(room) && canStart(room)) startAsOwner(context, room);
}

/** Lets free bots join people in waiting rooms. */
export function startGuests(context: ServerContext) {
  const { alarms, store } = context;
  alarms.repeat('guests', botRoundMs, () => {
    for (const { id } of [...store.rooms.all()]) {
      // What a bot does in one room can change or delete another.
      const room = store.rooms.get(id);
      if (room && !room.matchId) updateRoom(context, room);
    }
  });
}
