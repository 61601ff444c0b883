import type { GameState } from './match.ts';

/** "waiting" before a match, "in_game" while one runs; "finished" rooms take nobody in. */
export type RoomStatus = 'waiting' | 'in_game' | 'finished';

export interface RoomPlayer {
  /** The membership's own id. */
  id: string;
  /** User UUID. */
  userUuid: string;
  /** Public handle. */
  userId: string;
  fullName: string | null;
  avatarUrl: string | null;
  isBot: boolean;
  hasActiveSubscription: boolean;
  /** Total score in the room's game. */
  gameScore: number;
  isReady: boolean;
  isConnected: boolean;
  /** End of the grace time of a member who is not connected, ISO. */
  disconnectedUntil: string | null;
  /** null: the position in the room's `players` stands in. */
  seatIndex: number | null;
  /** Voted to cancel the running match. */
  cancelRequested: boolean;
  age?: number | null;
  province?: string | null;
  city?: string | null;
}

/** Settings of a room; which keys there are depends on its game. */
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
  /** Left out of broadcasts, because players may see different views. */
  state?: GameState;
  version?: number;
}

/** A room, as GET /rooms/:roomId and "room:state" give it. */
export interface RoomRecord {
  id: string;
  gameId: string;
  name: string;
  game: { slug: string; name: string };
  status: RoomStatus;
  /** User UUID. */
  ownerId: string;
  minPlayers: number;
  maxPlayers: number;
  /** The server would accept the owner's start now. */
  canStart: boolean;
  /** Only invited users may enter. */
  isLocked: boolean;
  settings: RoomSettings;
  activeMatch: RoomActiveMatch | null;
  players: RoomPlayer[];
}

/** One row of a game's rooms list. */
export interface RoomListItem {
  id: string;
  name: string;
  status: RoomStatus;
  currentPlayerCount: number;
  maxPlayers: number;
  isLocked: boolean;
  /** The server would let this viewer in; an invitation counts. */
  canJoin: boolean;
  /** A user whom this viewer reported is among the members. */
  hasReportedPlayer: boolean;
  /** User UUID. */
  ownerId: string;
  ownerUserId: string;
  ownerAvatarUrl: string | null;
  hasHumanPlayers: boolean;
  players: { isBot: boolean }[];
  /** ISO. */
  createdAt: string;
}

/** The room that a user is in, as GET /rooms/current-membership names it. */
export interface RoomMembership {
  roomId: string;
  roomStatus: RoomStatus;
  gameId: string;
}

/** Load of a whole game. */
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
