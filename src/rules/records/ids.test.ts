import { execFile } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import type { UserHandle, UserId } from './ids.ts';

/** The kind of mistake that the test looks for, to show that it would be found. */
void ((id: UserId, handle: UserHandle) => id === handle);

/**
 * The ordinary type check lets a UUID be compared with a handle, because both are texts whose `kind` may be undefined.
 * This flag removes that common ground; the other errors that it brings do not matter here.
 */
test('no user id is compared with a public handle', async () => {
  const root = fileURLToPath(new URL('../../..', import.meta.url));
  const output = await new Promise<string>((resolve) =>
    execFile(
      'npx',
      ['tsc', '--exactOptionalPropertyTypes', '--pretty', 'false'],
      { cwd: root, maxBuffer: 2 ** 26 },
      (_error, stdout) => resolve(stdout),
    ),
  );
  const comparisons = output.split('\n').filter((line) => line.includes('error TS2367'));
  expect(comparisons).toEqual([expect.stringMatching(/^src\/rules\/records\/ids\.test\.ts/)]);
}, 180_000);
