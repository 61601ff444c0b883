import type { FlowMatchMode } from '#rules/records/botFlow.ts';
import type { ServerContext } from '../../context.ts';
import { aiStandIn } from '../../outside/aiStandIn.ts';
import { Refusal } from '../../refusal.ts';
import { readAiSettings } from '../aiSettings.ts';
import type { HeardMessage } from './memory.ts';
import { fold, onlyWords } from './words.ts';

/** Asks the model; without one, or when it fails, the words decide. */
async function meansSame({ outside, store }: ServerContext, texts: string[], message: string) {
  const settings = readAiSettings(store);
  const ai = settings.enabled && settings.apiKey ? outside.ai : aiStandIn;
  try {
    return await ai.matches(settings, texts, message);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    console.error('[bots] the model compared nothing:', error.message);
    return aiStandIn.matches(settings, texts, message);
  }
}

/** Marks at the end and stretched letters do not count: "خوبییی؟" is "خوبی". */
const isSame = (pattern: string, text: string) =>
  fold(pattern) === fold(text) || (onlyWords(pattern) !== '' && onlyWords(pattern) === onlyWords(text));

/** Whether the message matches one of the patterns; blank patterns match nothing. */
export async function isMatch(
  context: ServerContext,
  { comparisons, text }: HeardMessage,
  { match, patterns }: { match: FlowMatchMode; patterns: string[] },
): Promise<boolean> {
  const filled = patterns.filter((pattern) => pattern.trim() !== '');
  if (filled.length === 0) return false;
  if (match === 'exact') return filled.some((pattern) => isSame(pattern, text));
  if (match === 'contains') return filled.some((pattern) => fold(text).includes(fold(pattern)));
  const key = JSON.stringify([match, filled]);
  const answer =
    comparisons.get(key) ??
    (match === 'regex' ? context.patternSearch.find(filled, text.trim()) : meansSame(context, filled, text));
  comparisons.set(key, answer);
  return answer;
}
