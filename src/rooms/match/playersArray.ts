import type { GameState } from '#rules/records/match.ts';

/** False for the empty state with which the lobby reserves a match; no board can render it. */
export function hasPlayersArray(state: GameState): boolean {
  if (Array.isArray(state.players)) return true;
  console.error('[GamePage] game state matched a game slug but has no players[] — dropping it.', state);
  return false;
}
