/*
 * Checks the shared game rules: catalogue, points, items, score multipliers, ban notices, room
 * order, turn phases and arena geometry. Many cases are tables of inputs with expected results, so
 * a changed rule constant shows up as a failing row. Times are literals rather than the current
 * time, and the tests pass no state to one another.
 */
import { describe, expect, test } from 'vitest';
import { isValidScoreMultiplier } from './administrativeDefaults.ts';
import { gameCatalogue, getGameDefinition } from './catalogue.ts';
import { skinIdOfItem, skinPreviewSubjects, tableArenaSkinIds } from './characterSkins.ts';
import { itemPictures } from './itemPictures.ts';
import { avatarFrameGameSlug, catalogueItems, defaultCardsItemId } from './items.ts';
import { gameLeavePenalty, placementPointsTable } from './matchPoints.ts';
import {
  arenaMoveVelocity,
  arenaSpawnPose,
  colorFloorSpawnPose,
  colorFloorTileCenter,
  colorFloorTileIndexAt,
} from './sharedCharacter.ts';
import { compareRoomsForList, defaultBanReason, formatBanNotice, getDevPausedAt } from './sharedRules.ts';
import { getTableArenaPhase, type TableArenaShot, tableArenaShotKey } from './table-arena/timing.ts';

describe('catalogue', () => {
  test('rows carry their own key, and only known slugs have one', () => {
    for (const [key, game] of Object.entries(gameCatalogue)) expect(game.slug).toBe(key);
    expect(getGameDefinition('mafia')?.status).toBe('coming_soon');
    // 'constructor' exists on the prototype of plain objects, so a bare property lookup would find
    // a function instead of undefined; 'Chess' pins that slugs are case-sensitive.
    expect(['', 'constructor', 'Chess'].map(getGameDefinition)).toEqual([undefined, undefined, undefined]);
  });

  // The row for 2.7 expects the points of two players, so a fraction is rounded down; zero and
  // negative counts give an empty table.
  test.each([
    [0, []],
    [-3, []],
    [1, [20]],
    [2.7, [20, 10]],
    [3, [30, 15, 10]],
    [4, [30, 15, 15, 10]],
    [5, [40, 20, 15, 15, 10]],
    [6, [40, 20, 20, 15, 15, 10]],
    [7, [50, 25, 20, 20, 15, 15, 10]],
    [8, [50, 25, 25, 20, 20, 15, 15, 10]],
  ])('points by place for %s players', (playerCount, points) => {
    expect(placementPointsTable(playerCount)).toEqual(points);
  });

  test.each([
    ['chess', { points: 100, xp: 10 }],
    ['ludo', { points: 0, xp: 0 }],
    ['unknown', { points: 100, xp: 10 }],
  ])('leaving %s', (slug, penalty) => {
    expect(gameLeavePenalty(slug)).toEqual(penalty);
  });
});

describe('items', () => {
  test('ids are unique, games exist, and every item but the classic cards has a picture', () => {
    const ids = catalogueItems.map((item) => item.id);
    expect(new Set(ids).size).toBe(ids.length);
    for (const { gameSlug } of catalogueItems) {
      expect(gameSlug === avatarFrameGameSlug || getGameDefinition(gameSlug)).toBeTruthy();
    }
    expect(ids.filter((id) => !Object.hasOwn(itemPictures, id))).toEqual([defaultCardsItemId]);
  });

  test.each([
    ['table_arena_skin_fireman', 'fireman'],
    ['ice_mummy', 'ice_mummy'],
    ['table_arena_skin_default', null],
    ['table_arena_skin_nobody', null],
    ['chess_skin_marble', null],
    ['', null],
    [null, null],
  ])('the character of item %s is %s', (itemId, skinId) => {
    expect(skinIdOfItem(itemId)).toBe(skinId);
  });

  test('previews begin with the default character', () => {
    expect(tableArenaSkinIds).toHaveLength(15);
    expect(skinPreviewSubjects().map((subject) => subject.skinId)).toEqual([null, ...tableArenaSkinIds]);
  });
});

test.each([
  [0, true],
  [1.25, true],
  [0.07, true],
  [100, true],
  [1.255, false],
  [100.01, false],
  [-1, false],
  [Number.NaN, false],
  ['1', false],
])('score multiplier %s is valid: %s', (value, expected) => {
  expect(isValidScoreMultiplier(value)).toBe(expected);
});

describe('ban notice', () => {
  test('names the end in the Persian calendar and Tehran time', () => {
    // 21:30 UTC plus Tehran's 3:30 hours is 01:00 on 21 March, the first day of 1405, so a date
    // taken from UTC would fail here. In the pattern, \D+ accepts any text without digits between
    // date and time.
    const notice = formatBanNotice(' spam ', '2026-03-20T21:30:00.000Z');
    expect(notice).toMatch(/^spam\n\nتا تاریخ 1405\/01\/01\D+01:00 نمی‌توانید از برنامه استفاده کنید\.$/);
  });

  test.each([null, undefined, 'never'])('has no date for %s', (until) => {
    expect(formatBanNotice('  ', until)).toBe(
      `${defaultBanReason}\n\nتا پایان تایم‌اوت نمی‌توانید از برنامه استفاده کنید.`,
    );
  });
});

test('only a finite time pauses a match', () => {
  const pauses = [5, Number.NaN, '5', null, undefined].map((devPausedAt) => getDevPausedAt({ devPausedAt }));
  expect(pauses).toEqual([5, null, null, null, null]);
});

test('rooms to join come first, then rooms with people, then new ones', () => {
  const room = (name: string, currentPlayerCount: number, hasHumanPlayers: boolean, day: number) => ({
    name,
    status: 'waiting' as const,
    currentPlayerCount,
    maxPlayers: 2,
    hasHumanPlayers,
    players: [{ isBot: true }],
    createdAt: `2026-01-0${day}T00:00:00Z`,
  });
  // Each room tests one level of precedence: 'full' is the newest but comes last because 2 of 2
  // places are taken, 'bots' is newer than 'old' and 'new' but follows them for lack of people,
  // and the date decides only between those two.
  const rooms = [
    room('full', 2, true, 9),
    room('bots', 1, false, 8),
    room('old', 1, true, 1),
    room('new', 1, true, 2),
  ];
  expect(rooms.sort(compareRoomsForList).map(({ name }) => name)).toEqual(['new', 'old', 'bots', 'full']);
});

describe('table arena', () => {
  const start = '2026-01-01T00:00:10.000Z';
  const hit: TableArenaShot = { shooterUserId: 'a', targetUserId: 'b', shell: 'live' };
  const blankAtSelf: TableArenaShot = { shooterUserId: 'a', targetUserId: 'a', shell: 'blank' };
  test.each([
    [4000, hit, null, 0, 'firing'],
    [2000, hit, null, 0, 'dwell'],
    [900, hit, null, 0, 'pickup'],
    [0, hit, null, 0, 'ready'],
    [6000, hit, start, 0, 'firing'],
    [4000, hit, start, 0, 'dwell'],
    [2500, hit, start, 0, 'loadReveal'],
    [4000, null, start, 0, 'pickup'],
    [500, blankAtSelf, null, 0, 'firing'],
    [500, hit, null, 1, 'firing'],
    [2500, blankAtSelf, start, 0, 'loadReveal'],
  ])('%s ms before the turn', (left, lastShot, revealEndsAt, extraShots, phase) => {
    // A larger value of left is an earlier moment. For a hit without a reveal, 4000 ms before the
    // turn is still 'firing'; with revealEndsAt set, the same 4000 is already 'dwell', because
    // 'loadReveal', seen at 2500, has to fit in as well.
    const now = Date.parse(start) - left;
    expect(getTableArenaPhase(start, lastShot, now, revealEndsAt, extraShots)).toBe(phase);
  });

  test('the sequence tells shots apart, else what they were', () => {
    expect(tableArenaShotKey({ ...hit, sequence: 7 })).toBe('s:7');
    expect(tableArenaShotKey({ ...hit, round: 2 }, 3)).toBe('2:a:b:live:3');
    expect(tableArenaShotKey(null)).toBeNull();
  });
});

describe('shared character', () => {
  test.each([
    [0.05, 0.05, 0, 0],
    [0.5, 0, 1.35, 0],
    [3, 4, 1.62, 2.16],
  ])('stick (%s, %s)', (x, z, vx, vz) => {
    // Stick (3, 4) has length 5 and is capped at run speed: 2.7 * 3 / 5 = 1.62 and 2.7 * 4 / 5 =
    // 2.16. Stick (0.05, 0.05) has length 0.071, within the dead zone of 0.08, and gives no
    // movement.
    const velocity = arenaMoveVelocity(x, z);
    expect(velocity.vx).toBeCloseTo(vx, 10);
    expect(velocity.vz).toBeCloseTo(vz, 10);
  });

  test('tiles', () => {
    // The floor runs from -8.8 up to, but not including, 8.8: there (8.8 + 8.8) / 2.2 gives column
    // 8, one past the last.
    expect(colorFloorTileIndexAt(8.8, 0)).toBe(-1);
    expect(colorFloorTileIndexAt(-8.8, -8.8)).toBe(0);
    expect(colorFloorTileIndexAt(8.79, 8.79)).toBe(63);
    for (let index = 0; index < 64; index += 1) {
      const { x, z } = colorFloorTileCenter(index);
      expect(colorFloorTileIndexAt(x, z)).toBe(index);
    }
  });

  test('spawns', () => {
    expect(arenaSpawnPose(0, 4)).toMatchObject({ x: 0, y: 0, z: 3.8, yaw: Math.PI });
    const pose = colorFloorSpawnPose(0, 4);
    // Seat 0 of the circle is at (0, 3.8), which falls in column 4 and row 5. The pose moves to
    // that tile's centre: 4.5 * 2.2 - 8.8 = 1.1 and 5.5 * 2.2 - 8.8 = 3.3.
    expect([pose.x, pose.z].map((value) => value.toFixed(3))).toEqual(['1.100', '3.300']);
  });
});
