import type { UserHandle, UserId } from './ids.ts';
import type { GameState } from './match.ts';

/** "waiting" before a match, "in_game" during one; "finished" rooms cannot be joined. */
export type RoomStatus = 'waiting' | 'in_game' | 'finished';

export interface RoomPlayer {
  /** Id of the membership. */
  id: string;
  userUuid: UserId;
  userId: UserHandle;
  fullName: string | null;
  avatarUrl: string | null;
  isBot: boolean;
  hasActiveSubscription: boolean;
  /** Total points in the room's game. */
  gameScore: number;
  isReady: boolean;
  isConnected: boolean;
  /** End of the grace period of a disconnected member, ISO; null while connected. */
  disconnectedUntil: string | null;
  /** Null means the index in the room's `players`. */
  seatIndex: number | null;
  /** Voted to cancel the running match. */
  cancelRequested: boolean;
  age?: number | null;
  province?: string | null;
  city?: string | null;
}

/** The keys depend on the room's game. */
export interface RoomSettings {
  rounds?: number;
  boardSize?: number;
  privateRoom?: boolean;
  fallingTiles?: boolean;
  [key: string]: unknown;
}

export interface RoomActiveMatch {
  matchId: string;
  gameSlug: string;
  /** Missing in broadcasts, because players may see different parts of it. */
  state?: GameState;
  version?: number;
  /** Players who have left the room since the match began. */
  leavers: RoomPlayer[];
}

/** Response of GET /rooms/:roomId and payload of "room:state". */
export interface RoomRecord {
  id: string;
  gameId: string;
  name: string;
  game: { slug: string; name: string };
  status: RoomStatus;
  ownerId: UserId;
  minPlayers: number;
  maxPlayers: number;
  /** The owner can start the match now. */
  canStart: boolean;
  /** Only invited users may enter. */
  isLocked: boolean;
  settings: RoomSettings;
  activeMatch: RoomActiveMatch | null;
  players: RoomPlayer[];
}

/** A row of a game's rooms list. */
export interface RoomListItem {
  id: string;
  name: string;
  status: RoomStatus;
  currentPlayerCount: number;
  maxPlayers: number;
  isLocked: boolean;
  /** This viewer may enter the room, also because of an invitation. */
  canJoin: boolean;
  /** The owner has removed this viewer and not invited him again. */
  wasRemoved: boolean;
  /** The viewer has reported one of the members. */
  hasReportedPlayer: boolean;
  ownerId: UserId;
  ownerUserId: UserHandle;
  ownerAvatarUrl: string | null;
  hasHumanPlayers: boolean;
  players: { isBot: boolean }[];
  /** ISO. */
  createdAt: string;
}

/** Response of GET /rooms/current-membership. */
export interface RoomMembership {
  roomId: string;
  roomStatus: RoomStatus;
  gameId: string;
}

/** Number of people in all rooms of a game, and its limit. */
export interface GameCapacity {
  currentPlayers: number;
  maxPlayers: number;
}

export const ticTacToeBoardSizes: readonly number[] = [3];

export function numberSetting(settings: RoomSettings, key: string, fallback: number): number {
  const value = settings[key];
  return typeof value === 'number' ? value : fallback;
}

export function booleanSetting(settings: RoomSettings, key: string, fallback: boolean): boolean {
  const value = settings[key];
  return typeof value === 'boolean' ? value : fallback;
}
