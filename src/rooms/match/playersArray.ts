import type { GameState } from '#runtime/rules/records/match.ts';

/** The lobby holds a match's place with a state that has no players yet: no board can draw it. */
export function hasPlayersArray(state: GameState): boolean {
  if (Array.isArray(state.players)) return true;
  console.error('[GamePage] game state matched a game slug but has no players[] — dropping it.', state);
  return false;
}
