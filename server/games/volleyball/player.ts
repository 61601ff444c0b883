/*
 * Holds a volleyball player's state and moves him by his latest input. An input only stores the
 * wish to run or jump; the next steps turn it into movement, with the horizontal run done first
 * and the jump on top of it. After all players have moved, team-mates who overlap are pushed
 * apart. These functions change the player in place.
 */
import type { GroundMove } from '#rules/arenaMotion.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaGravity, arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { sideOfPlace, volleyballSpawnPose } from '#rules/volleyball/court.ts';
import type { Point } from '#rules/volleyball/flight.ts';
import { type CourtRunner, runOnCourt } from '#rules/volleyball/running.ts';
import type { PlayerInput } from '../../realtime/game.ts';

/** Units a second. */
export const playerSpeed = arenaRunSpeed;
const jumpSpeed = 5.2;
const jumpGravity = arenaGravity;
const jumpBufferLength = 0.15;
const strideLength = 0.9;

export interface CourtPlayer extends CourtRunner {
  id: UserId;
  at: Point;
  velocity: Point;
  move: GroundMove;
  /** See `inputLagsMs` of the snapshots. */
  inputLagMs: number | null;
  /** For how long he still jumps as soon as he stands: a press just before he lands counts too. */
  jumpBufferSeconds: number;
  /** Since the last step was heard. */
  walked: number;
  /** Of the simulation; he cannot touch the ball again at once. */
  touchedAt: number;
  /**
   * His spawn position, to which a bot returns when the ball is not his.
   */
  base: { x: number; z: number };
}

export function createPlayer(id: UserId, place: number, playerCount: number): CourtPlayer {
  const { x, yaw, z } = volleyballSpawnPose(place, playerCount);
  return {
    id,
    side: sideOfPlace(place),
    at: { x, y: 0, z },
    velocity: { x: 0, y: 0, z: 0 },
    yaw,
    move: { x: 0, z: 0 },
    inputLagMs: null,
    jumpBufferSeconds: 0,
    walked: 0,
    touchedAt: Number.NEGATIVE_INFINITY,
    base: { x, z },
  };
}

export function takeMove(player: CourtPlayer, { jumps, moveX, moveZ, seq }: PlayerInput, now: number) {
  // Stays in force until the next input, so a player who sends nothing keeps running.
  player.move = { x: moveX, z: moveZ };
  // The sequence number counts microseconds: 5,000,000 arriving at 5400 ms means a lag of 400 ms.
  // Zero leaves the last measured lag as it is.
  if (seq > 0) player.inputLagMs = Math.round(now - seq / 1000);
  if (jumps) player.jumpBufferSeconds = jumpBufferLength;
}

/** Returns what is heard of him. */
export function movePlayer(player: CourtPlayer, seconds: number): 'jump' | 'step' | null {
  const { at, velocity } = player;
  runOnCourt(player, player.move, seconds);

  // Compares with exactly 0, which works because landing sets the height to 0 rather than leaving
  // it slightly below.
  const isJumping = player.jumpBufferSeconds > 0 && at.y === 0;
  player.jumpBufferSeconds = isJumping ? 0 : player.jumpBufferSeconds - seconds;
  if (isJumping) velocity.y = jumpSpeed;
  if (isJumping || at.y > 0) {
    // Uses the speed from before gravity is applied; swapping these two lines would count the fall
    // of this step twice.
    at.y += velocity.y * seconds - (jumpGravity * seconds ** 2) / 2;
    velocity.y -= jumpGravity * seconds;
    if (at.y > 0) return isJumping ? 'jump' : null;
    at.y = 0;
    velocity.y = 0;
    // The landing is itself heard as a step, so the distance to the next one starts afresh.
    player.walked = 0;
    return 'step';
  }
  player.walked += Math.hypot(velocity.x, velocity.z) * seconds;
  if (player.walked < strideLength) return null;
  // Keeps the remainder: after 0.95 units a step is heard and 0.05 carries over, so the rhythm
  // does not depend on the step length.
  player.walked -= strideLength;
  return 'step';
}

/** Nearer team-mates would stand in each other. */
const bodyWidth = 1;

/** Team-mates push each other aside; who stands still keeps his place. */
export function keepApart(players: readonly CourtPlayer[]) {
  for (const [place, player] of players.entries()) {
    for (const other of players.slice(place + 1)) {
      const [x, z] = [other.at.x - player.at.x, other.at.z - player.at.z];
      const distance = Math.hypot(x, z);
      if (other.side !== player.side || distance >= bodyWidth) continue;
      // The small addition prevents a division by zero and lets two standing players share the
      // push equally.
      const speedOf = ({ velocity }: CourtPlayer) => Math.hypot(velocity.x, velocity.z) + 0.001;
      // Whoever is faster gives way more. At speeds 5 and 0 the runner takes nearly the whole
      // push, at equal speeds each takes half.
      const share = speedOf(player) / (speedOf(player) + speedOf(other));
      const push = bodyWidth - distance;
      // Players on exactly the same spot have no direction between them, so they are parted along
      // z.
      const [asideX, asideZ] = distance > 0 ? [x / distance, z / distance] : [0, 1];
      player.at.x -= asideX * push * share;
      player.at.z -= asideZ * push * share;
      other.at.x += asideX * push * (1 - share);
      other.at.z += asideZ * push * (1 - share);
    }
  }
}

export function poseOf({ at, id, velocity, yaw }: CourtPlayer): ArenaPlayerPose {
  // Only the speed over the ground counts, so a jump on the spot remains idle.
  const speed = Math.hypot(velocity.x, velocity.z);
  return {
    id,
    ...at,
    vx: velocity.x,
    vy: velocity.y,
    vz: velocity.z,
    yaw,
    speed,
    motion: speed > 0.05 ? 'walk' : 'idle',
  };
}
