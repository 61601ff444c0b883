/*
 * Checks, by the calls of `make`, which keys lose their values.
 */
import { expect, test } from 'vitest';
import { createLatest } from './latest.ts';

test('only the keys that were used last keep their values', () => {
  const latest = createLatest<{ key: string }>(2);
  const made: string[] = [];
  const read = (key: string) =>
    latest.read(key, () => {
      made.push(key);
      return { key };
    });
  for (const key of ['one', 'two', 'one', 'three', 'one', 'two']) expect(read(key)).toEqual({ key });
  // Reading 'one' again makes it newer than 'two', so 'three' pushes out 'two', which has to be
  // made a second time.
  expect(made).toEqual(['one', 'two', 'three', 'two']);
});
