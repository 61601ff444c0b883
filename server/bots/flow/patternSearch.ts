import { Worker } from 'node:worker_threads';
import type { PatternQuestion } from './patternThread.ts';

/** More messages than this wait only when slow patterns hold up the thread; the others then match nothing. */
const mostWaiting = 100;
const searchedLength = 1000;

const typeScript = new URL('../../runTypeScript.mjs', import.meta.url).href;

/** Searches players' messages for the regular expressions of staff, in a thread that a slow one may block. */
export function createPatternSearch() {
  let thread: Worker | null = null;
  /** In the order in which the thread answers. */
  let waiting: ((isFound: boolean) => void)[] = [];

  function startThread(): Worker {
    const worker = new Worker(new URL('patternThread.ts', import.meta.url), {
      execArgv: ['--import', typeScript],
    });
    worker.on('message', (isFound: boolean) => waiting.shift()?.(isFound));
    worker.on('error', (error) => console.error('[bots] pattern thread failed', error));
    worker.on('exit', () => {
      thread = null;
      for (const answer of waiting) answer(false);
      waiting = [];
    });
    return worker;
  }

  return {
    /** Whether one of the patterns occurs in the text. */
    find(patterns: string[], text: string): Promise<boolean> {
      if (waiting.length >= mostWaiting) return Promise.resolve(false);
      thread ??= startThread();
      const question: PatternQuestion = { patterns, text: text.slice(0, searchedLength) };
      thread.postMessage(question);
      return new Promise((answer) => waiting.push(answer));
    },
    async close() {
      await thread?.terminate();
    },
  };
}

export type PatternSearch = ReturnType<typeof createPatternSearch>;
