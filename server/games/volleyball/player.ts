import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaGravity, arenaMoveVelocity, arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { sideOfPlace, type VolleyballSide, volleyballSpawnPose } from '#rules/volleyball/court.ts';
import type { PlayerInput } from '../../realtime/game.ts';

/** Units a second. */
export const playerSpeed = arenaRunSpeed;
const jumpSpeed = 5.2;
const jumpGravity = arenaGravity;
const jumpBufferLength = 0.15;
/** Players cannot come closer to the net, or leave the court further than this. */
const nearestToNet = 0.64;
const farthestFromNet = 9;
const farthestAside = 5;
const strideLength = 0.9;
/** Radians a second towards the net while standing. */
const turnSpeed = 8;

export interface CourtPlayer {
  id: UserId;
  side: VolleyballSide;
  at: { x: number; y: number; z: number };
  velocity: { x: number; y: number; z: number };
  yaw: number;
  move: { x: number; z: number };
  /** For how long he still jumps as soon as he stands: a press just before he lands counts too. */
  jumpBufferSeconds: number;
  /** Since the last step was heard. */
  walked: number;
  /** Of the simulation; he cannot touch the ball again at once. */
  touchedAt: number;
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
    jumpBufferSeconds: 0,
    walked: 0,
    touchedAt: Number.NEGATIVE_INFINITY,
    base: { x, z },
  };
}

export function takeMove(player: CourtPlayer, { jumps, moveX, moveZ }: PlayerInput) {
  player.move = { x: moveX, z: moveZ };
  if (jumps) player.jumpBufferSeconds = jumpBufferLength;
}

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Returns what is heard of him. */
export function movePlayer(player: CourtPlayer, seconds: number): 'jump' | 'step' | null {
  const { at, move, side, velocity } = player;
  const { vx, vz } = arenaMoveVelocity(move.x, move.z);
  const forward = side === 0 ? 1 : -1;
  const before = { x: at.x, z: at.z };
  at.x = forward * clamp((at.x + vx * seconds) * forward, -farthestFromNet, -nearestToNet);
  at.z = clamp(at.z + vz * seconds, -farthestAside, farthestAside);
  velocity.x = (at.x - before.x) / seconds;
  velocity.z = (at.z - before.z) / seconds;

  const wanted = vx === 0 && vz === 0 ? (forward * Math.PI) / 2 : Math.atan2(vx, vz);
  const turn = Math.atan2(Math.sin(wanted - player.yaw), Math.cos(wanted - player.yaw));
  player.yaw += vx === 0 && vz === 0 ? clamp(turn, -turnSpeed * seconds, turnSpeed * seconds) : turn;

  const isJumping = player.jumpBufferSeconds > 0 && at.y === 0;
  player.jumpBufferSeconds = isJumping ? 0 : player.jumpBufferSeconds - seconds;
  if (isJumping) velocity.y = jumpSpeed;
  if (isJumping || at.y > 0) {
    at.y += velocity.y * seconds - (jumpGravity * seconds ** 2) / 2;
    velocity.y -= jumpGravity * seconds;
    if (at.y > 0) return isJumping ? 'jump' : null;
    at.y = 0;
    velocity.y = 0;
    player.walked = 0;
    return 'step';
  }
  player.walked += Math.hypot(velocity.x, velocity.z) * seconds;
  if (player.walked < strideLength) return null;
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
      const speedOf = ({ velocity }: CourtPlayer) => Math.hypot(velocity.x, velocity.z) + 0.001;
      const share = speedOf(player) / (speedOf(player) + speedOf(other));
      const push = bodyWidth - distance;
      const [asideX, asideZ] = distance > 0 ? [x / distance, z / distance] : [0, 1];
      player.at.x -= asideX * push * share;
      player.at.z -= asideZ * push * share;
      other.at.x += asideX * push * (1 - share);
      other.at.z += asideZ * push * (1 - share);
    }
  }
}

export function poseOf({ at, id, velocity, yaw }: CourtPlayer): ArenaPlayerPose {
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
