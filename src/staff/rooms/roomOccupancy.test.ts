/*
 * Checks which rooms each choice of filter lets through, and in what order. One room of each kind
 * is built, and the ids that remain are compared as one string.
 */
import { expect, test } from 'vitest';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import {
  defaultRoomOccupancyFilter,
  filterRoomsByOccupancy,
  type RoomOccupancyFilter,
} from './roomOccupancy.ts';

/** "b" is a bot, "h" a human. */
const room = (id: string, seats: string, minute: number): AdminRoomRecord => ({
  id,
  name: id,
  status: 'waiting',
  isLocked: false,
  gameName: 'شطرنج',
  currentPlayerCount: seats.length,
  maxPlayers: 4,
  createdAt: new Date(minute * 60_000).toISOString(),
  players: [...seats].map((seat, index) => ({
    userUuid: `${id}${index}`,
    userId: `${id}${index}`,
    fullName: null,
    avatarUrl: null,
    isBot: seat === 'b',
  })),
});

/**
 * The minutes 1, 4, 2 and 3 differ from the array order, so a missing sort would show up in the
 * expected strings.
 */
const rooms = [room('bots', 'bb', 1), room('people', 'h', 4), room('both', 'hb', 2), room('empty', '', 3)];

test.each<[Partial<RoomOccupancyFilter>, string]>([
  [{}, 'people empty both bots'],
  [{ allBots: true }, 'bots'],
  [{ allHumans: true }, 'people'],
  [{ mixed: true, allBots: true }, 'both bots'],
  [{ allBots: true, allHumans: true, mixed: true }, 'people both bots'],
])('the filter %j shows "%s", newest first', (filter, shown) => {
  // Unnamed fields stay false. Ticking all three still drops "empty", which the first case, with
  // nothing ticked, keeps.
  const rows = filterRoomsByOccupancy(rooms, { ...defaultRoomOccupancyFilter, ...filter });
  expect(rows.map(({ id }) => id).join(' ')).toBe(shown);
});
