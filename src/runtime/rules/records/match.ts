/** The fields that every player of every game's state has. */
export interface GamePlayer {
  /** User UUID. */
  id: string;
  /** Public handle. */
  userId: string;
  avatarUrl: string | null;
}

/**
 * The server's state of one match. Each game extends it and is told apart by `game`, its slug.
 * Fields whose name ends in UserId hold UUIDs; times are ISO texts.
 */
export interface GameState {
  game: string;
  /** "playing" while moves are accepted, "finished" once the match is decided. */
  status: string;
  players: GamePlayer[];
  /** Game time at which a developer pause holds the match, milliseconds since the epoch. */
  devPausedAt?: number;
}

/** What the states of the games with turns add. */
export interface TurnGameState extends GameState {
  currentTurnUserId: string | null;
  /** New at each new turn and unchanged during it; may lie in the future. */
  turnStartedAt: string | null;
  turnDurationSeconds: number;
  /** null while the match is open, and after a draw. */
  matchWinnerUserId: string | null;
  /** What decided the match: "time_limit", or a reason of the game's own. */
  endedBy?: string | null;
}

/** What a board asks for. */
export interface GameActionIntent {
  /** Game slug and verb, as in "ludo:roll". */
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
  /** The match version the move was made on. */
  baseVersion: number;
}

/** What "game:sync-request", "game:client-ready" and "game:cancel-request" carry. */
export interface MatchReference {
  roomId: string;
  matchId: string;
}

/** "game:leave" */
export interface GameLeaveMessage extends MatchReference {
  /** Only when a staff member cancels the match for everyone. */
  forceCancel?: true;
}

/** Acknowledgement of "game:leave" and "room:leave". */
export interface LeaveAnswer {
  ok: boolean;
  message?: string;
}

/** "room:game-started" */
export interface RoomGameStartedMessage extends MatchReference {
  gameSlug: string;
  /** 0 when missing. */
  version?: number;
  initialState: GameState;
  /** Milliseconds since the epoch, here and in the messages below. */
  serverTime: number;
  /** The players must load the game before it starts. */
  loadingGate?: boolean;
}

/** "game:sync" */
export interface GameSyncMessage extends MatchReference {
  gameSlug: string;
  version: number;
  state: GameState;
  serverTime: number;
  /** false ends the loading gate. */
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
  /** "match.loading_complete" ends the loading gate; the others belong to each game. */
  type: string;
  /** The client action that this event carries out. */
  actionId?: string;
}

/** "game:events" */
export interface GameEventsMessage extends MatchReference {
  gameSlug: string;
  fromVersion: number;
  toVersion: number;
  /** The whole state after the events. */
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
  /** User UUIDs; a draw has every player here. */
  winners: string[];
  losers: string[];
  /** Points by user UUID. */
  score: Record<string, number>;
  /** Users whose score a subscription raised. */
  vipScoreUserIds?: string[];
}

export interface FinishedMatchPlayer {
  userUuid: string;
  userId: string;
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
  result: GameResult;
  players?: FinishedMatchPlayer[];
  /** UUID of the room's owner. */
  ownerId?: string;
}

export interface LoadingGatePlayer {
  userUuid: string;
  userId: string;
  avatarUrl: string | null;
  /** This player's client has loaded the game. */
  isReady: boolean;
}

/** "game:loading-state" */
export interface LoadingGate extends MatchReference {
  gameSlug: string;
  /** "started" ends the gate, any other text keeps it up. */
  phase: string;
  players: LoadingGatePlayer[];
  /** When the match starts without the missing players, milliseconds since the epoch. */
  deadlineAt: number;
  serverTime: number;
}

/** Length of a loading gate. */
export const loadingGateDeadlineMs = 40_000;

/** "room:error" and "game:error" */
export interface RoomErrorMessage {
  roomId?: string;
  /** Among them "ROOM_NOT_FOUND", "ROOM_MEMBERSHIP_LOST" and "DAILY_GAME_LIMIT". */
  code?: string;
  message: string;
}

/** "room:user-left" */
export interface RoomUserLeftMessage {
  roomId: string;
  /** UUID of the user who left. */
  userId: string;
  /** Present when the user left a running match. */
  match?: { id: string; playerName: string };
}
