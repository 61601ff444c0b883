/*
 * Finds the module that runs a game, given its slug. Real-time games are looked up first and
 * adapted from their own registry; the others come from a fixed table, whose modules are wrapped
 * once, when this code loads, so that their errors can be told from a player's refused action.
 * Callers either handle a missing module themselves or let it become a refusal.
 */
import type { gameCatalogue } from '#rules/catalogue.ts';
import type { RealtimeSlug } from '#rules/records/realtime.ts';
import { realtimeGames } from '../realtime/games.ts';
import { matchModuleOf } from '../realtime/matchModule.ts';
import { Refusal } from '../refusal.ts';
import { billiards } from './billiards/billiards.ts';
import { chess } from './chess/chess.ts';
import { discoParty } from './disco-party/discoParty.ts';
import { GameFailure, runGame } from './failure.ts';
import { football } from './football/football.ts';
import { hokm } from './hokm/hokm.ts';
import { hotPotato } from './hot-potato/hotPotato.ts';
import { ludo } from './ludo/ludo.ts';
import type { GameModule } from './module.ts';
import { quoridor } from './quoridor/quoridor.ts';
import { tableArena } from './table-arena/tableArena.ts';
import { ticTacToe } from './tic-tac-toe/ticTacToe.ts';
import { createTool } from './tool/tool.ts';

/**
 * The catalogue's games by slug, null for those that are only announced. Real-time games are in `realtime/games.ts`.
 */
const gameModules: Record<Exclude<keyof typeof gameCatalogue, RealtimeSlug>, GameModule | null> = {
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
  mafia: null,
  telephone_drawing: null,
  country_conquest: null,
  effect_viewer: createTool('effect_viewer'),
  model_viewer: createTool('model_viewer'),
};

/** The module with functions that throw a `GameFailure` when they fail. A refused action of a player is none. */
function watched(module: GameModule): GameModule {
  // Calls the function without its module as `this`, so a game's functions must not rely on
  // `this`.
  const watch =
    <Input extends unknown[], Output>(run: (...input: Input) => Output) =>
    (...input: Input) =>
      runGame(() => run(...input));
  // Optional functions stay undefined when a game lacks them, because callers read their absence
  // as a default. What is not listed below, such as `botMove` and `acceptsSeats`, passes through
  // the spread unwrapped.
  const { apply, botPause, isOut, latePlayer, view } = module;
  return {
    ...module,
    create: watch(module.create),
    begin: watch(module.begin),
    apply(state, userId, action, moment) {
      try {
        return apply(state, userId, action, moment);
      } catch (error) {
        // A `Refusal` carries a message for the player, so it must get through unchanged.
        throw error instanceof Refusal ? error : new GameFailure(error);
      }
    },
    dueAt: watch(module.dueAt),
    latePlayer: latePlayer && watch(latePlayer),
    onDue: watch(module.onDue),
    onTimeLimit: watch(module.onTimeLimit),
    isOut: isOut && watch(isOut),
    leave: watch(module.leave),
    postpone: watch(module.postpone),
    view: view && watch(view),
    ending: watch(module.ending),
    botTurn: watch(module.botTurn),
    botPause: botPause && watch(botPause),
  };
}

/**
 * The null of an announced game is kept. A map also finds nothing for slugs such as "constructor",
 * which a plain object would inherit.
 */
const modulesBySlug = new Map(
  Object.entries(gameModules).map(([slug, module]) => [slug, module && watched(module)]),
);

export function findGameModule(slug: string): GameModule | undefined {
  const realtimeGame = realtimeGames.get(slug);
  if (realtimeGame) return matchModuleOf(realtimeGame);
  // Null becomes undefined, so an announced game and an unknown slug look the same to callers.
  return modulesBySlug.get(slug) ?? undefined;
}

export function gameModuleOrRefuse(slug: string): GameModule {
  const module = findGameModule(slug);
  if (!module) throw new Refusal('این بازی هنوز آماده نیست.', 409);
  return module;
}
