import { createContext, Script } from 'node:vm';
import { parentPort } from 'node:worker_threads';

export interface PatternQuestion {
  patterns: string[];
  text: string;
}

/** Far more than a sound pattern needs for one message, also on a busy machine. */
const limitMs = 500;

const question = createContext({ pattern: '', text: '' });
const search = new Script('new RegExp(pattern, "iu").test(text)');

/** Only a script of its own can be stopped in the middle of a pattern. */
function isFound(pattern: string, text: string): boolean {
  Object.assign(question, { pattern, text });
  try {
    return search.runInContext(question, { timeout: limitMs }) === true;
  } catch {
    console.error(`[bots] this pattern takes too long: ${pattern.slice(0, 200)}`);
    return false;
  }
}

parentPort?.on('message', ({ patterns, text }: PatternQuestion) => {
  parentPort?.postMessage(patterns.some((pattern) => isFound(pattern, text)));
});
