import type { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { ArenaPlayerPose, RunnerAction, SnapshotContent } from '#rules/records/realtime.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { MatchEnding, MatchSetup, Moment } from '../games/module.ts';

/** A player's input, checked as far as that needs no knowledge of the game. */
export interface PlayerInput {
  seq: number;
  /** Direction on the ground along x and z; length at most 1. */
  moveX: number;
  moveZ: number;
  jumps: boolean;
  /** Pose that the player's page claims: finite numbers, otherwise unchecked. See `CheckedPose`. */
  pose?: ArenaPlayerPose;
  /** Server time of what his page showed then, also only claimed. */
  seenAt?: number;
  action?: RunnerAction;
}

/** Bots send the same inputs as people. */
export type BotInput = Partial<Omit<PlayerInput, 'seq'>>;

export interface WorldStart extends Moment {
  /** Initial state of the match; its players are in seat order. */
  state: GameState;
  settings: RoomSettings;
  /** `now` plus the game's intro, milliseconds since the epoch. */
  startsAt: number;
}

export interface Tick {
  /** When the tick was due, milliseconds since the epoch; snapshots carry this time. */
  now: number;
  /** Time since the last tick: longer than usual after skipped ticks. */
  seconds: number;
}

export interface WorldEnding extends MatchEnding {
  /** Fields to add to the match's final state, such as `score`. */
  shown?: object;
}

/** The simulation of a real-time match. It lives in memory and is changed in place. */
export interface World {
  /** Advances the simulation. The runner skips ticks when it is late. */
  tick(tick: Tick): void;
  /**
   * `now`: time of arrival, milliseconds since the epoch. After `inputTimeoutMs` of silence the runner sends an input
   * without movement.
   */
  input(userId: UserId, input: PlayerInput, now: number): void;
  /** The bot's input. Called at every tick, so it must be cheap. */
  steer(botId: UserId, difficulty: BotDifficulty): BotInput | null;
  snapshot(): SnapshotContent;
  /** True to send a snapshot with this tick instead of waiting for the next regular one. */
  needsSnapshot?(): boolean;
  /** Whether this player is out while the others play on; when missing, nobody is out before the end. */
  isOut?(userId: UserId): boolean;
  leave(userId: UserId): void;
  /** The player has a new page, whose `seq` may start again lower. */
  reconnect?(userId: UserId): void;
  /** Null while the match goes on. */
  ending(): WorldEnding | null;
  onTimeLimit(): WorldEnding;
}

/** One real-time game. Its tick and snapshot rates are in the catalogue. */
export interface RealtimeGame {
  /** Room settings of this game besides `privateRoom`, each with its default. */
  settings?: z.ZodRawShape;
  /** Whether a match can start with these seats taken; when missing, any will do. */
  acceptsSeats?(seats: readonly number[]): boolean;
  /** Initial state that the match page shows around the simulation. */
  create(setup: MatchSetup): GameState;
  /** Starts the simulation once the loading gate has opened. */
  begin(start: WorldStart): World;
}
