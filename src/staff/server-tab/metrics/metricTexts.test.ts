/*
 * Pins the exact wording of sizes and uptimes, mostly at the borders between units, along with
 * negative and fractional seconds.
 */
import { expect, test } from 'vitest';
import { formatBytes, formatUptime } from './metricTexts.ts';

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [10 * 1024 ** 2, '10 MB'],
  [931 * 1024 ** 3, '931 GB'],
  [2048 * 1024 ** 4, '2048 TB'],
])('writes %d bytes as %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

test.each([
  [-5, '0s'],
  [59.9, '59s'],
  [3600, '1h 0m 0s'],
  [86_400, '1d 0h 0m 0s'],
  [183_845, '2d 3h 4m 5s'],
])('writes %d seconds as %s', (seconds, text) => expect(formatUptime(seconds)).toBe(text));
