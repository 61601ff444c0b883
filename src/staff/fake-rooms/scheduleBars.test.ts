/*
 * Pins down how daily windows are read, drawn and counted. The tests follow the data: clock texts
 * become minutes, minutes become bars, bars get lanes and colours, and the windows at last give a
 * number of bots. Tables of cases cover the edges, such as windows over midnight, windows that
 * only touch and times that cannot be read.
 */
import { expect, test } from 'vitest';
import type { FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { formatClockTime, parseClockTime, tehranMinuteOfDay } from '#rules/scheduleTimes.ts';
import { assignScheduleLanes, scheduleBars, scheduleGameColor } from './scheduleBars.ts';
import { estimateBotTreasury } from './treasuryEstimate.ts';

type Times = [startTime: string, endTime: string];

const schedule = (fields: Partial<FakeRoomSchedule>): FakeRoomSchedule => ({
  id: 'w',
  gameId: 'ludo',
  gameName: 'Ludo',
  startTime: '08:00',
  endTime: '10:00',
  maxRooms: 1,
  roomLifetimeMinutes: 10,
  enabled: true,
  ...fields,
});

// Reading trims spaces but wants two-digit hours and refuses 24:00. Writing wraps around the day
// in both directions, so -1 is 23:59. Tehran is 3:30 ahead of UTC, so 20:31 there is 00:01, minute
// 1.
test('clock times are read strictly and written for any minute', () => {
  const read = [' 00:00 ', '23:59', '24:00', '7:05', '07:60', ''].map(parseClockTime);
  expect(read).toEqual([0, 1439, null, null, null, null]);
  expect([425, -1, 1440, -1441].map(formatClockTime)).toEqual(['07:05', '23:59', '00:00', '23:59']);
  expect(tehranMinuteOfDay(new Date('2026-07-01T20:31:00Z'))).toBe(1);
});

// Equal start and end mean the whole day, not an empty window. An end of 00:00 closes the first
// bar at 1440, and an unreadable end of 24:00 leaves no bars.
test.each<[Times, string[]]>([
  [['08:00', '10:00'], ['w-a 480-600']],
  [['08:00', '08:00'], ['w-full 0-1440']],
  [
    ['22:00', '02:00'],
    ['w-a 1320-1440', 'w-b 0-120'],
  ],
  [['08:00', '00:00'], ['w-a 480-1440']],
  [['08:00', '24:00'], []],
])('the window %j is drawn as %j', ([startTime, endTime], drawn) => {
  const bars = scheduleBars(schedule({ startTime, endTime }));
  expect(bars.map(({ endMin, key, startMin }) => `${key} ${startMin}-${endMin}`)).toEqual(drawn);
});

// A lane is free again at the very minute its last bar ends, so the 12:00 window of the second
// case returns to lane 0. In the third case two windows start together and the longer one is
// placed first, which gives it lane 0.
test.each<[Times[], number[]]>([
  [
    [
      ['08:00', '10:00'],
      ['10:00', '12:00'],
    ],
    [0, 0],
  ],
  [
    [
      ['08:00', '12:00'],
      ['10:00', '14:00'],
      ['12:00', '13:00'],
    ],
    [0, 1, 0],
  ],
  [
    [
      ['08:00', '09:00'],
      ['08:00', '12:00'],
      ['09:30', '11:00'],
    ],
    [1, 0, 1],
  ],
])('the windows %j lie in the lanes %j', (windows, lanes) => {
  const bars = windows.flatMap(([startTime, endTime], index) =>
    scheduleBars(schedule({ id: String(index), startTime, endTime })),
  );
  // Placing returns the bars by start time; sorting by key, which begins with the index, restores
  // the order of the expected lanes.
  const placed = assignScheduleLanes(bars).sort((a, b) => a.key.localeCompare(b.key));
  expect(placed.map(({ lane }) => lane)).toEqual(lanes);
});

// There are 12 colours, so index 12 wraps to 12 % 12 = 0.
test('the thirteenth game has the first colour again', () => {
  const games = Array.from({ length: 13 }, (_, index) => String(index));
  const colors = games.map((game) => scheduleGameColor(game, games));
  expect(new Set(colors).size).toBe(12);
  expect(colors[12]).toBe('#0ea5e9');
});

const games = new Map([['ludo', { minPlayers: 2, maxPlayers: 4 }]]);

// For this game a room counts 1 bot at least and 4 at most, so a peak of 4 rooms gives 4 and 16. A
// room of an unknown game counts 1 for both. In the last case the window with the broken time
// still adds its 2 rooms to the total, but not to the peak.
test.each<[string, Partial<FakeRoomSchedule>[], object]>([
  [
    'only touch',
    [{ maxRooms: 3 }, { startTime: '10:00', endTime: '12:00', maxRooms: 4 }],
    { totalRooms: 7, peakRooms: 4, minBots: 4, maxBots: 16 },
  ],
  [
    'overlap after midnight',
    [
      { startTime: '22:00', endTime: '02:00' },
      { startTime: '01:00', endTime: '03:00' },
    ],
    { totalRooms: 2, peakRooms: 2, minBots: 2, maxBots: 8 },
  ],
  ['last all day', [{ endTime: '08:00', maxRooms: 5 }], { peakRooms: 5, minBots: 5, maxBots: 20 }],
  ['are of an unknown game', [{ gameId: '?', maxRooms: 2 }], { minBots: 2, maxBots: 2 }],
  [
    'are disabled, broken or negative',
    [{ enabled: false }, { startTime: '24:00', maxRooms: 2 }, { maxRooms: -3 }],
    { totalRooms: 2, peakRooms: 0, minBots: 0, maxBots: 0 },
  ],
])('windows that %s need the right number of bots', (_, windows, need) => {
  // Compares only the fields a case lists, so some cases leave out totalRooms or peakRooms.
  expect(estimateBotTreasury(windows.map(schedule), games)).toMatchObject(need);
});
