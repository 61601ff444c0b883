import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';

/** Factor on the run speed: messages arrive unevenly, so a player seems faster for moments. */
const tolerance = 1.2;
/** Largest unused distance that is carried over, in world units. */
const mostReserve = 0.5;

/** Connections of phones halt for such a time; nobody may cross the ground unseen for longer. */
const longestSilenceMs = 1500;

/**
 * Limits the speed of a player whose position comes from his own page. Call `offer` once a tick with the latest pose:
 * after a stall many arrive together.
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

  /** Takes the pose and returns true, unless the distance from the last one exceeds what can be run since. */
  offer(pose: ArenaPlayerPose, now: number): boolean {
    const seconds = Math.max(0, now - this.acceptedAt) / 1000;
    const reach = this.reserve + seconds * arenaRunSpeed * tolerance;
    const distance = Math.hypot(pose.x - this.pose.x, pose.z - this.pose.z);
    if (distance > reach) return false;
    this.reserve = Math.min(mostReserve, reach - distance);
    this.put(pose, now);
    return true;
  }

  /** For a player whose page is silent: when it is heard again soon, he may be as far as he could run meanwhile. */
  rest(now: number) {
    this.pose = { ...this.pose, vx: 0, vz: 0, speed: 0, motion: 'idle' };
    this.acceptedAt = Math.max(this.acceptedAt, now - longestSilenceMs);
  }

  /** For poses that the game sets, without a check. */
  put(pose: ArenaPlayerPose, now: number) {
    this.pose = pose;
    this.acceptedAt = now;
  }
}

const toMillimetres = (value: number) => Math.round(value * 1000) / 1000;

/** The pose as snapshots carry it: rounded, which halves its size. */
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
