import type { z } from 'zod';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GamePlayer, GameState } from '#rules/records/match.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import type { BotDifficulty } from '#rules/records/user.ts';

export interface SeatedPlayer extends GamePlayer {
  seatIndex: number;
  /** Ids of the items that this player has selected for this game, by slot; null for the default look. */
  items: Record<string, string | null>;
  /** Shop item of the player's 3D character; null for the default body. */
  skinItemId: string | null;
}

export interface MatchSetup {
  /** In seat order. */
  players: SeatedPlayer[];
  ownerId: UserId;
  settings: RoomSettings;
  random: Random;
}

/** Clock and random source of one action. */
export interface Moment {
  /** Milliseconds since the epoch. */
  now: number;
  random: Random;
}

export interface GameAction {
  /** Game slug and verb, as in "ludo:roll". */
  type: string;
  /** As the client sent it: unchecked. */
  payload?: unknown;
}

/** How a match ended. In a draw every player is a winner. */
export interface MatchEnding {
  winners: UserId[];
  /** From best to worst, in games that tell them apart. */
  losers: UserId[];
  /** See `GameResult`. */
  teamPoints?: [number, number];
  /** Time until which the board still shows the last state, so that the result waits; milliseconds since the epoch. */
  shownUntil?: number;
}

/**
 * One game, as pure functions on its state. The match runner handles versions, timers, results and bots' delays, and
 * knows no game. States are plain JSON and replaced, never changed in place.
 */
export interface GameModule<State extends GameState = GameState> {
  /** Room settings of this game besides `privateRoom`, each with its default. */
  settings?: z.ZodRawShape;
  /** Whether a match can start with these seats taken; when missing, any will do. */
  acceptsSeats?(seats: readonly number[]): boolean;
  /** Initial state. No clock runs yet, as players may still be loading. */
  create(setup: MatchSetup): State;
  /** Starts the clocks. `startsAt` is when the game's intro ends, milliseconds since the epoch. */
  begin(state: State, startsAt: number): State;
  /** Throws a `Refusal` with a message for the player when the action is not allowed. */
  apply(state: State, userId: UserId, action: GameAction, moment: Moment): State;
  /** Types of actions that players take at the same time and that are accepted with an outdated state version. */
  simultaneousActions?: readonly string[];
  /** When `onDue` has to be called next, milliseconds since the epoch. */
  dueAt(state: State): number | null;
  onDue(state: State, moment: Moment): State;
  /**
   * Whose turn has run out when `onDue` is due. An easy bot then moves for him, and `onDue` is called only when it finds no
   * move.
   */
  latePlayer?(state: State): UserId | null;
  /** The match has reached its time limit; `ending` of the returned state must not be null. */
  onTimeLimit(state: State, moment: Moment): State;
  /** Whether this player is out while the others play on; when missing, nobody is out before the end. */
  isOut?(state: State, userId: UserId): boolean;
  /** A player left for good. If the match goes on, a bot plays for him whenever `botTurn` returns a time. */
  leave(state: State, userId: UserId, moment: Moment): State;
  /**
   * Shifts every running clock by this many milliseconds, after the server was down. A copy of the match's time limit
   * moves by `downMs` only.
   */
  postpone(state: State, ms: number, downMs: number): State;
  /** The part of the state that this player may see; when missing, all of it. */
  view?(state: State, viewerId: UserId): GameState;
  /** Null while the match goes on. */
  ending(state: State): MatchEnding | null;
  /** Since when it has been this player's turn, milliseconds since the epoch; null when it is not. */
  botTurn(state: State, userId: UserId): number | null;
  /** How long a bot waits before this move, in milliseconds; when null or missing, `botThinkingMs`. */
  botPause?(state: State, userId: UserId, difficulty: BotDifficulty): { least: number; most: number } | null;
  /** Runs in a worker thread, so it may take a while. Null skips the move: the turn then runs out. */
  botMove(state: State, userId: UserId, difficulty: BotDifficulty, random: Random): GameAction | null;
}
