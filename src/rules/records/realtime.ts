import type { CharacterPose, colorFloorColors } from '../sharedCharacter.ts';
import type { UserId } from './ids.ts';
import type { GamePlayer, GameState, MatchReference } from './match.ts';

/** A character of the games with the shared 3D character. */
export interface ArenaPlayerPose extends CharacterPose {
  id: UserId;
  /** Units a second; 0 when missing. */
  vx?: number;
  vy?: number;
  vz?: number;
  /** Speed on the ground in units a second. */
  speed?: number;
}

/** A player of the games with the shared 3D character. */
export interface CharacterPlayer extends GamePlayer {
  seatIndex: number;
  /** Shop item of the character; null for the default body. */
  skinItemId: string | null;
}

/** Match state of the games whose characters move freely; the movement itself comes in snapshots. */
export interface RealtimeArenaState extends GameState {
  game: CharacterSlug;
  players: CharacterPlayer[];
  /** By user UUID. */
  score: Record<UserId, number>;
}

/** Match state of the laser runner; the run itself comes in snapshots. */
export interface LaserRunnerState extends GameState {
  game: 'laser_runner';
  players: CharacterPlayer[];
  /** Null during the match, and after it when nobody survived the last wave. */
  matchWinnerUserId: UserId | null;
}

export interface ArenaSnapshotData {
  players: ArenaPlayerPose[];
}

export interface PlatformSnapshotData extends ArenaSnapshotData {
  /** When the match runs out of time, milliseconds since the epoch. */
  endsAt: number;
}

export interface VolleyballSound {
  /** Increases during the match; successive snapshots repeat a sound with the same id. */
  id: number;
  kind: 'step' | 'jump' | 'playerHit' | 'surfaceHit';
}

export interface VolleyballSnapshotData extends PlatformSnapshotData {
  /** Server time minus the time in the `seq` of each player's last input; null before the first one. */
  inputLagsMs: (number | null)[];
  ball: { x: number; y: number; z: number };
  /** Points of the red and the blue team. */
  points: [number, number];
  /** 0 (red) or 1 (blue) while that team is awarded a point; null during a rally. */
  scoringSide: 0 | 1 | null;
  sounds: VolleyballSound[];
}

export type ColorFloorColor = (typeof colorFloorColors)[number];

export interface ColorFloorRound {
  phase: 'preview' | 'move' | 'drop' | 'survival';
  stage: number;
  /** The safe colour. */
  target: ColorFloorColor;
  /** Remaining time of the phase at the snapshot's time. */
  remainingMs: number;
  /** Colour by tile index. */
  tiles: (ColorFloorColor | 'white')[];
  /** These three exist in the survival phase only: its elapsed time, when it ended, and when each tile drops. */
  elapsedMs?: number;
  endedAtMs?: number | null;
  dropAtMs?: number[];
}

export interface ColorFloorSnapshotData extends ArenaSnapshotData {
  round: ColorFloorRound;
}

export type RunnerLane = -1 | 0 | 1;

export interface LaserRunnerRunner {
  id: UserId;
  track: number;
  alive: boolean;
  lane: RunnerLane;
  /** The lane before the last change. */
  from: RunnerLane;
  /** Milliseconds since `startsAt`, like `posedAt`. */
  movedAt: number;
  pose: 'run' | 'jump' | 'slide' | 'prone';
  posedAt: number;
  /** `seq` of the last input that the server applied. */
  seq: number;
}

export interface LaserRunnerSnapshotData {
  players: LaserRunnerRunner[];
  /** Number of tracks. */
  count: number;
  /** Milliseconds since the epoch. */
  startsAt: number;
  seed: number;
}

/** Fields of each real-time game's snapshots, by slug. */
export interface SnapshotData {
  arena_3d: PlatformSnapshotData;
  volleyball: VolleyballSnapshotData;
  color_floor: ColorFloorSnapshotData;
  laser_runner: LaserRunnerSnapshotData;
}

export type RealtimeSlug = keyof SnapshotData;

/** The game-specific part of a snapshot. */
export type SnapshotContent = {
  [Slug in RealtimeSlug]: { gameSlug: Slug; data: SnapshotData[Slug] };
}[RealtimeSlug];

/** "game:snapshot" of one game. */
export interface SnapshotOf<Slug extends RealtimeSlug> extends MatchReference {
  gameSlug: Slug;
  /** Increases within a match, with gaps. */
  tick: number;
  /** Time of the tick, milliseconds since the epoch. */
  serverTime: number;
  data: SnapshotData[Slug];
}

/** "game:snapshot" */
export type GameSnapshotMessage = { [Slug in RealtimeSlug]: SnapshotOf<Slug> }[RealtimeSlug];

/** Games whose characters move freely. */
export type CharacterSlug = Exclude<RealtimeSlug, 'laser_runner'>;
export type CharacterSnapshot = { [Slug in CharacterSlug]: SnapshotOf<Slug> }[CharacterSlug];

export interface RunnerAction {
  action: 'left' | 'right' | 'jump' | 'slide' | 'prone';
  /** Server time of the player's action, milliseconds since the epoch. */
  at: number;
}

/** "game:input" */
export interface GameInputMessage extends MatchReference {
  /** Time of the page in microseconds; increases with each input. */
  seq: number;
  /** Direction of the stick along x and z; length at most 1. */
  moveX: number;
  moveY: number;
  aimX: 0;
  aimY: 0;
  /** True when the player has pressed jump since the last input. */
  fire: boolean;
  /** The player's pose on his page, in games with client-side prediction. */
  arena3DPose?: ArenaPlayerPose;
  /** Server time of what his page showed when he had this pose. */
  seenAt?: number;
  runnerAction?: RunnerAction;
}
