import { type GroundMove, integrateArenaPose } from '#rules/arenaMotion.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaGravity, arenaRunSpeed, arenaWorldHeight, arenaWorldWidth } from '#rules/sharedCharacter.ts';
import { CheckedPose } from '../../realtime/poses.ts';

/** A page that keeps claiming impossible positions for so long has lost touch: its position is taken, on the platform. */
const patienceMs = 1000;
/** After a fall the first pose that arrives can be this far from the spawn point, in units. */
const spawnReach = 1.5;
/** A character runs off the platform, so it does not fall far from its edge. */
const mostDrift = 4;
const lowest = -12;
/** A page that was reloaded goes on from the rounded pose of a snapshot. */
const rounding = 0.001;

const halfWidth = arenaWorldWidth / 2;
const halfHeight = arenaWorldHeight / 2;
const clamp = (value: number, limit: number) => Math.min(limit, Math.max(-limit, value));

/** The claimed pose with nothing in it that contradicts the rules of movement; null when it is impossible. */
function legalPose({ id, motion, speed = 0, x, y, yaw, z }: ArenaPlayerPose): ArenaPlayerPose | null {
  const isFalling = motion === 'fall';
  const margin = isFalling ? mostDrift : 0;
  if (Math.abs(x) > halfWidth + margin || Math.abs(z) > halfHeight + margin) return null;
  if (y < lowest || y > 0 || (!isFalling && y !== 0)) return null;
  const isOverPlatform = Math.abs(x) < halfWidth - rounding && Math.abs(z) < halfHeight - rounding;
  if (isFalling && isOverPlatform) return null;
  const pace = motion === 'idle' ? 0 : Math.min(arenaRunSpeed, Math.max(0, speed));
  return {
    id,
    x,
    y,
    z,
    vx: Math.sin(yaw) * pace,
    vy: isFalling ? -Math.sqrt(-2 * arenaGravity * y) : 0,
    vz: Math.cos(yaw) * pace,
    yaw,
    speed: pace,
    motion,
  };
}

/** The position of a player on the platform whose page simulates his movement. */
export class ClaimedPose {
  readonly spawn: ArenaPlayerPose;
  private readonly checked: CheckedPose;
  /** Since when nothing but impossible poses has arrived, milliseconds since the epoch. */
  private refusedSince: number | null = null;

  constructor(spawn: ArenaPlayerPose, now: number) {
    this.spawn = spawn;
    this.checked = new CheckedPose(spawn, now);
  }

  get pose() {
    return this.checked.pose;
  }

  /** For bots, and for a player whose page is silent: he stands, or falls on. */
  walk(move: GroundMove, now: number, seconds: number) {
    this.refusedSince = null;
    const isResting = move.x === 0 && move.z === 0 && this.pose.motion !== 'fall';
    if (isResting) this.checked.rest(now);
    else this.checked.put(integrateArenaPose(this.pose, this.spawn, move, seconds, false), now);
  }

  offer(claim: ArenaPlayerPose, now: number) {
    const pose = legalPose(claim);
    if (pose && this.isReachable(pose, now)) {
      this.refusedSince = null;
      return;
    }
    this.refusedSince ??= now;
    if (now - this.refusedSince < patienceMs) return;
    const { id, yaw } = claim;
    const [x, z] = [clamp(claim.x, halfWidth), clamp(claim.z, halfHeight)];
    this.checked.put({ id, x, y: 0, z, yaw, motion: 'idle' }, now);
    this.refusedSince = null;
  }

  private isReachable(pose: ArenaPlayerPose, now: number): boolean {
    const last = this.pose;
    if (last.motion !== 'fall') return this.checked.offer(pose, now);
    if (pose.motion === 'fall') return pose.y <= last.y && this.checked.offer(pose, now);
    const distance = Math.hypot(pose.x - this.spawn.x, pose.z - this.spawn.z);
    if (distance > spawnReach) return false;
    this.checked.put(pose, now);
    return true;
  }
}
