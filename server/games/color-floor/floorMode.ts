import type { ColorFloorRound } from '#rules/records/realtime.ts';

/** What the tiles do in one of the game's two modes. Times are milliseconds since the epoch. */
export interface FloorMode {
  /** Moves on to `now`; `isDecided`: at most one player is left. */
  advance(now: number, isDecided: boolean): void;
  /** When this tile dropped or will drop; infinite for one that stays. */
  dropsAt(tile: number): number;
  /** Whether players are still moved by their inputs. */
  isOpen(now: number): boolean;
  /** Whether the board has shown enough of the last fall to end a decided match. */
  isOver(now: number): boolean;
  round(now: number): ColorFloorRound;
}
