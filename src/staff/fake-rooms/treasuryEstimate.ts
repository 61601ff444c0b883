import type { FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { scheduleSegments } from '#rules/scheduleTimes.ts';

export interface TreasuryEstimate {
  totalRooms: number;
  /** The most rooms that are open at once. */
  peakRooms: number;
  minBots: number;
  maxBots: number;
}

type PlayerLimits = { minPlayers?: number; maxPlayers?: number };

/** The bots that the enabled windows need. Each maximum is taken on its own. */
export function estimateBotTreasury(
  schedules: readonly FakeRoomSchedule[],
  games: ReadonlyMap<string, PlayerLimits>,
): TreasuryEstimate {
  const needs = schedules
    .filter(({ enabled }) => enabled)
    .map(({ endTime, gameId, maxRooms, startTime }) => {
      const { maxPlayers, minPlayers } = games.get(gameId) ?? {};
      const fewest = Math.max(1, minPlayers ?? 1);
      const most = Math.max(fewest, maxPlayers ?? fewest);
      const rooms = Math.max(0, maxRooms);
      const ranges = scheduleSegments(startTime, endTime).filter(({ endMin, startMin }) => endMin > startMin);
      return { ranges, rooms, maxBots: rooms * most };
    });
  const changes = needs
    .flatMap(({ maxBots, ranges, rooms }) =>
      ranges.flatMap(({ endMin, startMin }) => [
        { minute: startMin, rooms, maxBots },
        { minute: endMin, rooms: -rooms, maxBots: -maxBots },
      ]),
    )
    // Windows that only touch do not overlap, so those that end come first.
    .sort((a, b) => a.minute - b.minute || a.rooms - b.rooms);

  const now = { rooms: 0, maxBots: 0 };
  const peak = { rooms: 0, maxBots: 0 };
  for (const change of changes) {
    now.rooms += change.rooms;
    now.maxBots += change.maxBots;
    peak.rooms = Math.max(peak.rooms, now.rooms);
    peak.maxBots = Math.max(peak.maxBots, now.maxBots);
  }
  return {
    totalRooms: needs.reduce((sum, { rooms }) => sum + rooms, 0),
    peakRooms: peak.rooms,
    // A room may stay with the one bot that has opened it.
    minBots: peak.rooms,
    maxBots: peak.maxBots,
  };
}
