import { Refusal } from '../refusal.ts';
import type { GameModule } from './module.ts';
import { ticTacToe } from './ticTacToe.ts';

/** Every game that can be played, by slug. */
const gameModules: Record<string, GameModule> = {
  tic_tac_toe: ticTacToe,
};

export const findGameModule = (slug: string): GameModule | undefined =>
  Object.hasOwn(gameModules, slug) ? gameModules[slug] : undefined;

export function gameModuleOrRefuse(slug: string): GameModule {
  const module = findGameModule(slug);
  if (!module) throw new Refusal('این بازی هنوز آماده نیست.', 409);
  return module;
}
