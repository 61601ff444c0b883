/*
 * Checks the arithmetic of allowances against a clock that moves when a test calls `pass`. With a
 * burst of 10 and 2 per second, an empty key is full again after 5 seconds.
 */
import { expect, test } from 'vitest';
import { createAllowance } from './allowance.ts';

function start() {
  let time = 1_000_000;
  const allowance = createAllowance({ burst: 10, perSecond: 2 }, () => time);
  const spendAll = (key: string) => {
    let spent = 0;
    while (allowance.spend(key)) spent += 1;
    return spent;
  };
  function pass(ms: number) {
    time += ms;
  }
  return { allowance, spendAll, pass };
}

test('an allowance comes back steadily, up to its burst, for each key alone', () => {
  const { allowance, pass, spendAll } = start();
  expect(spendAll('a')).toBe(10);
  expect(allowance.secondsUntil('a', 4)).toBe(2);
  expect(spendAll('b')).toBe(10);
  pass(2000);
  // After 2 seconds 4 are back. The refused 5 must take nothing, or the next line would count
  // fewer.
  expect(allowance.spend('a', 5)).toBe(false);
  expect(spendAll('a')).toBe(4);
  // Small steps, over the moments at which old keys are forgotten, add up like a long one.
  let spent = 0;
  for (let step = 0; step < 100; step += 1) {
    pass(500);
    spent += spendAll('a');
  }
  expect(spent).toBe(100);
  pass(3_600_000);
  expect(spendAll('a')).toBe(10);
});

test('a clock that is set back neither gives an allowance nor takes it for long', () => {
  const { pass, spendAll } = start();
  spendAll('a');
  // The first look after the jump moves the key's time back too, so 2 seconds later 4 are there.
  pass(-3_600_000);
  expect(spendAll('a')).toBe(0);
  pass(2000);
  expect(spendAll('a')).toBe(4);
});
