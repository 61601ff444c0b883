import type { UserHandle, UserId } from './ids.ts';

/** Common fields of the players in every game's state. */
export interface GamePlayer {
  id: UserId;
  userId: UserHandle;
  avatarUrl: string | null;
}

/**
 * The server's state of one match. Each game extends it; `game`, its slug, is the discriminant. Fields whose name ends
 * in UserId contain UUIDs; times are ISO texts.
 */
export interface GameState {
  game: string;
  /** "playing" while moves are accepted, "finished" once the result is known. */
  status: string;
  players: GamePlayer[];
  /** Set while developers have paused the match: the game time at that moment, milliseconds since the epoch. */
  devPausedAt?: number;
}

/** Additional fields of turn-based games. */
export interface TurnGameState extends GameState {
  currentTurnUserId: UserId | null;
  /** Changes with each turn, and only then; may be in the future. */
  turnStartedAt: string | null;
  turnDurationSeconds: number;
  /** Null during the match and after a draw. */
  matchWinnerUserId: UserId | null;
  /** Why the match ended: "time_limit", or a reason of the game's own. */
  endedBy?: string | null;
}

/** A move that a board wants to send. */
export interface GameActionIntent {
  /** Game slug and verb, such as "ludo:roll". */
  type: string;
  payload?: object;
  /** Shown until the server answers. */
  predictedState?: GameState;
}

/** "game:action" */
export interface GameActionMessage {
  roomId: string;
  matchId: string;
  type: string;
  payload?: object;
  actionId: string;
  /** The version of the match on which the move is based. */
  baseVersion: number;
}

/** Payload of "game:sync-request", "game:client-ready" and "game:cancel-request". */
export interface MatchReference {
  roomId: string;
  matchId: string;
}

/** "game:leave" */
export interface GameLeaveMessage extends MatchReference {
  /** Set only when a staff member cancels the match for everyone. */
  forceCancel?: true;
  /** Server time in milliseconds, after which the request no longer counts. */
  validUntil?: number;
}

/** Acknowledgement of "game:leave" and "room:leave". */
export interface LeaveAnswer {
  ok: boolean;
  message?: string;
  /** "MATCH_HAS_BEGUN": the player has left the lobby too late and is in a match now. */
  code?: string;
}

/** "room:game-started" */
export interface RoomGameStartedMessage extends MatchReference {
  gameSlug: string;
  /** 0 when missing. */
  version?: number;
  initialState: GameState;
  /** Milliseconds since the epoch, here and in the messages below. */
  serverTime: number;
  /** True while players have to load the game before the match starts. */
  loadingGate?: boolean;
}

/** "game:sync" */
export interface GameSyncMessage extends MatchReference {
  gameSlug: string;
  version: number;
  state: GameState;
  serverTime: number;
  /** False removes the loading gate. */
  loadingGate?: boolean;
}

/** "game:state" */
export interface GameStateMessage extends Omit<GameSyncMessage, 'version' | 'serverTime'> {
  version?: number;
  serverTime?: number;
}

export interface GameEvent {
  /** Unique in the match. */
  id: string;
  /**
   * "match.loading_complete" removes the loading gate; after "match.player_left" it is still the same turn, unless the
   * leaver's. Other types are specific to each game.
   */
  type: string;
  /** The client's action that caused this event. */
  actionId?: string;
}

/** "game:events" */
export interface GameEventsMessage extends MatchReference {
  gameSlug: string;
  fromVersion: number;
  toVersion: number;
  /** The complete state after the events. */
  state: GameState;
  events: GameEvent[];
  serverTime: number;
}

/** "game:rejected" */
export interface GameRejectedMessage extends MatchReference {
  actionId?: string;
  reason?: string;
}

export interface GameResult {
  /** User UUIDs; all players after a draw. */
  winners: UserId[];
  losers: UserId[];
  /** Points by user UUID. */
  score: Record<UserId, number>;
  /** Users whose score was doubled by a subscription. */
  vipScoreUserIds?: UserId[];
  /** Points of the two teams, the better one first, in games that are played for points. */
  teamPoints?: [number, number];
}

export interface FinishedMatchPlayer {
  userUuid: UserId;
  userId: UserHandle;
  fullName?: string | null;
  avatarUrl?: string | null;
  hasActiveSubscription?: boolean;
  age?: number | null;
  province?: string | null;
  city?: string | null;
}

/** "game:finished" */
export interface GameFinishedMessage extends MatchReference {
  gameSlug: string;
  /** Without any `score` the match was cancelled. */
  result: GameResult;
  /** From best to worst. */
  players?: FinishedMatchPlayer[];
  /** UUID of the room's owner. */
  ownerId?: UserId;
  /** Persian text for the players: why the match was cancelled. */
  notice?: string;
}

export interface LoadingGatePlayer {
  userUuid: UserId;
  userId: UserHandle;
  avatarUrl: string | null;
  /** The player's client has loaded the game, and he has closed the tutorial that opens at his first match. */
  isReady: boolean;
  /** His first match of a game whose tutorial opens by itself. */
  isNewcomer?: boolean;
}

/** "game:loading-state" */
export interface LoadingGate extends MatchReference {
  gameSlug: string;
  /** "started" removes the gate, any other text shows it. */
  phase: string;
  players: LoadingGatePlayer[];
  /** When the match starts without the missing players, milliseconds since the epoch. */
  deadlineAt: number;
  serverTime: number;
}

/** Maximum duration of a loading gate. */
export const loadingGateDeadlineMs = 40_000;

/** "room:error" and "game:error" */
export interface RoomErrorMessage {
  roomId?: string;
  /** Among others "ROOM_NOT_FOUND", "ROOM_MEMBERSHIP_LOST", "SUBSCRIPTION_NEEDED" and "DAILY_GAME_LIMIT". */
  code?: string;
  message: string;
  /** Persian; tells the members why their room was closed. */
  closingNotice?: string;
}

/** "room:user-left" */
export interface RoomUserLeftMessage {
  roomId: string;
  /** UUID of the user who left. */
  userId: UserId;
  /** Set when the user left a running match. */
  match?: { id: string; playerName: string };
}
