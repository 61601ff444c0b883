import { afterEach } from 'vitest';
import { describePages } from './browser.ts';

/** Run before each test file. Failures that cannot be repeated are understood only by what the phones showed. */
afterEach(async ({ task }) => {
  if (task.result?.state === 'fail') console.log(`${task.name}\n${(await describePages()).join('\n')}`);
});
