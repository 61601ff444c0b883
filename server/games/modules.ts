import { realtimeGames } from '../realtime/games.ts';
import { matchModuleOf } from '../realtime/matchModule.ts';
import { Refusal } from '../refusal.ts';
import { billiards } from './billiards/billiards.ts';
import { chess } from './chess/chess.ts';
import { discoParty } from './disco-party/discoParty.ts';
import { football } from './football/football.ts';
import { hokm } from './hokm/hokm.ts';
import { hotPotato } from './hot-potato/hotPotato.ts';
import { ludo } from './ludo/ludo.ts';
import type { GameModule } from './module.ts';
import { quoridor } from './quoridor/quoridor.ts';
import { tableArena } from './table-arena/tableArena.ts';
import { ticTacToe } from './tic-tac-toe/ticTacToe.ts';
import { createTool } from './tool/tool.ts';

/** Every playable turn-based game, by slug; real-time games are in `realtime/games.ts`. */
const gameModules: Record<string, GameModule> = {
  tic_tac_toe: ticTacToe,
  chess,
  quoridor,
  ludo,
  hokm_pasoor: hokm,
  football,
  billiards,
  table_arena: tableArena,
  hot_potato: hotPotato,
  disco_party: discoParty,
  effect_viewer: createTool('effect_viewer'),
  model_viewer: createTool('model_viewer'),
};

export function findGameModule(slug: string): GameModule | undefined {
  const realtimeGame = realtimeGames.get(slug);
  if (realtimeGame) return matchModuleOf(realtimeGame);
  return Object.hasOwn(gameModules, slug) ? gameModules[slug] : undefined;
}

export function gameModuleOrRefuse(slug: string): GameModule {
  const module = findGameModule(slug);
  if (!module) throw new Refusal('این بازی هنوز آماده نیست.', 409);
  return module;
}
