/** The arena's platform in scene units: x from -15 to 15, z from -11 to 11; outside it a player falls. */
export const arenaWorldWidth = 30;
export const arenaWorldHeight = 22;
/** Server ticks and snapshots a second; the board also sends its input at this rate. */
export const arenaTickHz = 20;
export const arenaInputTimeoutMs = 250;
/** Units a second with the stick fully deflected. */
export const arenaRunSpeed = 2.7;
/** Units per second squared. */
export const arenaGravity = 16;

export const colorFloorGridSize = 8;
export const colorFloorTileSize = 2.2;
export const colorFloorHalfExtent = (colorFloorGridSize * colorFloorTileSize) / 2;
/** Players cannot come closer to the floor's edge than this. */
export const colorFloorPositionLimit = colorFloorHalfExtent - 0.06;
export const colorFloorColors = ['red', 'blue', 'yellow', 'green'] as const;
export const colorFloorMoveMs = 3000;
/** How long a tile shakes before it drops. */
export const colorFloorWarningMs = 1200;
export const colorFloorDropMs = 3000;

/** Smaller deflections of the stick count as centred. */
const stickDeadZone = 0.08;
const spawnCircleRadius = 3.8;

/** Position of the feet in scene units; the ground is at y = 0. */
export interface CharacterPose {
  x: number;
  y: number;
  z: number;
  /** Radians around the vertical axis; 0 faces +z. */
  yaw: number;
  motion: 'idle' | 'walk' | 'fall';
}

/** Velocity on the ground by the stick's vector, which may be longer than 1. */
export function arenaMoveVelocity(x: number, z: number): { vx: number; vz: number } {
  const length = Math.hypot(x, z);
  if (length <= stickDeadZone) return { vx: 0, vz: 0 };
  const scale = arenaRunSpeed / Math.max(1, length);
  return { vx: x * scale, vz: z * scale };
}

/** Players start on a circle and face its centre. */
export function arenaSpawnPose(seat: number, seatCount: number): CharacterPose {
  const angle = (seat / seatCount) * 2 * Math.PI;
  return {
    x: spawnCircleRadius * Math.sin(angle),
    y: 0,
    z: spawnCircleRadius * Math.cos(angle),
    yaw: angle + Math.PI,
    motion: 'idle',
  };
}

export function colorFloorTileCenter(index: number): { x: number; z: number } {
  return {
    x: ((index % colorFloorGridSize) + 0.5) * colorFloorTileSize - colorFloorHalfExtent,
    z: (Math.floor(index / colorFloorGridSize) + 0.5) * colorFloorTileSize - colorFloorHalfExtent,
  };
}

/** Index of the tile under a point; -1 outside the floor. */
export function colorFloorTileIndexAt(x: number, z: number): number {
  const column = Math.floor((x + colorFloorHalfExtent) / colorFloorTileSize);
  const row = Math.floor((z + colorFloorHalfExtent) / colorFloorTileSize);
  const isOnFloor = column >= 0 && column < colorFloorGridSize && row >= 0 && row < colorFloorGridSize;
  return isOnFloor ? row * colorFloorGridSize + column : -1;
}

export function colorFloorSpawnPose(seat: number, seatCount: number): CharacterPose {
  const pose = arenaSpawnPose(seat, seatCount);
  return { ...pose, ...colorFloorTileCenter(colorFloorTileIndexAt(pose.x, pose.z)) };
}
