import type { ArenaPlayerPose } from '#runtime/rules/records/realtime.ts';
import { arenaRunSpeed } from '#runtime/rules/sharedCharacter.ts';

/** Messages arrive unevenly, so a player seems faster for moments. */
const tolerance = 1.2;
/** What he may save up by standing still or being late, in units. */
const mostReserve = 0.5;

/**
 * The pose of a player whose own page moves him. Ask once a tick, with the latest pose: after a gap in the line
 * many arrive together.
 */
export class CheckedPose {
  private reserve = mostReserve;
  pose: ArenaPlayerPose;
  /** Milliseconds since the epoch. */
  private acceptedAt: number;

  constructor(pose: ArenaPlayerPose, now: number) {
    this.pose = pose;
    this.acceptedAt = now;
  }

  /** False where nobody can have run so far since the last pose that was taken. */
  offer(pose: ArenaPlayerPose, now: number): boolean {
    const seconds = Math.max(0, now - this.acceptedAt) / 1000;
    const reach = this.reserve + seconds * arenaRunSpeed * tolerance;
    const distance = Math.hypot(pose.x - this.pose.x, pose.z - this.pose.z);
    if (distance > reach) return false;
    this.reserve = Math.min(mostReserve, reach - distance);
    this.put(pose, now);
    return true;
  }

  /** The game itself moves him. */
  put(pose: ArenaPlayerPose, now: number) {
    this.pose = pose;
    this.acceptedAt = now;
  }
}

const toMillimetres = (value: number) => Math.round(value * 1000) / 1000;

/** As snapshots carry it: half as long. */
export const shortPose = ({
  id,
  motion,
  speed = 0,
  vx = 0,
  vy = 0,
  vz = 0,
  x,
  y,
  yaw,
  z,
}: ArenaPlayerPose) => ({
  id,
  x: toMillimetres(x),
  y: toMillimetres(y),
  z: toMillimetres(z),
  vx: toMillimetres(vx),
  vy: toMillimetres(vy),
  vz: toMillimetres(vz),
  yaw: toMillimetres(yaw),
  speed: toMillimetres(speed),
  motion,
});
