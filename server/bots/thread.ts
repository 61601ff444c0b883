/*
 * Computes a bot's move for each question that arrives in this thread; an unknown game or an error
 * in its module leaves the action null, and the thread lives on.
 */
import { parentPort } from 'node:worker_threads';
import { findGameModule } from '../games/modules.ts';
import type { Answer, Question } from './thinker.ts';

parentPort?.on('message', ({ difficulty, slug, state, userId }: Question) => {
  const answer: Answer = { action: null };
  try {
    answer.action = findGameModule(slug)?.botMove(state, userId, difficulty, Math.random) ?? null;
  } catch (error) {
    console.error(`[bots] ${slug} found no move`, error);
  }
  parentPort?.postMessage(answer);
});
