/*
 * Checks key handling in a right-to-left tab row, including the wrap at both ends: left from the
 * last tab gives the first, and right from the first gives the last.
 */
import { expect, test } from 'vitest';
import { tabAfterKey } from './settingsTabs.ts';

test.each([
  ['ArrowLeft', 'sound', 'graphics'],
  ['ArrowLeft', 'general', 'sound'],
  ['ArrowRight', 'sound', 'general'],
  ['Home', 'general', 'sound'],
  ['End', 'sound', 'general'],
  ['Enter', 'sound', null],
] as const)('%s on "%s" selects %s', (key, active, next) => {
  expect(tabAfterKey(key, active)).toBe(next);
});
