/*
 * Checks that used ids are still recorded after an older minute's file has vanished.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openUsedProofs } from './usedProofs.ts';

const minuteMs = 60_000;

test('a minute whose file could not be written does not stop the later ones', () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-proofs-'));
  let now = 10 * minuteMs;
  const use = openUsedProofs(folder, () => now - minuteMs);
  expect([use(now, 'first'), use(now, 'first')]).toEqual([true, false]);
  rmSync(join(folder, 'used-proofs', '10'));
  now += 5 * minuteMs;
  // Starting minute 15 drops minute 10, since 11 < 14, and removing its missing file must not
  // throw.
  expect([use(now, 'second'), use(now, 'second')]).toEqual([true, false]);
  rmSync(folder, { recursive: true });
});
