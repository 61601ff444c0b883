/*
 * Checks the order of the reveal queue and its handling of duplicates and empty ids.
 */
import { beforeEach, expect, test } from 'vitest';
import { itemEffectQueueStore } from './itemEffectQueueStore.ts';

const item = (id: string) => ({ id, name: id, gameSlug: 'football', slot: 'disc' });
const { advance, enqueue, reset } = itemEffectQueueStore.getState();
const waiting = () => {
  const { current, queue } = itemEffectQueueStore.getState();
  return [current?.id ?? null, ...queue.map(({ id }) => id)];
};
// The store is shared by the module, so it is emptied before each test.
beforeEach(reset);

test('every item is revealed once, in the order of arrival', () => {
  enqueue([item('a'), item(''), item('b'), item('b')]);
  enqueue(item('a'));
  enqueue([item('b'), item('c')]);
  expect(waiting()).toEqual(['a', 'b', 'c']);
  advance();
  expect(waiting()).toEqual(['b', 'c']);
  advance();
  advance();
  advance();
  expect(waiting()).toEqual([null]);
  // Once revealed, an id is no longer known to the queue and may enter again.
  enqueue(item('a'));
  expect(waiting()).toEqual(['a']);
});
