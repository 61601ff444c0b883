import { damp } from '#board-kit/damping.ts';
import type { OwnMovement, OwnPose } from '#board-kit/realtime/ownCharacter.ts';
import { longestStride, type SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { pageTimeOf } from '#board-kit/realtime/stream.ts';
import type { GroundMove } from '#rules/arenaMotion.ts';
import type { ArenaPlayerPose, SnapshotOf } from '#rules/records/realtime.ts';
import { awardMs, awardPace, type CourtRunner, runOnCourt } from '#rules/volleyball/running.ts';
import { readLanding } from './ballCourse.ts';

/** Part of a changed delay that counts at once: single late inputs change little. */
const lagWeight = 0.1;
/** How fast he moves to where the server will have him: the distance shrinks exponentially, at this rate a second. */
const glideRate = 6;
/** Drawn this much ahead of the ball, he still meets it; more would let it fall through him. */
const leadOverBallMs = 150;
const mostWaitMs = 500;
/** Part of the passing time by which he is drawn later and later until the ball is there. */
const waitPace = 0.5;
/** A ball touches a player so long before it would land. */
const touchBeforeLandingMs = 250;
const standing: GroundMove = { x: 0, z: 0 };

/**
 * The user's own player in volleyball. He runs at once, by the server's rule, and is drawn where the server will have him
 * when it gets the present input. Ball and jumps are the server's and drawn later: over a slow line he glides
 * back towards their time while the ball comes down on his side.
 */
export class OwnRunner implements OwnMovement {
  /** As last drawn. */
  pose: ArenaPlayerPose | null = null;
  /** Server time of this pose minus that of the latest snapshot. */
  aheadMs = 0;
  private runner: CourtRunner | null = null;
  /** Directions of the stick, oldest first, from the one that the server plays now. `at`: time of the page. */
  private moves: { at: number; move: GroundMove }[] = [];
  private lastTick = -1;
  /** By how much he is drawn late for the ball's sake. */
  private waitMs = 0;
  /** Average of his `inputLagsMs`; null until the server has had an input. */
  private lagMs: number | null = null;
  /** Server time; null while no point is shown. */
  private awardedAt: number | null = null;

  step(
    buffer: SnapshotBuffer,
    shown: ArenaPlayerPose[],
    spawn: ArenaPlayerPose,
    move: GroundMove = standing,
    seconds: number,
    localTime: number,
  ): OwnPose {
    const latest = buffer.latestSnapshot();
    const place = latest?.data.players.findIndex(({ id }) => id === spawn.id) ?? -1;
    const served = latest?.data.players[place];
    if (latest?.gameSlug !== 'volleyball' || !served) return { pose: spawn, isPredicted: false };
    if (latest.tick !== this.lastTick) this.hear(latest, latest.data.inputLagsMs[place] ?? null);
    const now = pageTimeOf(localTime);
    const last = this.moves.at(-1)?.move;
    if (last?.x !== move.x || last.z !== move.z) this.moves.push({ at: now, move });

    const lagMs = this.lagMs ?? latest.serverTime - now;
    const mostChange = waitPace * 1000 * seconds;
    const change = waitFor(buffer, served, now + lagMs) - this.waitMs;
    this.waitMs += Math.min(mostChange, Math.max(-mostChange, change));
    this.aheadMs = now + lagMs - this.waitMs - latest.serverTime;
    const goal = this.runAhead(served, latest.serverTime, lagMs, now - this.waitMs);
    this.runner ??= goal;
    const { at, velocity } = this.runner;
    const played = this.playedSeconds(now + lagMs - 1000 * seconds, now + lagMs);
    runOnCourt(this.runner, move, played);
    const isFar = Math.hypot(goal.at.x - at.x, goal.at.z - at.z) > longestStride;
    at.x = isFar ? goal.at.x : damp(at.x, goal.at.x, glideRate, played);
    at.z = isFar ? goal.at.z : damp(at.z, goal.at.z, glideRate, played);

    const speed = Math.hypot(velocity.x, velocity.z);
    const y = shown.find(({ id }) => id === spawn.id)?.y ?? served.y;
    const motion = speed > 0 ? 'walk' : 'idle';
    this.pose = { ...served, ...at, y, yaw: this.runner.yaw, speed, motion };
    return { pose: this.pose, isPredicted: true };
  }

  private hear({ data, serverTime, tick }: SnapshotOf<'volleyball'>, inputLagMs: number | null) {
    this.lastTick = tick;
    this.awardedAt = data.scoringSide === null ? null : (this.awardedAt ?? serverTime);
    if (inputLagMs === null) return;
    const last = this.lagMs ?? inputLagMs;
    this.lagMs = last + (inputLagMs - last) * lagWeight;
  }

  /** Where the inputs up to a time of the page will have taken him since `served`, which is of this server time. */
  private runAhead({ x, yaw, z }: ArenaPlayerPose, serverTime: number, lagMs: number, time: number) {
    const runner: CourtRunner = { side: x < 0 ? 0 : 1, at: { x, z }, velocity: { x: 0, z: 0 }, yaw };
    while (this.moves[1] && this.moves[1].at + lagMs <= serverTime) this.moves.shift();
    for (const [place, { at, move }] of this.moves.entries()) {
      const until = Math.min(time, this.moves[place + 1]?.at ?? time);
      runOnCourt(runner, move, this.playedSeconds(Math.max(serverTime, at + lagMs), until + lagMs));
    }
    return runner;
  }

  /** Time that passes in the game between two times of the server: less while a point is shown. */
  private playedSeconds(from: number, until: number) {
    const slowUntil = Math.min(until, (this.awardedAt ?? Number.NEGATIVE_INFINITY) + awardMs);
    return (until - from - (1 - awardPace) * Math.max(0, slowUntil - from)) / 1000;
  }
}

/** `heardAt`: server time at which the server gets the present input. */
function waitFor(buffer: SnapshotBuffer, { x }: ArenaPlayerPose, heardAt: number): number {
  const landing = readLanding(buffer);
  const latest = buffer.latestSnapshot();
  if (!landing || !latest || landing.x < 0 !== x < 0) return 0;
  const tooEarlyMs = Math.min(mostWaitMs, heardAt - buffer.renderTime - leadOverBallMs);
  const touchAt = latest.serverTime + 1000 * landing.seconds - touchBeforeLandingMs;
  return Math.max(0, tooEarlyMs - waitPace * Math.max(0, touchAt - buffer.renderTime));
}
