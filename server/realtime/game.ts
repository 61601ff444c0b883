import type { GameState } from '#runtime/rules/records/match.ts';
import type { ArenaPlayerPose, RunnerAction, SnapshotContent } from '#runtime/rules/records/realtime.ts';
import type { RoomSettings } from '#runtime/rules/records/room.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';
import type { MatchEnding, MatchSetup, Moment } from '../games/module.ts';

/** What a player wants, as checked as far as no game has to be known for it. */
export interface PlayerInput {
  seq: number;
  /** Ground direction along x and z, at most 1 long. */
  moveX: number;
  moveZ: number;
  jumps: boolean;
  /** Where his page has him: finite numbers, but nothing that he could not invent. */
  pose?: ArenaPlayerPose;
  action?: RunnerAction;
}

/** Bots do what people can do. */
export type BotInput = Partial<Omit<PlayerInput, 'seq'>>;

export interface WorldStart extends Moment {
  /** Of the match, with the players in their order. */
  state: GameState;
  settings: RoomSettings;
  /** `now` and the game's intro, milliseconds since the epoch. */
  startsAt: number;
}

export interface Tick {
  /** When the tick is due, milliseconds since the epoch; the snapshot carries it. */
  now: number;
  /** Since the last tick: more than usual after ticks that were left out. */
  seconds: number;
}

export interface WorldEnding extends MatchEnding {
  /** What the match's state says of the result, such as its `score`. */
  shown?: object;
}

/** The moving part of a match. It lives in memory and changes in place. */
export interface World {
  /** Everything moves on. The runner leaves ticks out when it is late. */
  tick(tick: Tick): void;
  /** `now`: when it arrived, milliseconds since the epoch. A player who falls silent gives one without a move. */
  input(userId: string, input: PlayerInput, now: number): void;
  /** What this bot does now. Asked at every tick, so it may look around but not search. */
  steer(botId: string, difficulty: BotDifficulty): BotInput | null;
  snapshot(): SnapshotContent;
  /** Whether this tick must be shown at once instead of with the next snapshot. */
  hasNews?(): boolean;
  leave(userId: string): void;
  /** The player's page is a new one, whose `seq` may begin lower. */
  reconnect?(userId: string): void;
  /** Null while the match goes on. */
  ending(): WorldEnding | null;
  onTimeLimit(): WorldEnding;
}

/** One real-time game. How often it ticks and tells stands in the catalogue. */
export interface RealtimeGame {
  /** Whether a match can start with these seats taken; missing: with any. */
  acceptsSeats?(seats: readonly number[]): boolean;
  /** What the match page shows around the moving world. */
  create(setup: MatchSetup): GameState;
  /** Everybody has loaded the game. */
  begin(start: WorldStart): World;
}
