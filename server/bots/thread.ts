import { parentPort } from 'node:worker_threads';
import { findGameModule } from '../games/modules.ts';
import type { Answer, Question } from './thinker.ts';

parentPort?.on('message', ({ difficulty, id, slug, state, userId }: Question & { id: number }) => {
  let action: Answer['action'] = null;
  try {
    action = findGameModule(slug)?.botMove(state, userId, difficulty, Math.random) ?? null;
  } catch (error) {
    console.error(`[bots] ${slug} found no move`, error);
  }
  parentPort?.postMessage({ id, action } satisfies Answer);
});
