/*
 * Checks that an announced version survives the start of a release only while it is later than
 * that release. Each case announces a version in a fresh store, calls followRelease and reads the
 * version back.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import packageFile from '../package.json' with { type: 'json' };
import { changeSettings, followRelease, readSettings } from './settings.ts';
import { openStore } from './store.ts';

/**
 * The cases derive from package.json, so they hold for later releases too: 2.0.16 gives 3.0.0 and
 * 1.99.99.
 */
const [major = 0] = packageFile.version.split('.').map(Number);

test.each([
  ['an announced version stays', `${major + 1}.0.0`, `${major + 1}.0.0`],
  ['one that has come makes way for its successors', `${major - 1}.99.99`, packageFile.version],
])('after an update %s', (_, announced, required) => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-test-'));
  const store = openStore(join(folder, 'store.db'));
  expect(changeSettings(store, { version: announced }).version).toBe(announced);
  followRelease(store);
  expect(readSettings(store).version).toBe(required);
  store.close();
  rmSync(folder, { recursive: true });
});
