/*
 * Drives the turntable with plain objects in place of pointer events, so positions and times are
 * exact. The helper grabs at x 0 and time 0 and then replays moves; each test releases or spins
 * the result and reads the state.
 */
import { expect, test } from 'vitest';
import { createTurntable, drag, grab, letGo, spin } from './turntable.ts';

const at = (clientX: number, timeStamp: number, type = 'pointermove', pointerId = 1) => ({
  type,
  pointerId,
  clientX,
  timeStamp,
  button: 0,
  isPrimary: true,
});

function dragged(...moves: [x: number, time: number][]) {
  const table = createTurntable();
  grab(table, at(0, 0, 'pointerdown'));
  for (const [x, time] of moves) drag(table, at(x, time));
  return table;
}

test('the figure follows the finger, a flick goes on and slows down', () => {
  const table = dragged([50, 16], [100, 32]);
  expect(table.angle).toBeCloseTo(1.2);
  // Both moves exceed the speed limit and count as 9, so the velocity goes 0.65 * 9 = 5.85, then
  // 0.35 * 5.85 + 5.85.
  expect(table.velocity).toBeCloseTo(0.65 * 9 * 1.35);
  letGo(table, at(100, 60, 'pointerup'));
  const speed = table.velocity;
  for (let frame = 0; frame < 20; frame += 1) spin(table, 0.05);
  expect(table.velocity).toBeCloseTo(speed * Math.exp(-8), 2);
  expect(table.angle).toBeCloseTo(1.2 + speed / 8, 1);
  for (let frame = 0; frame < 60; frame += 1) spin(table, 0.05);
  expect(table.velocity).toBe(0);
});

test.each([
  ['a late release', at(100, 130, 'pointerup')],
  ['a cancel', at(100, 40, 'pointercancel')],
  ['a lost capture', at(100, 40, 'lostpointercapture')],
])('%s stops the figure', (_, end) => {
  // The late release comes 98 ms after the move, beyond the 85 allowed; the other two come after 8
  // ms and stop it by their type alone.
  const table = dragged([100, 32]);
  letGo(table, end);
  expect(table).toMatchObject({ pointerId: null, velocity: 0 });
});

test('a pause stops it; other fingers and buttons do nothing while it is held', () => {
  const table = dragged([40, 16], [50, 120]);
  expect(table.velocity).toBe(0);
  expect(grab(table, at(9, 130, 'pointerdown', 2))).toBe(false);
  drag(table, at(300, 130, 'pointermove', 2));
  letGo(table, at(300, 130, 'pointerup', 2));
  expect(table).toMatchObject({ pointerId: 1, lastX: 50 });
  expect(grab(createTurntable(), { ...at(0, 0), button: 2 })).toBe(false);
});
