import { type GroundMove, integrateArenaPose } from '#rules/arenaMotion.ts';
import { colorFloorAirMs, colorFloorLongestGraceMs, losesGroundAt } from '#rules/color-floor/falling.ts';
import type { ArenaPlayerPose, CharacterSnapshot, ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorDropMs } from '#rules/sharedCharacter.ts';
import type { SnapshotBuffer } from './snapshotBuffer.ts';

const longestStepSeconds = 0.05;
/** How fast the own character moves back to where it falls: the distance shrinks exponentially, at this rate a second. */
const glideRate = 12;

interface Prediction {
  spawn: ArenaPlayerPose;
  pose: ArenaPlayerPose;
  generation: number;
  stage: number | undefined;
}

export interface OwnPose {
  pose: ArenaPlayerPose;
  /** The page simulated the character itself. */
  isPredicted: boolean;
}

/** How the player's own character moves on his phone, ahead of the server. */
export interface OwnMovement {
  /** `shown`: the characters as currently displayed from the buffer. `localTime`: `performance.now()`. */
  step(
    buffer: SnapshotBuffer,
    shown: ArenaPlayerPose[],
    spawn: ArenaPlayerPose,
    move: GroundMove | undefined,
    seconds: number,
    localTime: number,
  ): OwnPose;
}

const roundOf = (snapshot: CharacterSnapshot) =>
  snapshot.gameSlug === 'color_floor' ? snapshot.data.round : undefined;

/** Whether the player's last steps may still be on their way, so that the server's pose is older than his own. */
function awaitsLastSteps({ elapsedMs = 0, endedAtMs, phase, remainingMs }: ColorFloorRound): boolean {
  const sinceMs = phase === 'drop' ? colorFloorDropMs - remainingMs : elapsedMs - (endedAtMs ?? 0);
  return sinceMs < colorFloorLongestGraceMs;
}

/** Whether he ran on in the air and can't get away any more. `seenMs`: shown time since the snapshot. */
const hasLostGround = (pose: ArenaPlayerPose, { dropAtMs, elapsedMs = 0 }: ColorFloorRound, seenMs: number) =>
  dropAtMs !== undefined &&
  elapsedMs + seenMs > losesGroundAt(pose, (tile) => dropAtMs[tile] ?? 0) + colorFloorAirMs;

/**
 * The player's own character in games with client-side prediction: it reacts to the stick without waiting for the
 * server. It restarts from the server's pose with each stream and stage, and whenever the server has moved it.
 */
export class OwnCharacter implements OwnMovement {
  private prediction: Prediction | null = null;

  step(
    buffer: SnapshotBuffer,
    shown: ArenaPlayerPose[],
    spawn: ArenaPlayerPose,
    move: GroundMove | undefined,
    seconds: number,
    localTime: number,
  ): OwnPose {
    const latest = buffer.latestSnapshot();
    if (!latest) return { pose: spawn, isPredicted: false };
    const round = roundOf(latest);
    const served = latest.data.players.find(({ id }) => id === spawn.id);
    const isServerDriven =
      round !== undefined &&
      (round.phase === 'drop' ||
        served?.motion === 'fall' ||
        (round.phase === 'survival' && typeof round.endedAtMs === 'number'));
    if (isServerDriven) {
      const own = this.prediction?.generation === buffer.streamGeneration ? this.prediction : null;
      if (own && served?.motion === 'fall') {
        // He has walked on since the server saw him fall.
        const part = 1 - Math.exp(-glideRate * seconds);
        const x = own.pose.x + (served.x - own.pose.x) * part;
        const z = own.pose.z + (served.z - own.pose.z) * part;
        own.pose = { ...own.pose, x, z };
        return { pose: { ...this.withLateFall(served, shown), x, z }, isPredicted: false };
      }
      if (own && awaitsLastSteps(round)) {
        return { pose: { ...own.pose, motion: 'idle', speed: 0 }, isPredicted: false };
      }
      this.prediction = null;
      return { pose: served ? this.withLateFall(served, shown) : spawn, isPredicted: false };
    }

    const generation = buffer.streamGeneration;
    const stage = round?.phase === 'survival' ? undefined : round?.stage;
    const { prediction } = this;
    if (prediction?.spawn !== spawn || prediction.generation !== generation || prediction.stage !== stage) {
      this.prediction = served ? { spawn, pose: served, generation, stage } : null;
    }
    if (!this.prediction) return { pose: spawn, isPredicted: false };
    const step = Math.min(seconds, longestStepSeconds);
    const seenMs = (buffer.seenAt(localTime) ?? 0) - latest.serverTime;
    const canRun = !round || !hasLostGround(this.prediction.pose, round, seenMs);
    this.prediction.pose = integrateArenaPose(
      this.prediction.pose,
      spawn,
      canRun ? move : undefined,
      step,
      latest.gameSlug === 'color_floor',
    );
    return { pose: this.prediction.pose, isPredicted: true };
  }

  /** A fall is displayed with the falling tiles, which are delayed by the buffer. */
  private withLateFall(pose: ArenaPlayerPose, shown: ArenaPlayerPose[]): ArenaPlayerPose {
    if (pose.motion !== 'fall') return pose;
    const past = shown.find(({ id }) => id === pose.id);
    return { ...pose, y: past?.motion === 'fall' ? past.y : 0 };
  }
}
