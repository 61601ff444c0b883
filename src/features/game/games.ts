/*
 * Maps slugs to the game modules that the app can open. The record's type demands an entry for
 * each slug of the catalogue, so a game added there fails to compile until it is listed here, if
 * only as null.
 */
import type { Game } from '#board-kit/game.ts';
import type { gameCatalogue } from '#rules/catalogue.ts';
import { arena3d } from './arena-3d/game.ts';
import { billiards } from './billiards/game.ts';
import { chess } from './chess/game.ts';
import { colorFloor } from './color-floor/game.ts';
import { discoParty } from './disco-party/game.ts';
import { football } from './football/game.ts';
import { hokm } from './hokm-pasoor/game.ts';
import { hotPotato } from './hot-potato/game.ts';
import { laserRunner } from './laser-runner/game.ts';
import { ludo } from './ludo/game.ts';
import { quoridor } from './quoridor/game.ts';
import { tableArena } from './table-arena/game.ts';
import { ticTacToe } from './tic-tac-toe/game.ts';
import { tool } from './tool/game.ts';
import { volleyball } from './volleyball/game.ts';

/** Every game of the catalogue by slug; null for games that are only announced. */
const games: Record<keyof typeof gameCatalogue, Game | null> = {
  tic_tac_toe: ticTacToe,
  ludo,
  chess,
  hokm_pasoor: hokm,
  quoridor,
  mafia: null,
  football,
  table_arena: tableArena,
  hot_potato: hotPotato,
  disco_party: discoParty,
  arena_3d: arena3d,
  volleyball,
  laser_runner: laserRunner,
  color_floor: colorFloor,
  telephone_drawing: null,
  billiards,
  country_conquest: null,
  effect_viewer: tool,
  model_viewer: tool,
};

/**
 * A Map, unlike a plain object, finds nothing for inherited names such as constructor, and it
 * accepts a slug of type string.
 */
const gamesBySlug = new Map<string, Game | null>(Object.entries(games));

/**
 * Null means a missing slug, an unknown one or a game without a module; callers can't tell them
 * apart.
 */
export const findGame = (slug: string | null | undefined): Game | null => gamesBySlug.get(slug ?? '') ?? null;
