import { setImmediate as nextTurn } from 'node:timers/promises';
import type { UserId } from '#rules/records/ids.ts';
import { createJobQueue } from '../jobQueue.ts';

/** Calls follow each other for so long before sockets and timers have their turn. */
const sliceMs = 5;

/**
 * Returns a function that each call waits for before it begins. Many long calls that arrive together would hold up the
 * running matches, and those of one user would hold up the calls of others.
 */
export function createPace() {
  const runInTurn = createJobQueue();
  let pauseAt = 0;
  return (userId: UserId) =>
    runInTurn(userId, async () => {
      if (performance.now() < pauseAt) return;
      await nextTurn();
      pauseAt = performance.now() + sliceMs;
    });
}
