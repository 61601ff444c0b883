/*
 * Queues five jobs of three owners at once and checks the order in which they begin, that no two
 * overlap, and that an error reaches only the caller of its own job.
 */
import { expect, test } from 'vitest';
import { createJobQueue } from './jobQueue.ts';

test('owners take turns, one job at a time, and a failed job holds up nobody', async () => {
  const runInTurn = createJobQueue();
  const begun: string[] = [];
  let running = 0;
  const job = (name: string) => async () => {
    begun.push(name);
    running += 1;
    expect(running).toBe(1);
    await new Promise(setImmediate);
    running -= 1;
    if (name === 'sara 2') throw new Error(name);
    return name;
  };
  const results = [
    ...['sara 1', 'sara 2', 'sara 3'].map((name) => runInTurn('sara', job(name))),
    runInTurn('reza', job('reza 1')),
    runInTurn('mina', job('mina 1')),
  ];
  const settled = await Promise.allSettled(results);
  // A turn takes one job, and sara is then put in again behind mina, so her second job waits for
  // reza's and mina's first.
  expect(begun).toEqual(['sara 1', 'reza 1', 'mina 1', 'sara 2', 'sara 3']);
  expect(settled.map(({ status }) => status === 'fulfilled')).toEqual([true, false, true, true, true]);
  // Unlike the jobs above, this one throws before it has returned a promise.
  const broken = () => {
    throw new Error('broken');
  };
  await expect(runInTurn('sara', broken)).rejects.toThrow('broken');
  expect(await runInTurn('sara', job('sara 4'))).toBe('sara 4');
});
