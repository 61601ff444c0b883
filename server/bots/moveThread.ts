/*
 * Answers each question with one message, in order of arrival, because moveSearch.ts pairs answers
 * with questions by position alone; a failed search still answers null.
 */
import { parentPort } from 'node:worker_threads';
import { findGameModule } from '../games/modules.ts';
import type { MoveAnswer, MoveQuestion } from './moveSearch.ts';

parentPort?.on('message', ({ difficulty, slug, state, userId }: MoveQuestion) => {
  const answer: MoveAnswer = { action: null };
  try {
    answer.action = findGameModule(slug)?.botMove(state, userId, difficulty, Math.random) ?? null;
  } catch (error) {
    console.error(`[bots] ${slug} found no move`, error);
  }
  parentPort?.postMessage(answer);
});
