/** Renders the board: Phaser, DOM elements or three.js. */
export type GameRenderer = 'phaser' | 'dom' | 'three';

export interface GameTurnRule {
  /** "free": all players act at the same time; "holder": the player who has the game's object is on turn. */
  model: 'sequential' | 'free' | 'holder';
  /** Null without a turn clock. */
  durationSeconds: number | null;
  onTimeout: 'auto_action' | 'skip' | 'eliminate';
}

export interface GamePointRules {
  base_points: number;
  round_win_points?: number;
  finished_token_points?: number;
  step_points?: number;
  final_win_multiplier?: number;
}

export interface RealtimeServerSpec {
  tickHz: number;
  snapshotHz: number;
  /** Maximum number of inputs a second from one client. */
  maxInputHz: number;
  /** Without an input for this time the stick counts as centred. */
  inputTimeoutMs?: number;
  /** Play area in scene units. */
  worldWidth: number;
  worldHeight: number;
}

export interface GameDefinition {
  /** Tools open as one-player rooms. */
  type: 'game' | 'tool';
  slug: string;
  name: string;
  minPlayers: number;
  maxPlayers: number;
  maxConcurrentPlayers?: number;
  dimension: '2d' | '3d';
  renderer: GameRenderer;
  teamSize: number | null;
  /** Whether the match ends or continues when a player leaves. */
  midMatchLeave: 'finish_match' | 'continue';
  /** Points lost by leaving; null for the default penalty. */
  leavePenalty: number | null;
  requiresLoadingGate: boolean;
  /** Null without a limit. */
  matchTimeLimitSeconds: number | null;
  /** Time between a match's start and its first turn. */
  introMs: number;
  turn: GameTurnRule;
  pointRules: GamePointRules;
  /** "physics_replay": clients replay every shot with the shared simulation. */
  sync: 'turn_based' | 'physics_replay' | 'shared_clock';
  realtimeServer: RealtimeServerSpec | null;
  vip: boolean;
  superVip: boolean;
  status: 'active' | 'coming_soon';
  /** Each player sees only a part of the state. */
  hiddenInfo: boolean;
  rejoinable: boolean;
  botSupported: boolean;
  botRoomPolicy?: 'full-bots-only';
  /** Bots leave the other seats free; by default they take all. */
  mostWithBots?: number;
  voiceEnabled: boolean;
}
