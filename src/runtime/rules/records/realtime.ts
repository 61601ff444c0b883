import type { CharacterPose, colorFloorColors } from '../sharedCharacter.ts';
import type { MatchReference } from './match.ts';

/** One character of the shared-character games. */
export interface ArenaPlayerPose extends CharacterPose {
  /** User UUID. */
  id: string;
  /** Units a second; 0 when missing. */
  vx?: number;
  vy?: number;
  vz?: number;
  /** Units a second on the ground. */
  speed?: number;
}

export interface ArenaSnapshotData {
  players: ArenaPlayerPose[];
}

export interface VolleyballSound {
  /** Rises over the match; successive snapshots repeat sounds. */
  id: number;
  kind: 'step' | 'jump' | 'playerHit' | 'surfaceHit';
}

export interface VolleyballSnapshotData extends ArenaSnapshotData {
  ball: { x: number; y: number; z: number };
  /** Of the red and the blue team. */
  points: [number, number];
  /** 0 (red) or 1 (blue) while that team is awarded a point; null during play. */
  scoringSide: 0 | 1 | null;
  sounds: VolleyballSound[];
}

export type ColorFloorColor = (typeof colorFloorColors)[number];

export interface ColorFloorRound {
  phase: 'preview' | 'move' | 'drop' | 'survival';
  stage: number;
  /** The safe colour. */
  target: ColorFloorColor;
  /** Left of the phase at the snapshot's time. */
  remainingMs: number;
  /** By tile index. */
  tiles: (ColorFloorColor | 'white')[];
  /** These three in the survival phase only: its clock, where it ended, and when each tile drops. */
  elapsedMs?: number;
  endedAtMs?: number | null;
  dropAtMs?: number[];
}

export interface ColorFloorSnapshotData extends ArenaSnapshotData {
  round: ColorFloorRound;
}

export type RunnerLane = -1 | 0 | 1;

export interface LaserRunnerRunner {
  /** User UUID. */
  id: string;
  track: number;
  alive: boolean;
  lane: RunnerLane;
  /** The lane before the last change. */
  from: RunnerLane;
  /** Milliseconds since `startsAt`, like `posedAt`. */
  movedAt: number;
  pose: 'run' | 'jump' | 'slide' | 'prone';
  posedAt: number;
  /** Of the last input that the server applied. */
  seq: number;
}

export interface LaserRunnerSnapshotData {
  players: LaserRunnerRunner[];
  /** How many tracks there are. */
  count: number;
  /** Milliseconds since the epoch. */
  startsAt: number;
  seed: number;
}

/** What each real-time game's snapshots hold, by slug. */
export interface SnapshotData {
  arena_3d: ArenaSnapshotData;
  volleyball: VolleyballSnapshotData;
  color_floor: ColorFloorSnapshotData;
  laser_runner: LaserRunnerSnapshotData;
}

export type RealtimeSlug = keyof SnapshotData;

/** The part of a snapshot that belongs to the game. */
export type SnapshotContent = {
  [Slug in RealtimeSlug]: { gameSlug: Slug; data: SnapshotData[Slug] };
}[RealtimeSlug];

/** "game:snapshot" of one game */
export interface SnapshotOf<Slug extends RealtimeSlug> extends MatchReference {
  gameSlug: Slug;
  /** Rises within a match; some are left out. */
  tick: number;
  /** Of the tick, milliseconds since the epoch. */
  serverTime: number;
  data: SnapshotData[Slug];
}

/** "game:snapshot" */
export type GameSnapshotMessage = { [Slug in RealtimeSlug]: SnapshotOf<Slug> }[RealtimeSlug];

/** The games whose characters walk freely. */
export type CharacterSlug = Exclude<RealtimeSlug, 'laser_runner'>;
export type CharacterSnapshot = { [Slug in CharacterSlug]: SnapshotOf<Slug> }[CharacterSlug];

export interface RunnerAction {
  action: 'left' | 'right' | 'jump' | 'slide' | 'prone';
  /** Server time at which the player acted, milliseconds since the epoch. */
  at: number;
}

/** "game:input" */
export interface GameInputMessage extends MatchReference {
  /** Rises with each input of a page. */
  seq: number;
  /** Wanted ground direction along x and z, at most 1 long. */
  moveX: number;
  moveY: number;
  aimX: 0;
  aimY: 0;
  /** A jump was asked for since the last input. */
  fire: boolean;
  /** Where the player's page has its own character, in the games that let it. */
  arena3DPose?: ArenaPlayerPose;
  runnerAction?: RunnerAction;
}
