import { type TableArenaSeat, tableArenaSeats } from '#rules/table-arena/state.ts';

export interface GroundPoint {
  x: number;
  z: number;
}

/** Directions from the table's centre, which is the origin; y points up. */
export const tableArenaSeatPositions: Record<TableArenaSeat, GroundPoint> = {
  south: { x: 0, z: 1 },
  east: { x: 1, z: 0 },
  north: { x: 0, z: -1 },
  west: { x: -1, z: 0 },
};

/** Rotation around the vertical axis of somebody who sits there and faces the table. */
export function seatFacingYaw(seat: TableArenaSeat): number {
  const { x, z } = tableArenaSeatPositions[seat];
  return Math.atan2(-x, -z);
}

const characterDistance = 0.6;

/** Where a character stands in its clips' coordinates; in them it sits further back, on the chair. */
export function tableSeatPosition(seat: TableArenaSeat): GroundPoint {
  const { x, z } = tableArenaSeatPositions[seat];
  return { x: x * characterDistance, z: z * characterDistance };
}

export type ShotDirection = 'self' | 'forward' | 'left' | 'right';

export function relativeShotDirection(shooter: TableArenaSeat, target: TableArenaSeat): ShotDirection {
  const count = tableArenaSeats.length;
  const steps = (tableArenaSeats.indexOf(target) - tableArenaSeats.indexOf(shooter) + count) % count;
  return (['self', 'right', 'forward', 'left'] as const)[steps] ?? 'forward';
}
