import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { longestStride, type SnapshotBuffer } from './snapshotBuffer.ts';

/** Speed in units a second at which a character catches up after late snapshots. */
const catchUpSpeed = 2 * arenaRunSpeed;
/**
 * For this time after a gap in the stream, characters are displayed with an additional delay that hides further gaps.
 */
const cautiousMs = 2000;
/** During that time the distance to the correct position shrinks exponentially, at this rate a second. */
const trailingRate = 15;

const isPutElsewhere = (from: ArenaPlayerPose, to: ArenaPlayerPose, distance: number) =>
  distance > longestStride || (from.motion === 'fall' && to.motion !== 'fall');

/** Nobody runs on the spot while the line is dead. */
const stand = (pose: ArenaPlayerPose): ArenaPlayerPose =>
  pose.motion === 'walk' ? { ...pose, motion: 'idle', speed: 0 } : pose;

/** Displayed characters: they follow the snapshot buffer without jumps after late or lost snapshots. */
export class SmoothCharacters {
  private drawn = new Map<UserId, ArenaPlayerPose>();
  private drawnAt = 0;
  private cautiousUntil = Number.NEGATIVE_INFINITY;

  /** Call it once a frame; null before the first snapshot. */
  step(buffer: SnapshotBuffer, localTime: number): ArenaPlayerPose[] | null {
    const sampled = buffer.sample(localTime);
    if (!sampled) return null;
    const poses = buffer.isSilent(localTime) ? sampled.map(stand) : sampled;
    const seconds = Math.max(0, localTime - this.drawnAt) / 1000;
    this.drawnAt = localTime;
    if (buffer.frames.length < 2) this.cautiousUntil = localTime + cautiousMs;
    const part = localTime < this.cautiousUntil ? 1 - Math.exp(-trailingRate * seconds) : 1;

    const drawn = poses.map((pose) => {
      const last = this.drawn.get(pose.id);
      const distance = last ? Math.hypot(pose.x - last.x, pose.z - last.z) : 0;
      if (!last || distance === 0 || isPutElsewhere(last, pose, distance)) return pose;
      const reach = Math.min(part, (catchUpSpeed * seconds) / distance);
      return {
        ...pose,
        x: last.x + (pose.x - last.x) * reach,
        z: last.z + (pose.z - last.z) * reach,
      };
    });
    this.drawn = new Map(drawn.map((pose) => [pose.id, pose]));
    return drawn;
  }
}
