import { gameCatalogue } from '#rules/catalogue.ts';
import type { ArenaPlayerPose, CharacterSnapshot } from '#rules/records/realtime.ts';

const maxFrames = 10;
const maxIntervalMs = 1000;
const leastRenderDelayMs = 100;
/** Longer than the pauses of a slow line that works, even with four snapshots a second. */
const silenceMs = 600;
/** Events of known time, such as dropping tiles, are shown for so long without a newer snapshot. */
export const longestAheadMs = 250;
/** A larger distance between two snapshots is a teleport, not a movement. */
export const longestStride = 4;

const clampUnit = (value: number) => Math.min(1, Math.max(0, value));
const mix = (from: number, to: number, part: number) => from + (to - from) * part;

/** Shortest signed angle between two directions, from -π to π. */
export const turnBetween = (from: number, to: number) => Math.atan2(Math.sin(to - from), Math.cos(to - from));

function poseBetween(from: ArenaPlayerPose, to: ArenaPlayerPose | undefined, part: number, spanMs: number) {
  if (!to || (from.motion === 'fall' && to.motion !== 'fall')) return from;
  const distance = Math.hypot(to.x - from.x, to.z - from.z);
  if (distance > longestStride) return from;
  return {
    ...from,
    x: mix(from.x, to.x, part),
    y: mix(from.y, to.y, part),
    z: mix(from.z, to.z, part),
    yaw: from.yaw + part * turnBetween(from.yaw, to.yaw),
    speed: (distance * 1000) / spanMs,
  };
}

/**
 * The latest snapshots of one match. They are displayed with a short delay, so that the next one has usually arrived.
 * Local times are `performance.now()` in milliseconds.
 */
export class SnapshotBuffer {
  frames: CharacterSnapshot[] = [];
  /** Server time minus local time in milliseconds, by the snapshots with the lowest latency. */
  clockOffset = 0;
  /** Server time between two snapshots, in milliseconds. */
  snapshotIntervalMs = 0;
  /** Server time of the displayed moment. */
  renderTime = Number.NEGATIVE_INFINITY;
  generation = 0;
  /** When the last snapshot came. */
  private heardAt = 0;

  /** Incremented with each new stream. */
  get streamGeneration() {
    return this.generation;
  }

  reset() {
    this.generation += 1;
    this.frames = [];
    this.snapshotIntervalMs = 0;
    this.renderTime = Number.NEGATIVE_INFINITY;
  }

  /** Whether nothing comes any more: what the player does now does not reach the server either. */
  isSilent(localTime: number): boolean {
    return localTime - this.heardAt > silenceMs;
  }

  /** Server time of what the page shows of the latest snapshot; missing before the first one. */
  seenAt(localTime: number): number | undefined {
    const latest = this.latestSnapshot();
    return latest && latest.serverTime + Math.min(longestAheadMs, Math.round(localTime - this.heardAt));
  }

  /** False for a snapshot that is not newer than the last one, which is dropped. */
  push(snapshot: CharacterSnapshot, localTime: number): boolean {
    this.heardAt = localTime;
    const last = this.latestSnapshot();
    const offset = snapshot.serverTime - localTime;
    if (last) {
      if (snapshot.tick <= last.tick) return false;
      const interval = (snapshot.serverTime - last.serverTime) / (snapshot.tick - last.tick);
      if (interval > 0) this.snapshotIntervalMs = Math.min(interval, maxIntervalMs);
    }
    // Late snapshots lower the offset only slowly.
    this.clockOffset = last ? Math.max(offset, this.clockOffset - 1) : offset;
    this.frames.push(snapshot);
    if (this.frames.length > maxFrames) this.frames.shift();
    return true;
  }

  /** Advances the displayed moment to this time; null before the first snapshot. */
  sample(localTime: number): ArenaPlayerPose[] | null {
    const newest = this.latestSnapshot();
    if (!newest) return null;
    const usualMs =
      newest.gameSlug === 'color_floor' ? 1000 / gameCatalogue.color_floor.realtimeServer.snapshotHz : 0;
    const delay = Math.max(leastRenderDelayMs, 1.25 * Math.max(this.snapshotIntervalMs, usualMs));
    this.renderTime = Math.max(this.renderTime, localTime + this.clockOffset - delay);
    while (this.frames[1] && this.frames[1].serverTime <= this.renderTime) this.frames.shift();
    return this.sampleRemote(this.renderTime);
  }

  /** The volleyball at the displayed moment. */
  sampleBall(): { x: number; y: number; z: number } | null {
    const [from, to] = this.frames;
    if (from?.gameSlug !== 'volleyball') return null;
    const { ball, scoringSide } = from.data;
    // At the start and end of a rally the ball jumps instead of moving.
    if (to?.gameSlug !== 'volleyball' || to.data.scoringSide !== scoringSide) return ball;
    const part = clampUnit(
      (this.renderTime - from.serverTime) / Math.max(1, to.serverTime - from.serverTime),
    );
    const next = to.data.ball;
    return { x: mix(ball.x, next.x, part), y: mix(ball.y, next.y, part), z: mix(ball.z, next.z, part) };
  }

  latestSnapshot(): CharacterSnapshot | undefined {
    return this.frames.at(-1);
  }

  /** The poses at a server time, interpolated between two snapshots. */
  sampleRemote(serverTime: number): ArenaPlayerPose[] {
    const [from, to] = this.frames;
    if (!from) return [];
    if (!to || serverTime <= from.serverTime) return from.data.players;
    const spanMs = Math.max(1, to.serverTime - from.serverTime);
    const part = clampUnit((serverTime - from.serverTime) / spanMs);
    return from.data.players.map((pose) => {
      const next = to.data.players.find(({ id }) => id === pose.id);
      return poseBetween(pose, next, part, spanMs);
    });
  }
}
