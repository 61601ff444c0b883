import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { volleyballBody } from '#rules/volleyball/court.ts';
import { ballGravity, flyOn, secondsToHeight } from '#rules/volleyball/flight.ts';

export interface Landing {
  x: number;
  z: number;
  /** Until then, from the latest snapshot. */
  seconds: number;
}

/**
 * Where the ball will touch the sand, by the two latest snapshots; null while there is no telling. The server sends a
 * snapshot with every bounce, so that none lies between the two.
 */
export function readLanding({ frames }: Pick<SnapshotBuffer, 'frames'>): Landing | null {
  const [before, latest] = frames.slice(-2);
  if (before?.gameSlug !== 'volleyball' || latest?.gameSlug !== 'volleyball') return null;
  if (before.data.scoringSide !== null || latest.data.scoringSide !== null) return null;
  const seconds = (latest.serverTime - before.serverTime) / 1000;
  const [from, at] = [before.data.ball, latest.data.ball];
  const velocity = {
    x: (at.x - from.x) / seconds,
    y: (at.y - from.y) / seconds - (ballGravity * seconds) / 2,
    z: (at.z - from.z) / seconds,
  };
  const fall = secondsToHeight({ at, velocity }, volleyballBody.ballRadius);
  if (fall === null) return null;
  const { x, z } = flyOn({ at, velocity }, fall).at;
  return { x, z, seconds: fall };
}
