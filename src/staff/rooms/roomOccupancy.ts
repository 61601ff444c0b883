/*
 * Sorts rooms into bots only, humans only, mixed or empty, and filters the list by those kinds.
 * The filter's field names double as the names of the kinds, so a room's kind is used directly to
 * look up its checkbox.
 */
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { newestFirst } from '../lists/newestFirst.ts';

export interface RoomOccupancyFilter {
  allBots: boolean;
  allHumans: boolean;
  mixed: boolean;
}

export const roomOccupancyFiltersKey = 'nuvaro:admin-room-occupancy-filters';

export const defaultRoomOccupancyFilter: RoomOccupancyFilter = {
  allBots: false,
  allHumans: false,
  mixed: false,
};

export const countRoomOccupancyFilter = ({ allBots, allHumans, mixed }: RoomOccupancyFilter) =>
  [allBots, allHumans, mixed].filter(Boolean).length;

export function roomOccupancyOf({
  players,
}: Pick<AdminRoomRecord, 'players'>): keyof RoomOccupancyFilter | 'empty' {
  const bots = players.filter(({ isBot }) => isBot).length;
  // This must come before the test for no bots, since an empty room has none either and would
  // count as all human.
  if (players.length === 0) return 'empty';
  if (bots === 0) return 'allHumans';
  return bots === players.length ? 'allBots' : 'mixed';
}

/** Without a choice all rooms are shown, empty ones too. */
export function filterRoomsByOccupancy(
  rooms: readonly AdminRoomRecord[],
  filter: RoomOccupancyFilter,
): AdminRoomRecord[] {
  const sorted = newestFirst(rooms, ({ createdAt }) => createdAt);
  if (countRoomOccupancyFilter(filter) === 0) return sorted;
  return sorted.filter((room) => {
    const occupancy = roomOccupancyOf(room);
    // An empty room has no checkbox, so any choice hides it.
    return occupancy !== 'empty' && filter[occupancy];
  });
}
