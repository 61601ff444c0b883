/*
 * Checks the table's pure helpers without rendering anything: where labels and buttons land, who
 * may read an item's effect, and which sounds follow a change of state. Inputs are small literal
 * values, so the expected numbers can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { TableArenaPlayer, TableArenaState } from '#rules/table-arena/state.ts';
import { describeItemUse } from './itemUseText.ts';
import { type LabelBox, placeLabels } from './labelPlaces.ts';
import { soundsOf } from './sounds.ts';

const bounds = { left: 8, right: 382, top: 100, bottom: 500 };
/**
 * Boxes that merely touch do not overlap, as the comparisons are strict.
 */
const overlaps = (a: LabelBox, b: LabelBox) =>
  a.left < b.left + b.width &&
  b.left < a.left + a.width &&
  a.top < b.top + b.height &&
  b.top < a.top + a.height;

// Every button wants the same spot, so `placeLabels` has to move them apart. Three of 120 need 360
// of the 374 between left and right.
test.each([2, 3])('%i buttons over one spot do not cover each other', (count) => {
  const wanted = { x: 200, y: 300, chinY: 400, width: 120, height: 80, isTarget: true };
  const boxes = placeLabels(
    Array.from({ length: count }, () => wanted),
    bounds,
  );
  for (const [index, box] of boxes.entries()) {
    // Compares with later boxes only, which covers each pair once.
    expect(boxes.slice(index + 1).some((other) => overlaps(box, other))).toBe(false);
    expect(box.left).toBeGreaterThanOrEqual(bounds.left);
    expect(box.left + box.width).toBeLessThanOrEqual(bounds.right);
  }
});

test('without room for all buttons they share the width', () => {
  // Leaves a height of 80, just one button, so stacking is impossible. Three widths of 150 make
  // 450, more than the 374 available, so the test asks only for three different left edges.
  const low = { ...bounds, bottom: 180 };
  const wanted = { x: 200, y: 180, chinY: 180, width: 150, height: 80, isTarget: true };
  const lefts = placeLabels([wanted, wanted, wanted], low).map(({ left }) => left);
  expect(new Set(lefts).size).toBe(3);
});

test('a name without room above the head goes under the chin', () => {
  const wanted = { x: 200, y: 120, chinY: 260, width: 120, height: 50, isTarget: false };
  // Above the head the first name would start at 120 - 50 = 70, over the top bound of 100, so it
  // goes to `chinY`, 260. The second fits at 200 - 50 = 150.
  const tops = placeLabels([wanted, { ...wanted, y: 200 }], bounds).map(({ top }) => top);
  expect(tops).toEqual([260, 150]);
});

test('only the player who looked at the shell reads what it is', () => {
  const names = new Map([['sara', 'سارا']]);
  const use = { sequence: 1, itemId: 'a', playerId: 'sara', kind: 'peek', peekedShell: 'live' } as const;
  expect(describeItemUse(use, names, 'sara')).toBe('تیر واقعی');
  expect(describeItemUse(use, names, 'reza')).toBeNull();
  // The spread keeps `peekedShell` as live, so the expected text also proves that an ejection
  // reads `ejectedShell`.
  const ejected = { ...use, kind: 'eject', ejectedShell: 'blank' } as const;
  expect(describeItemUse(ejected, names, 'reza')).toBe('سارا فشنگ فعلی را درآورد: مشقی');
});

test('a shot at oneself is heard when the gun fires, and once', () => {
  const player = (id: string, lives: number): TableArenaPlayer => ({
    id,
    userId: id,
    avatarUrl: null,
    seat: 'south',
    lives,
    isAlive: lives > 0,
    skinItemId: null,
    items: [],
  });
  const stateWith = (lives: number, lastShot: TableArenaState['lastShot']): TableArenaState => ({
    game: 'table_arena',
    status: 'playing',
    currentRound: 1,
    startingLives: 3,
    players: [player('sara', lives), player('reza', 3)],
    currentTurnUserId: 'sara',
    turnStartedAt: null,
    turnDurationSeconds: 25,
    matchWinnerUserId: null,
    gunPickedUp: false,
    gunPickupEndsAt: null,
    loadRevealEndsAt: null,
    liveCount: 1,
    shellsRemaining: 2,
    extraShotsRemaining: 0,
    lastShot,
    lastItemUse: null,
    pendingSkipPlayerIds: [],
  });
  const first = soundsOf(stateWith(1, null), 'loadReveal', null);
  expect(first.sounds).toEqual([{ cue: 'load', afterMs: 0 }]);
  const shot = { sequence: 1, shooterUserId: 'sara', targetUserId: 'sara', shell: 'live' } as const;
  const second = soundsOf(stateWith(0, shot), 'firing', first.heard);
  // The order is that of the checks in `soundsOf`, lives before shot, not that of hearing. The
  // shot waits 1600 and the death 120 more.
  expect(second.sounds).toEqual([
    { cue: 'die', afterMs: 1720 },
    { cue: 'fire', afterMs: 1600 },
  ]);
  // Same shot and same lives in a new phase: nothing is left to hear.
  expect(soundsOf(stateWith(0, shot), 'dwell', second.heard).sounds).toEqual([]);
});
