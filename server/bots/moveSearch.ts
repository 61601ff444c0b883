/*
 * Spreads the bots' questions over a small pool of worker threads, started on demand. A question
 * goes by message to the least busy thread, and its promise joins that thread's queue; the
 * messages carry no id, so an answer settles the oldest entry. A thread that ends rejects what is
 * still in its queue.
 */
import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { GameAction } from '../games/module.ts';

export interface MoveQuestion {
  slug: string;
  state: GameState;
  userId: UserId;
  difficulty: BotDifficulty;
}

export interface MoveAnswer {
  /** Null when the bot found no move. */
  action: GameAction | null;
}

interface Thread {
  worker: Worker;
  /** Pending questions, in the order in which the thread answers them. */
  waiting: { answer: (action: GameAction | null) => void; fail: (error: Error) => void }[];
}

const typeScript = new URL('../runTypeScript.mjs', import.meta.url).href;

/** Leaves one core free for the main thread. */
const mostThreads = Math.max(1, Math.min(4, availableParallelism() - 1));

/** Computes bots' moves in worker threads, so that they do not block the matches. */
export function createMoveSearch() {
  const threads = new Set<Thread>();

  function startThread(): Thread {
    const worker = new Worker(new URL('moveThread.ts', import.meta.url), {
      execArgv: ['--import', typeScript],
    });
    const thread: Thread = { worker, waiting: [] };
    threads.add(thread);
    worker.on('message', ({ action }: MoveAnswer) => thread.waiting.shift()?.answer(action));
    // Only logs: the exit that follows an uncaught error rejects the pending promises.
    worker.on('error', (error) => console.error('[bots] thread failed', error));
    worker.on('exit', () => {
      threads.delete(thread);
      for (const { fail } of thread.waiting) fail(new Error('The thread of the bot has ended.'));
    });
    return thread;
  }

  function freeThread(): Thread {
    const [least] = [...threads].sort((a, b) => a.waiting.length - b.waiting.length);
    // Takes an idle thread, or the least busy one once the pool is full. With 4 cores mostThreads
    // is 3: queues of 1 and 2 start a third thread, queues of 1, 2 and 2 give the question to the
    // first.
    return least && (least.waiting.length === 0 || threads.size >= mostThreads) ? least : startThread();
  }

  return {
    find(question: MoveQuestion): Promise<GameAction | null> {
      const { waiting, worker } = freeThread();
      worker.postMessage(question);
      // The entry is queued at once, while an answer can arrive only in a later turn of the event
      // loop.
      return new Promise((answer, fail) => waiting.push({ answer, fail }));
    },
    async close() {
      await Promise.all([...threads].map(({ worker }) => worker.terminate()));
    },
  };
}

export type MoveSearch = ReturnType<typeof createMoveSearch>;
