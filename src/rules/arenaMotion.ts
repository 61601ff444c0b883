import type { ArenaPlayerPose } from './records/realtime.ts';
import {
  arenaGravity,
  arenaMoveVelocity,
  arenaWorldHeight,
  arenaWorldWidth,
  colorFloorPositionLimit,
} from './sharedCharacter.ts';

/** A character that has fallen to this height returns to its spawn point. */
const bottom = -8;

export interface GroundMove {
  x: number;
  z: number;
}

function fallOn(pose: ArenaPlayerPose, spawn: ArenaPlayerPose, seconds: number): ArenaPlayerPose {
  const { vx = 0, vy = 0, vz = 0 } = pose;
  const y = pose.y + vy * seconds - (arenaGravity * seconds ** 2) / 2;
  if (y < bottom) return spawn;
  return {
    ...pose,
    x: pose.x + vx * seconds,
    y,
    z: pose.z + vz * seconds,
    vy: vy - arenaGravity * seconds,
  };
}

const onFloor = (value: number) =>
  Math.min(colorFloorPositionLimit, Math.max(-colorFloorPositionLimit, value));

/**
 * Advances a character by a short time with this input. On the colour floor it cannot leave the floor; from the arena's
 * platform it can fall.
 */
export function integrateArenaPose(
  pose: ArenaPlayerPose,
  spawn: ArenaPlayerPose,
  move: GroundMove | undefined,
  seconds: number,
  isColorFloor: boolean,
): ArenaPlayerPose {
  if (pose.motion === 'fall') return fallOn(pose, spawn, seconds);
  const { vx, vz } = arenaMoveVelocity(move?.x ?? 0, move?.z ?? 0);
  if (vx === 0 && vz === 0) return pose.motion === 'idle' ? pose : { ...pose, motion: 'idle', speed: 0 };
  const [x, z] = [pose.x + vx * seconds, pose.z + vz * seconds];
  const isOff = !isColorFloor && (Math.abs(x) > arenaWorldWidth / 2 || Math.abs(z) > arenaWorldHeight / 2);
  // Without `...pose`, which is much slower: the server calls this thousands of times a second.
  return {
    id: pose.id,
    x: isColorFloor ? onFloor(x) : x,
    y: pose.y,
    z: isColorFloor ? onFloor(z) : z,
    vx,
    vy: 0,
    vz,
    speed: Math.hypot(vx, vz),
    yaw: Math.atan2(vx, vz),
    motion: isOff ? 'fall' : 'walk',
  };
}
