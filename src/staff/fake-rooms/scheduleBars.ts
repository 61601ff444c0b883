import type { FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { minutesPerDay, scheduleSegments } from '#rules/scheduleTimes.ts';

/** One drawn range of a window. */
export interface ScheduleBar {
  key: string;
  scheduleId: string;
  gameId: string;
  gameName: string;
  maxRooms: number;
  enabled: boolean;
  labelStart: string;
  labelEnd: string;
  startMin: number;
  endMin: number;
  /** Row of the chart, from 0. */
  lane: number;
}

const schedulePalette = [
  '#0ea5e9',
  '#10b981',
  '#f59e0b',
  '#ef4444',
  '#14b8a6',
  '#f97316',
  '#84cc16',
  '#06b6d4',
  '#e11d48',
  '#3b82f6',
  '#a3a3a3',
  '#78716c',
] as const;

export const scheduleGameColor = (gameId: string, gameOrder: readonly string[]): string =>
  schedulePalette[Math.max(0, gameOrder.indexOf(gameId)) % schedulePalette.length] ?? schedulePalette[0];

/** A window over midnight has two bars; one that ends at midnight has no empty second one. */
export function scheduleBars(schedule: FakeRoomSchedule): Omit<ScheduleBar, 'lane'>[] {
  const { enabled, endTime, gameId, gameName, id, maxRooms, startTime } = schedule;
  return scheduleSegments(startTime, endTime)
    .map((range, index) => {
      const isWholeDay = range.endMin - range.startMin === minutesPerDay;
      return {
        ...range,
        key: `${id}-${isWholeDay ? 'full' : ['a', 'b'][index]}`,
        scheduleId: id,
        gameId,
        gameName,
        maxRooms,
        enabled,
        labelStart: startTime,
        labelEnd: endTime,
      };
    })
    .filter(({ endMin, startMin }) => endMin > startMin);
}

const inTextOrder = (a: string, b: string) => Number(a > b) - Number(a < b);

/** Gives each bar the first lane that is free at its start, so that none overlap. */
export function assignScheduleLanes(bars: readonly Omit<ScheduleBar, 'lane'>[]): ScheduleBar[] {
  const ends: number[] = [];
  return [...bars]
    .sort((a, b) => a.startMin - b.startMin || b.endMin - a.endMin || inTextOrder(a.key, b.key))
    .map((bar) => {
      const free = ends.findIndex((end) => end <= bar.startMin);
      const lane = free < 0 ? ends.length : free;
      ends[lane] = bar.endMin;
      return { ...bar, lane };
    });
}
