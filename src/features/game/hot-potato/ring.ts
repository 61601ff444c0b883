/*
 * Spreads the players evenly over a circle on the ground, in the order of their seats.
 */
import type { HotPotatoPlayer } from '#rules/hot-potato/state.ts';
import type { UserId } from '#rules/records/ids.ts';

/** The players stand in a ring round the origin. */
export const hotPotatoSeatRadius = 2.4;

export interface GroundPoint {
  x: number;
  z: number;
}

/** Places by player id. */
export function placePlayers(players: readonly HotPotatoPlayer[]): ReadonlyMap<UserId, GroundPoint> {
  // Sorts a copy, as `sort` would reorder the caller's list.
  const inOrder = [...players].sort((a, b) => a.seatIndex - b.seatIndex);
  return new Map(
    inOrder.map(({ id }, place) => {
      // Gaps in the seat numbers leave no gap in the ring. Of four players, the first stands at
      // (0, -2.4) and the second at (2.4, 0).
      const angle = (place / inOrder.length) * 2 * Math.PI - Math.PI / 2;
      return [id, { x: hotPotatoSeatRadius * Math.cos(angle), z: hotPotatoSeatRadius * Math.sin(angle) }];
    }),
  );
}
