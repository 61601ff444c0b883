/*
 * Keeps rooms of bots going during the windows that staff have set. A repeating alarm runs a round
 * over the stored windows: in each open one, old or unwanted rooms end first, then waiting rooms
 * get a bot, and last a new room may open. A closed window only has its rooms ended. Nothing is
 * remembered here between rounds: a room carries the id of its window and the size it is to reach,
 * so the next round goes on from the store.
 */
import { isTool } from '#rules/catalogue.ts';
import { scheduleSegments, tehranMinuteOfDay } from '#rules/scheduleTimes.ts';
import type { ServerContext } from '../context.ts';
import { gameStatus } from '../games/status.ts';
import { keepReward } from '../matches/finish.ts';
import { createRoom, isForBotsOnly, joinRoom } from '../rooms/entry.ts';
import { closeRoom } from '../rooms/leave.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { playersOf } from '../rooms/records.ts';
import { fakeRoomRoundMs } from '../rooms/timing.ts';
import type { FakeRoomWindow, Room } from '../store/rooms.ts';
import { findIdleBot } from './freeBots.ts';

/**
 * The end minute is already outside: with 22:00 to 02:00, a round at 22:00 finds the window open
 * and one at 02:00 finds it closed.
 */
function isOpen({ now, store }: ServerContext, window: Readonly<FakeRoomWindow>): boolean {
  const game = store.games.get(window.gameId);
  const minute = tehranMinuteOfDay(now());
  return (
    window.enabled &&
    game !== undefined &&
    !isTool(game.slug) &&
    gameStatus(game) === 'active' &&
    scheduleSegments(window.startTime, window.endTime).some(
      ({ endMin, startMin }) => minute >= startMin && minute < endMin,
    )
  );
}

const roomsOf = ({ store }: ServerContext, windowId: string) => [...store.rooms.find('window', windowId)];

/** Closes the room as if its bots had played a match. Without a winner all have lost it. Tools have no results. */
function endRoom(context: ServerContext, room: Readonly<Room>, hasWinner: boolean) {
  const { random, store } = context;
  const { fakeRoomLossXp, fakeRoomWinXp } = readPlaySettings(store).bots;
  // Without a winner this is undefined, which no member equals, so all get the points of a loss.
  const winner = hasWinner ? room.members[Math.floor(random() * room.members.length)] : undefined;
  closeRoom(context, room, 'زمان این اتاق تمام شد.', () => {
    if (isTool(room.slug)) return;
    for (const member of room.members) {
      const xp = member === winner ? fakeRoomWinXp : fakeRoomLossXp;
      const outcome = member === winner ? 'won' : 'lost';
      keepReward(context, room.gameId, { userId: member.userId, points: xp, xp, outcome });
    }
  });
}

export function endRoomsOf(context: ServerContext, windowId: string) {
  for (const room of roomsOf(context, windowId)) endRoom(context, room, false);
}

function addBot(context: ServerContext, room: Readonly<Room>) {
  const bot = findIdleBot(context, room.slug, room);
  if (bot) joinRoom(context, bot, room.id);
}

/** Most rooms begin with one bot, and the others follow one by one. */
function openRoom(context: ServerContext, window: Readonly<FakeRoomWindow>) {
  const { random, store } = context;
  const slug = store.games.get(window.gameId)?.slug ?? '';
  const { minPlayers, mostWithBots } = playersOf(slug);
  const isFullAtOnce = isForBotsOnly(slug);
  // With a minimum of 2 and at most 4, a draw of 0 gives 2 and one of 0.99 gives 2 + floor(2.97) =
  // 4, so both ends can come up.
  const size = isFullAtOnce
    ? mostWithBots
    : minPlayers + Math.floor(random() * (mostWithBots - minPlayers + 1));
  const owner = findIdleBot(context, slug);
  // With no idle bot nothing is opened; a later round tries again while the window is open.
  if (!owner) return;
  const room = createRoom(context, owner, window.gameId, { fake: { windowId: window.id, size } });
  for (let count = 1; isFullAtOnce && count < size; count += 1) addBot(context, room);
}

function updateWindow(context: ServerContext, window: Readonly<FakeRoomWindow>) {
  const { now, store } = context;
  const isOver = !isOpen(context, window);
  const isOld = ({ createdAt }: Readonly<Room>) =>
    now() >= Date.parse(createdAt) + window.roomLifetimeMinutes * 60_000;
  // Rooms with a match are passed over but still take up an index, so they count towards maxRooms.
  for (const [index, room] of roomsOf(context, window.id).entries()) {
    // Staff who act as its bots may have started a match.
    if (room.matchId) continue;
    const isUnwanted = isOver || index >= window.maxRooms || room.gameId !== window.gameId;
    if (isUnwanted || isOld(room)) endRoom(context, room, true);
  }
  if (isOver) return;

  // Read anew, since the rooms just ended must not count: their places can be taken in this same
  // round.
  const rooms = roomsOf(context, window.id);
  const patienceMs = readPlaySettings(store).bots.joinAfterEmptySeconds * 1000;
  for (const room of rooms) {
    const isWaiting = room.matchId === null && room.members.length < (room.fake?.size ?? 0);
    if (isWaiting && now() >= Date.parse(room.quietSince) + patienceMs) addBot(context, room);
  }
  // At most one room a round, so a window for two rooms needs two rounds.
  if (rooms.length < window.maxRooms) openRoom(context, window);
}

/** One step of all rooms that bots open by themselves. */
export function updateFakeRooms(context: ServerContext) {
  for (const window of [...context.store.fakeRoomWindows.all()]) updateWindow(context, window);
}

export function startFakeRooms(context: ServerContext) {
  context.alarms.repeat('fake-rooms', fakeRoomRoundMs, () => updateFakeRooms(context));
}
