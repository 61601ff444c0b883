import { setTimeout as wait } from 'node:timers/promises';

/** Long work goes on for so long before the server turns to the running matches, for as long again. */
const sliceMs = 4;

/** Calls `work` with each item, in steps that hold up no match. */
export async function forEachInSteps<Item>(items: Iterable<Item>, work: (item: Item) => void) {
  let pauseAt = performance.now() + sliceMs;
  for (const item of items) {
    work(item);
    if (performance.now() < pauseAt) continue;
    await wait(sliceMs);
    pauseAt = performance.now() + sliceMs;
  }
}
