/*
 * Checks that twenty long calls of one user let another user's call and unrelated event loop work
 * through early.
 */
import { expect, test } from 'vitest';
import { createPace } from './pace.ts';

test('many long calls of one user hold up neither other work nor the calls of others', async () => {
  const pace = createPace();
  const order: string[] = [];
  const call = async (userId: string) => {
    await pace(userId);
    order.push(userId);
    const end = performance.now() + 3;
    // Blocks the thread for 3 ms on purpose; an awaited timer would let other work in and prove
    // nothing.
    while (performance.now() < end);
  };
  const calls = Array.from({ length: 20 }, () => call('sara'));
  calls.push(call('reza'));
  setImmediate(() => setImmediate(() => order.push('a move')));
  await Promise.all(calls);
  expect(order).toHaveLength(22);
  expect(order.indexOf('reza')).toBeLessThan(5);
  expect(order.indexOf('a move')).toBeLessThan(10);
});
