import type { GroundMove } from '../arenaMotion.ts';
import { arenaMoveVelocity } from '../sharedCharacter.ts';
import type { VolleyballSide } from './court.ts';

/** For this time a point is shown, and everything moves at this speed. */
export const awardMs = 1500;
export const awardPace = 0.22;
/** Players cannot come closer to the net, or leave the court further than this. */
const nearestToNet = 0.64;
const farthestFromNet = 9;
const farthestAside = 5;
/** Radians a second towards the net while standing. */
const turnSpeed = 8;

/** What running changes of a player. */
export interface CourtRunner {
  side: VolleyballSide;
  at: { x: number; z: number };
  /** Units a second. */
  velocity: { x: number; z: number };
  yaw: number;
}

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Moves him in place, on the server and ahead of it on his own phone. */
export function runOnCourt(runner: CourtRunner, move: GroundMove, seconds: number) {
  if (seconds <= 0) return;
  const { at, side, velocity, yaw } = runner;
  const { vx, vz } = arenaMoveVelocity(move.x, move.z);
  const forward = side === 0 ? 1 : -1;
  const before = { x: at.x, z: at.z };
  at.x = forward * clamp((at.x + vx * seconds) * forward, -farthestFromNet, -nearestToNet);
  at.z = clamp(at.z + vz * seconds, -farthestAside, farthestAside);
  velocity.x = (at.x - before.x) / seconds;
  velocity.z = (at.z - before.z) / seconds;

  const toNet = (forward * Math.PI) / 2;
  if (vx !== 0 || vz !== 0) runner.yaw = Math.atan2(vx, vz);
  else if (yaw !== toNet) {
    const turn = Math.atan2(Math.sin(toNet - yaw), Math.cos(toNet - yaw));
    const most = turnSpeed * seconds;
    runner.yaw = Math.abs(turn) <= most ? toNet : yaw + Math.sign(turn) * most;
  }
}
