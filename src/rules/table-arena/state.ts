import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';
import type { TableArenaShot } from './timing.ts';

export const tableArenaSeats = ['south', 'east', 'north', 'west'] as const;
export type TableArenaSeat = (typeof tableArenaSeats)[number];

export const tableArenaItemKinds = ['life', 'peek', 'eject', 'skip', 'double', 'invert'] as const;
export type TableArenaItemKind = (typeof tableArenaItemKinds)[number];

export type TableArenaShell = TableArenaShot['shell'];

export interface TableArenaItem {
  /** Unique in the match. */
  id: string;
  kind: TableArenaItemKind;
}

export interface TableArenaPlayer extends GamePlayer {
  seat: TableArenaSeat;
  lives: number;
  isAlive: boolean;
  /** Shop item of the character; null for the default body. */
  skinItemId: string | null;
  items: TableArenaItem[];
}

export interface TableArenaItemUse {
  /** Increases with every item used in a match. */
  sequence: number;
  itemId: string;
  playerId: UserId;
  kind: TableArenaItemKind;
  /** Only in the state of the player who looked at the shell. */
  peekedShell?: TableArenaShell;
  ejectedShell?: TableArenaShell;
  /** ISO time at which the player has finished looking at the shell. */
  presentationEndsAt?: string;
}

export interface TableArenaState extends TurnGameState {
  game: 'table_arena';
  /** Number of the load, from 1. */
  currentRound: number;
  startingLives: number;
  /** In the order of their turns. */
  players: TableArenaPlayer[];
  gunPickedUp: boolean;
  /** ISO time; null while the gun lies on the table. */
  gunPickupEndsAt: string | null;
  /** ISO time; set when the gun was loaded for this turn. */
  loadRevealEndsAt: string | null;
  /** Live shells of the load when it was new. */
  liveCount: number;
  shellsRemaining: number;
  /** Shots that the player on turn still has to fire. */
  extraShotsRemaining: number;
  lastShot: TableArenaShot | null;
  lastItemUse: TableArenaItemUse | null;
  /** Players whose next turn is skipped. */
  pendingSkipPlayerIds: UserId[];
}
