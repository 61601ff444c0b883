/*
 * Turns stored rooms and matches into the records that clients get, adding accounts, scores and
 * player limits. roomRecord brings the parts together: the present members, the rules for
 * starting, and the running match with those who have left the room since it began. It includes
 * the state of the match only for a viewer who still plays in it; others get the match without its
 * state.
 */
import { getGameDefinition } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { RoomPlayer, RoomRecord, RoomStatus } from '#rules/records/room.ts';
import type { ServerContext } from '../context.ts';
import { findGameModule } from '../games/modules.ts';
import { hasSubscription } from '../players/account.ts';
import { ageOn } from '../players/persianDate.ts';
import { scoreKey } from '../store/games.ts';
import type { Match, Room, RoomMember } from '../store/rooms.ts';
import { memberOf, playsIn } from './members.ts';

export const roomStatus = (room: Pick<Room, 'matchId'>): RoomStatus => (room.matchId ? 'in_game' : 'waiting');

export const playersOf = (slug: string) => {
  // An unknown game gets 0 for all three. Without a value of its own, mostWithBots equals
  // maxPlayers: a game for at most 4 gets 4.
  const { maxPlayers = 0, minPlayers = 0, mostWithBots = maxPlayers } = getGameDefinition(slug) ?? {};
  return { minPlayers, maxPlayers, mostWithBots };
};

/** The owner starts the match, so he needs no ready mark. */
const isReady = (room: Readonly<Room>, { isReady, userId }: RoomMember) => isReady || userId === room.ownerId;

export function canStart(room: Readonly<Room>): boolean {
  const { members, slug } = room;
  const seats = members.map(({ seatIndex }) => seatIndex);
  // Every member must be connected and ready, the owner counting as ready. Only a plain false from
  // acceptsSeats forbids the start: a game without that check, or without a module, gives
  // undefined and passes.
  return (
    room.matchId === null &&
    members.length >= playersOf(slug).minPlayers &&
    members.every((member) => member.disconnectedUntil === null && isReady(room, member)) &&
    findGameModule(slug)?.acceptsSeats?.(seats) !== false
  );
}

/**
 * The empty array is for flatMap in the callers, which then drops a member whose account is gone.
 */
function playerRecord(
  { now, store }: ServerContext,
  room: Readonly<Room>,
  member: RoomMember,
): RoomPlayer | [] {
  const user = store.users.get(member.userId);
  if (!user) return [];
  return {
    id: member.id,
    userUuid: user.id,
    userId: user.userId,
    fullName: user.fullName,
    avatarUrl: user.avatarUrl,
    isBot: member.isBot,
    hasActiveSubscription: hasSubscription(user, now()),
    gameScore: store.gameScores.get(scoreKey(user.id, room.gameId))?.score ?? 0,
    isReady: isReady(room, member),
    isConnected: member.disconnectedUntil === null,
    disconnectedUntil: member.disconnectedUntil,
    seatIndex: member.seatIndex,
    cancelRequested: member.cancelRequested,
    age: ageOn(user.birthDateShamsi, now()),
    province: user.province,
    city: user.city,
  };
}

/** Who opens the match page later needs their names too. */
function leaversOf(context: ServerContext, room: Readonly<Room>, match: Readonly<Match>): RoomPlayer[] {
  // Someone who has left the match but still sits in the room is not among these; he is listed
  // with the members.
  const leavers = match.players.filter(({ userUuid }) => !memberOf(room, userUuid));
  // A leaver has no member record any more, so one is made up for playerRecord. Its seatIndex is
  // merely his place among the leavers, 0 and 1 for two of them, and not the seat he played on.
  return leavers.flatMap(({ isBot, userUuid }, index) =>
    playerRecord(context, room, {
      id: `${match.id}:${userUuid}`,
      userId: userUuid,
      isBot,
      seatIndex: index,
      isReady: false,
      cancelRequested: false,
      joinedAt: '',
      disconnectedUntil: null,
      leavesAt: null,
    }),
  );
}

/**
 * A game whose module has no view function gives its whole state to each viewer, so a game with
 * hidden information needs one.
 */
export function viewOf({ slug, state }: Readonly<Match>, viewerId: UserId): GameState {
  return findGameModule(slug)?.view?.(state, viewerId) ?? state;
}

/** With a `viewerId` who plays in the running match, the record holds his view of its state. */
export function roomRecord(context: ServerContext, room: Readonly<Room>, viewerId?: UserId): RoomRecord {
  const { store } = context;
  const match = room.matchId === null ? undefined : store.matches.get(room.matchId);
  // State and version go out together or not at all: when the view is null, spreading it below
  // adds neither.
  const view = match && viewerId && playsIn(match, viewerId) ? viewOf(match, viewerId) : null;
  return {
    id: room.id,
    gameId: room.gameId,
    name: room.name,
    game: { slug: room.slug, name: store.games.get(room.gameId)?.name ?? room.slug },
    status: roomStatus(room),
    ownerId: room.ownerId,
    ...playersOf(room.slug),
    canStart: canStart(room),
    isLocked: room.settings.privateRoom === true,
    settings: room.settings,
    activeMatch: match
      ? {
          matchId: match.id,
          gameSlug: match.slug,
          ...(view && { state: view, version: match.version }),
          leavers: leaversOf(context, room, match),
        }
      : null,
    players: room.members.flatMap((member) => playerRecord(context, room, member)),
  };
}
