/*
 * Checks that the queue drops repeated ids, keeps the order and lets one asynchronous handler call
 * end before the next begins.
 */
import { expect, it, vi } from 'vitest';
import { MatchEventQueue } from './matchEventQueue.ts';

const events = (...ids: (string | number)[]) => ids.map((id) => ({ id: String(id), type: 'move' }));

/** A queue with a slow handler that records its calls. */
function slowQueue() {
  const queue = new MatchEventQueue();
  const log: string[] = [];
  queue.setHandler(async ({ id }) => {
    log.push(`${id} begins`);
    await new Promise((resolve) => setTimeout(resolve, 5));
    log.push(`${id} ends`);
  });
  // `enqueue` sets `running` before it returns, so waiting for false cannot succeed too early.
  return { queue, log, idle: () => vi.waitFor(() => expect(queue.running).toBe(false)) };
}

it('handles each event once and in order', async () => {
  const { queue, log, idle } = slowQueue();
  queue.enqueue(events('a', 'a', 'b'));
  queue.enqueue(events('b', 'c'));
  await idle();
  expect(log).toEqual(['a begins', 'a ends', 'b begins', 'b ends', 'c begins', 'c ends']);
});

it('never handles two events at a time, not even after a clear', async () => {
  const { queue, log, idle } = slowQueue();
  queue.enqueue(events('a', 'b'));
  // Event a has already left the queue for the handler, so only b is dropped.
  queue.clear();
  queue.enqueue(events('c'));
  await idle();
  expect(log).toEqual(['a begins', 'a ends', 'c begins', 'c ends']);
});

it('remembers the last 256 events', async () => {
  const queue = new MatchEventQueue();
  const handler = vi.fn();
  queue.setHandler(handler);
  // Adding the 257th id pushes out id 0. In the next call 0 counts as new and 256 is still known,
  // which makes 257 + 1 calls.
  queue.enqueue(events(...Array.from({ length: 257 }, (_, index) => index)));
  queue.enqueue(events(0, 256));
  await vi.waitFor(() => expect(queue.running).toBe(false));
  expect(handler).toHaveBeenCalledTimes(258);
});
