import type { FinishedMatchPlayer, GameFinishedMessage, GameState } from '#runtime/rules/records/match.ts';
import type { RoomSettings } from '#runtime/rules/records/room.ts';
import type { BotSettings } from '#runtime/rules/records/staffPeople.ts';

export interface RoomMember {
  id: string;
  userId: string;
  isBot: boolean;
  seatIndex: number;
  isReady: boolean;
  cancelRequested: boolean;
  joinedAt: string;
  /** End of the time in which a member without a connection may come back; null while connected. */
  disconnectedUntil: string | null;
  /** When a bot gets up after a match; null while it stays. */
  leavesAt: string | null;
}

/** A room lives while it has members. */
export interface Room {
  id: string;
  gameId: string;
  slug: string;
  name: string;
  ownerId: string;
  settings: RoomSettings;
  /** In the order in which they came. */
  members: RoomMember[];
  kickedIds: string[];
  invitedIds: string[];
  /** The running match; null while the room waits. */
  matchId: string | null;
  /** The latest result, for members whose connection was gone when it was told. */
  lastFinish: { message: GameFinishedMessage; at: string; unseenBy: string[] } | null;
  /** Since when nobody came, left or was invited: free bots wait for quiet. */
  quietSince: string;
  createdAt: string;
}

export interface MatchPlayer extends FinishedMatchPlayer {
  isBot: boolean;
  /** Left the match for good. */
  hasLeft: boolean;
}

/** A running match. */
export interface Match {
  id: string;
  roomId: string;
  gameId: string;
  slug: string;
  /** From 1, one more with each change of `state`. */
  version: number;
  /** What the game's module keeps; players get their view of it. */
  state: GameState;
  /** As they were at the start, in seat order. */
  players: MatchPlayer[];
  /** Ids of the latest accepted actions. */
  actionIds: string[];
  /** Up until the players have loaded the game. */
  gate: { readyIds: string[]; deadlineAt: number } | null;
  /** Milliseconds since the epoch; null without a time limit, and while the gate is up. */
  endsAt: number | null;
  /** When `state` last changed, milliseconds since the epoch. */
  changedAt: number;
}

/** How many matches a player without a subscription has started on a day. */
export interface DailyStarts {
  /** User UUID. */
  id: string;
  /** Days since the epoch, in Tehran. */
  day: number;
  count: number;
}

export interface PlaySettings {
  id: 'play';
  freeDailyGameLimit: number;
  bots: BotSettings;
}
