/** What draws a game's board: the 2D framework, plain page elements or the 3D engine. */
export type GameRenderer = 'phaser' | 'dom' | 'three';

export interface GameTurnRule {
  /** "free": all players act at once; "holder": whoever holds the object of the game is on turn. */
  model: 'sequential' | 'free' | 'holder';
  /** null: no turn clock. */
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
  /** Inputs a second that one client may send. */
  maxInputHz: number;
  /** After this time without an input the stick counts as centred. */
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
  /** What a player who leaves a running match does to the others' match. */
  midMatchLeave: 'finish_match' | 'continue';
  /** Points lost by leaving; null: the usual penalty. */
  leavePenalty: number | null;
  requiresLoadingGate: boolean;
  /** null: no limit. */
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
  /** Players see different views of one state. */
  hiddenInfo: boolean;
  rejoinable: boolean;
  botSupported: boolean;
  botRoomPolicy?: 'full-bots-only';
  voiceEnabled: boolean;
}
