/*
 * Defines the games and tools of the platform and finds them by slug. Shared defaults are layered
 * by object spread: `base` lies under `duel` and `scene3d`, and `tool` lies on top of `scene3d`.
 * Each catalogue entry spreads one of these first and then writes its own values, so the last
 * value written wins. Small helpers build the turn and point rules that repeat. The finished
 * object is copied into a map once, when the module loads, and lookups go through that map.
 */
import type { GameDefinition, GamePointRules, GameTurnRule } from './gameDefinition.ts';
import {
  arenaInputTimeoutMs,
  arenaTickHz,
  arenaWorldHeight,
  arenaWorldWidth,
  colorFloorHalfExtent,
} from './sharedCharacter.ts';

/**
 * Must be spread before an entry's own fields, or it would overwrite them. It leaves out the slug,
 * name, player counts, time limit, turn and points, which the entry or a layer in between has to
 * supply. `as const` keeps values such as 'continue' as literal types; widened to string, they
 * would no longer fit a definition that allows only certain words.
 */
const base = {
  type: 'game',
  dimension: '2d',
  renderer: 'dom',
  teamSize: null,
  midMatchLeave: 'continue',
  leavePenalty: 0,
  requiresLoadingGate: false,
  introMs: 3000,
  sync: 'turn_based',
  realtimeServer: null,
  vip: false,
  superVip: false,
  status: 'active',
  hiddenInfo: false,
  rejoinable: true,
  botSupported: false,
  voiceEnabled: true,
} as const;

/**
 * For games of exactly two players. Unlike in `base`, leaving ends the match, and the penalty is
 * null instead of 0. The limit of 1200 seconds is a default: chess keeps it, while tic_tac_toe
 * replaces it with 600.
 */
const duel = {
  ...base,
  minPlayers: 2,
  maxPlayers: 2,
  midMatchLeave: 'finish_match',
  leavePenalty: null,
  matchTimeLimitSeconds: 1200,
  botSupported: true,
} as const;

/**
 * Turns the loading gate on and keeps the intro of 3000 ms from `base`, unless an entry sets its
 * own, as hot_potato does with 5800.
 */
const scene3d = { ...base, dimension: '3d', renderer: 'three', requiresLoadingGate: true } as const;

/**
 * The type 'tool' is what `isTool` looks for. As `scene3d` switches the loading gate on, it has to
 * be switched off again after the spread; the intro and the time limit are removed likewise.
 */
const tool = {
  ...scene3d,
  type: 'tool',
  minPlayers: 1,
  maxPlayers: 1,
  requiresLoadingGate: false,
  matchTimeLimitSeconds: null,
  introMs: 0,
  vip: true,
  superVip: true,
  voiceEnabled: false,
} as const;

/**
 * Takes seconds, not milliseconds as `introMs` does: `turnOf(8)` gives a turn of 8 seconds.
 */
const turnOf = (durationSeconds: number): GameTurnRule => ({
  model: 'sequential',
  durationSeconds,
  onTimeout: 'auto_action',
});

/**
 * Null means that a turn has no time limit of its own; the match may still have one, such as 120
 * seconds in disco_party. Several entries share this one object, so changing it at run time would
 * change all of them.
 */
const freeTurn: GameTurnRule = { model: 'free', durationSeconds: null, onTimeout: 'skip' };

/**
 * Only the base differs between the games that use this. Ludo writes its rules out because its
 * multiplier is 1.5 and it has further fields.
 */
const doubledForWinner = (basePoints: number): GamePointRules => ({
  base_points: basePoints,
  round_win_points: 0,
  final_win_multiplier: 2,
});

/**
 * One object shared by several entries, like `freeTurn`, so it must not be changed in place.
 */
const noPoints: GamePointRules = { base_points: 0 };

/**
 * Every game of the platform, in display order.
 *
 * Twelve fields only describe a game to the reader. No code reads them, so changing them changes nothing: `dimension`,
 * `renderer`, `sync`, `hiddenInfo`, `rejoinable` and `botSupported`; `model` and `onTimeout` of `turn`;
 * `finished_token_points` and `step_points` of `pointRules`; `worldWidth` and `worldHeight` of `realtimeServer`.
 */
export const gameCatalogue = {
  tic_tac_toe: {
    ...duel,
    slug: 'tic_tac_toe',
    name: 'Tic Tac Toe',
    renderer: 'phaser',
    matchTimeLimitSeconds: 600,
    turn: turnOf(8),
    pointRules: doubledForWinner(5),
  },
  ludo: {
    ...base,
    slug: 'ludo',
    name: 'Ludo',
    minPlayers: 2,
    maxPlayers: 4,
    matchTimeLimitSeconds: 1800,
    turn: turnOf(20),
    pointRules: { base_points: 20, finished_token_points: 5, step_points: 0.1, final_win_multiplier: 1.5 },
    vip: true,
    botSupported: true,
  },
  chess: {
    ...duel,
    slug: 'chess',
    name: 'Chess',
    turn: turnOf(60),
    pointRules: doubledForWinner(10),
  },
  hokm_pasoor: {
    ...base,
    slug: 'hokm_pasoor',
    name: 'حکم',
    minPlayers: 4,
    maxPlayers: 4,
    renderer: 'phaser',
    teamSize: 2,
    matchTimeLimitSeconds: 1800,
    turn: turnOf(20),
    pointRules: doubledForWinner(10),
    hiddenInfo: true,
    botSupported: true,
  },
  quoridor: {
    ...duel,
    slug: 'quoridor',
    name: 'Quoridor',
    turn: turnOf(35),
    pointRules: doubledForWinner(5),
  },
  mafia: {
    ...base,
    slug: 'mafia',
    name: 'مافیا',
    minPlayers: 6,
    maxPlayers: 12,
    matchTimeLimitSeconds: 1200,
    turn: freeTurn,
    pointRules: doubledForWinner(10),
    status: 'coming_soon',
    hiddenInfo: true,
  },
  football: {
    ...duel,
    slug: 'football',
    name: 'فوتبال',
    renderer: 'phaser',
    requiresLoadingGate: true,
    turn: turnOf(20),
    pointRules: doubledForWinner(10),
    sync: 'physics_replay',
  },
  table_arena: {
    ...scene3d,
    slug: 'table_arena',
    name: 'رولت ساچمه‌ای',
    minPlayers: 2,
    maxPlayers: 4,
    matchTimeLimitSeconds: 900,
    turn: turnOf(25),
    pointRules: doubledForWinner(15),
    vip: true,
    superVip: true,
    botSupported: true,
  },
  hot_potato: {
    ...scene3d,
    slug: 'hot_potato',
    name: 'پرتاب بمب',
    minPlayers: 2,
    maxPlayers: 6,
    matchTimeLimitSeconds: 300,
    introMs: 5800,
    turn: { model: 'holder', durationSeconds: null, onTimeout: 'eliminate' },
    pointRules: doubledForWinner(15),
    sync: 'shared_clock',
    vip: true,
    superVip: true,
    botSupported: true,
  },
  disco_party: {
    ...scene3d,
    slug: 'disco_party',
    name: 'Disco Party',
    minPlayers: 1,
    maxPlayers: 12,
    matchTimeLimitSeconds: 120,
    turn: freeTurn,
    pointRules: doubledForWinner(15),
    vip: true,
    superVip: true,
    mostWithBots: 6,
  },
  arena_3d: {
    ...scene3d,
    slug: 'arena_3d',
    name: 'آرنای سه‌بعدی',
    minPlayers: 2,
    maxPlayers: 8,
    maxConcurrentPlayers: 10,
    matchTimeLimitSeconds: 120,
    introMs: 0,
    turn: freeTurn,
    pointRules: noPoints,
    sync: 'shared_clock',
    realtimeServer: {
      tickHz: arenaTickHz,
      snapshotHz: arenaTickHz,
      maxInputHz: 30,
      inputTimeoutMs: arenaInputTimeoutMs,
      worldWidth: arenaWorldWidth,
      worldHeight: arenaWorldHeight,
    },
    superVip: true,
    botRoomPolicy: 'full-bots-only',
  },
  volleyball: {
    ...scene3d,
    slug: 'volleyball',
    name: 'والیبال ساحلی',
    minPlayers: 2,
    maxPlayers: 6,
    maxConcurrentPlayers: 10,
    matchTimeLimitSeconds: 120,
    turn: freeTurn,
    pointRules: noPoints,
    sync: 'shared_clock',
    realtimeServer: {
      tickHz: 40,
      snapshotHz: 20,
      maxInputHz: 30,
      inputTimeoutMs: 300,
      worldWidth: 16,
      worldHeight: 8,
    },
  },
  laser_runner: {
    ...scene3d,
    slug: 'laser_runner',
    name: 'فرار لیزری',
    minPlayers: 2,
    maxPlayers: 8,
    matchTimeLimitSeconds: null,
    turn: freeTurn,
    pointRules: noPoints,
    sync: 'shared_clock',
    realtimeServer: { tickHz: 12, snapshotHz: 1, maxInputHz: 16, worldWidth: 42, worldHeight: 120 },
  },
  color_floor: {
    ...scene3d,
    slug: 'color_floor',
    name: 'کف رنگی',
    minPlayers: 2,
    maxPlayers: 8,
    maxConcurrentPlayers: 10,
    matchTimeLimitSeconds: 1800,
    introMs: 0,
    turn: freeTurn,
    pointRules: noPoints,
    sync: 'shared_clock',
    realtimeServer: {
      tickHz: 4,
      snapshotHz: 4,
      maxInputHz: 30,
      inputTimeoutMs: arenaInputTimeoutMs,
      worldWidth: 2 * colorFloorHalfExtent,
      worldHeight: 2 * colorFloorHalfExtent,
    },
    superVip: true,
    botRoomPolicy: 'full-bots-only',
  },
  telephone_drawing: {
    ...base,
    slug: 'telephone_drawing',
    name: 'نقاشی تلفنی',
    minPlayers: 3,
    maxPlayers: 8,
    matchTimeLimitSeconds: 900,
    turn: turnOf(60),
    pointRules: doubledForWinner(10),
    status: 'coming_soon',
    hiddenInfo: true,
  },
  billiards: {
    ...duel,
    slug: 'billiards',
    name: 'بیلیارد',
    turn: turnOf(30),
    pointRules: doubledForWinner(10),
    sync: 'physics_replay',
  },
  country_conquest: {
    ...base,
    slug: 'country_conquest',
    name: 'تصرف کشور',
    minPlayers: 2,
    maxPlayers: 6,
    matchTimeLimitSeconds: 1800,
    turn: turnOf(45),
    pointRules: doubledForWinner(10),
    status: 'coming_soon',
  },
  effect_viewer: {
    ...tool,
    slug: 'effect_viewer',
    name: 'Effect Viewer',
    turn: freeTurn,
    pointRules: noPoints,
  },
  model_viewer: {
    ...tool,
    slug: 'model_viewer',
    name: 'Model Viewer',
    turn: freeTurn,
    pointRules: noPoints,
  },
} satisfies Record<string, GameDefinition>;

/**
 * A map finds only the catalogue's own keys, whereas indexing the object with any string, such as
 * 'constructor', would also find inherited members. The key decides, not the `slug` field, and the
 * compiler does not compare them, so both must be written alike in a new entry.
 */
const definitions = new Map<string, GameDefinition>(Object.entries(gameCatalogue));

/**
 * Matches the slug exactly: 'ludo' is found, the name 'Ludo' gives undefined. Tools and games with
 * the status 'coming_soon' are returned too, so callers who want neither must check `type` and
 * `status`.
 */
export function getGameDefinition(slug: string): GameDefinition | undefined {
  // Hands out the catalogue's own object, not a copy.
  return definitions.get(slug);
}

/** Tools are listed and opened like games, but have no result. */
export const isTool = (slug: string) => getGameDefinition(slug)?.type === 'tool';
