import type { Mover } from '#board-kit/game.ts';
import { findGame } from '#features/game/games.ts';
import type { GameActionIntent, GameState } from '#rules/records/match.ts';

/** The action for a move, or null when the state does not allow it. */
export function planMove(
  state: GameState,
  mover: Mover,
  type: string,
  ...move: unknown[]
): GameActionIntent | null {
  const plan = findGame(state.game)?.moves[type]?.(state, mover, ...move);
  return plan ? { type, ...plan } : null;
}
