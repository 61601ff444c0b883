import type { z } from 'zod';
import type { Random } from '#runtime/rules/random.ts';
import type { GamePlayer, GameState } from '#runtime/rules/records/match.ts';
import type { RoomSettings } from '#runtime/rules/records/room.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';

export interface SeatedPlayer extends GamePlayer {
  seatIndex: number;
  /** Item ids that this player wears in this game, by slot; null for the game's own look. */
  items: Record<string, string | null>;
}

export interface MatchSetup {
  /** In seat order. */
  players: SeatedPlayer[];
  ownerId: string;
  settings: RoomSettings;
  random: Random;
}

/** What happens to a match happens at a time and with a luck of its own. */
export interface Moment {
  /** Milliseconds since the epoch. */
  now: number;
  random: Random;
}

export interface GameAction {
  /** Game slug and verb, as in "ludo:roll". */
  type: string;
  /** As the player sent it: of any shape. */
  payload?: unknown;
}

/** How a match ended. A draw has every player among the winners. */
export interface MatchEnding {
  winners: string[];
  /** In games scored by place the best first. */
  losers: string[];
  /** Until when the board needs its last state before the result may come, milliseconds since the epoch. */
  shownUntil?: number;
}

/**
 * One game, as pure functions on its state. The match runner owns versions, clocks, results and bots' timing
 * and knows no game. States are plain JSON and replaced, never changed in place.
 */
export interface GameModule<State extends GameState = GameState> {
  /** What rooms of the game can set besides `privateRoom`, each with its default. */
  settings?: z.ZodRawShape;
  /** Whether a match can start with these seats taken; missing: with any. */
  acceptsSeats?(seats: readonly number[]): boolean;
  /** The position before play; no clock runs yet, as players may still be loading. */
  create(setup: MatchSetup): State;
  /** Play begins: sets the clocks. `startsAt` lies the game's intro ahead, milliseconds since the epoch. */
  begin(state: State, startsAt: number): State;
  /** Refuses with the reason that the player reads. */
  apply(state: State, userId: string, action: GameAction, moment: Moment): State;
  /** Actions that players take at the same time, so that each may stand on an outdated version. */
  simultaneousActions?: readonly string[];
  /** When `onDue` must act next, milliseconds since the epoch. */
  dueAt(state: State): number | null;
  onDue(state: State, moment: Moment): State;
  /** The match has reached its time limit; the state must have an ending afterwards. */
  onTimeLimit(state: State, moment: Moment): State;
  /** A player left for good. Where the game goes on, a bot plays for him as long as `botTurn` asks it to. */
  leave(state: State, userId: string, moment: Moment): State;
  /** Moves every running clock by this many milliseconds, after the server was down. */
  postpone(state: State, ms: number): State;
  /** What this player may see of the state; missing: all of it. */
  view?(state: State, viewerId: string): GameState;
  /** Null while the match goes on. */
  ending(state: State): MatchEnding | null;
  /** From when on the match waits for this player, milliseconds since the epoch; null while it does not. */
  botTurn(state: State, userId: string): number | null;
  /** Runs in a thread of its own, so it may think for a while. Null leaves the turn to its clock. */
  botMove(state: State, userId: string, difficulty: BotDifficulty, random: Random): GameAction | null;
}
