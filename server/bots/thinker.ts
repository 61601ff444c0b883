import { Worker } from 'node:worker_threads';
import type { GameState } from '#runtime/rules/records/match.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';
import type { GameAction } from '../games/module.ts';

export interface Question {
  slug: string;
  state: GameState;
  userId: string;
  difficulty: BotDifficulty;
}

export interface Answer {
  id: number;
  /** Null when no move could be found. */
  action: GameAction | null;
}

/** Bots think in a thread of their own, so that no match waits for another's bot. */
export function createThinker() {
  const waiting = new Map<number, (action: GameAction | null) => void>();
  let worker: Worker | null = null;
  let lastId = 0;

  /** The turn's clock moves for a bot whose thread has died. */
  function giveUp() {
    worker = null;
    for (const answer of waiting.values()) answer(null);
    waiting.clear();
  }

  function start(): Worker {
    const started = new Worker(new URL('startThread.mjs', import.meta.url));
    started.on('message', ({ action, id }: Answer) => {
      waiting.get(id)?.(action);
      waiting.delete(id);
    });
    started.on('error', (error) => console.error('[bots] thread failed', error));
    started.on('exit', giveUp);
    return started;
  }

  return {
    think(question: Question): Promise<GameAction | null> {
      worker ??= start();
      lastId += 1;
      const id = lastId;
      worker.postMessage({ ...question, id });
      return new Promise((resolve) => waiting.set(id, resolve));
    },
    async close() {
      await worker?.terminate();
    },
  };
}

export type Thinker = ReturnType<typeof createThinker>;
