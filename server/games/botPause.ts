/*
 * Draws a random pause from the range that the game names for this state or, failing that, from
 * the common one.
 */
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { botThinkingMs } from '../rooms/timing.ts';
import type { GameModule } from './module.ts';

/** How long a bot waits before its move, in milliseconds. */
export function botPauseMs<State extends GameState>(
  { botPause }: GameModule<State>,
  state: State,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): number {
  const { least, most } = botPause?.(state, userId, difficulty) ?? botThinkingMs;
  // With least 400 and most 1000, a draw of 0.5 waits 700.
  return least + random() * (most - least);
}
