/*
 * Brings discs that stopped beyond the playing rows at either end back onto the pitch, around the
 * ball, which stays where it is. Targets are computed once; the discs then either slide towards
 * them step by step or are put there at once. Both ways finish by separating overlaps. Discs are
 * changed in place and left without speed.
 */
import { clamp, vectorLength } from '../plane.ts';
import { collideCornerEllipse, collideDiscs } from './collisions.ts';
import type { FootballBody, FootballDisc } from './football.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballEjectMargin,
  footballEjectSpeed,
  footballPitchHeight,
  footballPitchWidth,
  type PitchCorner,
} from './pitch.ts';

/** Target position of a disc that stopped inside a goal box. */
export interface FootballEjectTarget {
  /** Disc id. */
  id: string;
  x: number;
  y: number;
}

/**
 * From this close a disc is set exactly on its target, which also keeps the division by the
 * distance below away from 0.
 */
const snapDistance = 0.8;
const lowestX = footballDiscRadius;
const highestX = footballPitchWidth - footballDiscRadius;
const lowestY = footballDiscRadius;
const highestY = footballPitchHeight - footballDiscRadius;

function stop(body: FootballBody): void {
  body.vx = 0;
  body.vy = 0;
}

/** Moves x sideways past the ball, preferably to the side from which the disc comes. */
function avoidBallX(x: number, y: number, ball: FootballBody, previousX: number): number {
  const clearance = footballDiscRadius + footballBallRadius + 1;
  const offsetY = y - ball.y;
  if (Math.abs(offsetY) >= clearance) return x;
  // Half the width of the blocked stretch at this height: the full clearance level with the ball,
  // shrinking to 0 at its upper and lower ends.
  const halfWidth = Math.sqrt(clearance * clearance - offsetY * offsetY);
  const left = ball.x - halfWidth;
  const right = ball.x + halfWidth;
  if (x <= left || x >= right) return x;
  // Straight above or below the ball, the side with more room is taken.
  const cameFromLeft = previousX === ball.x ? ball.x >= footballPitchWidth / 2 : previousX < ball.x;
  // A side that lies off the pitch is given up for the other one.
  return right > highestX || (cameFromLeft && left >= lowestX) ? left : right;
}

export function findEjectTargets(discs: readonly FootballDisc[], ball: FootballBody): FootballEjectTarget[] {
  return discs
    .filter((disc) => disc.y < lowestY || disc.y > highestY)
    .map((disc) => {
      const isAtTop = disc.y < footballPitchHeight / 2;
      const y = isAtTop ? lowestY + footballEjectMargin : highestY - footballEjectMargin;
      // x is brought into the pitch first, so the detour around the ball starts from a valid
      // place.
      return { id: disc.id, x: avoidBallX(clamp(disc.x, lowestX, highestX), y, ball, disc.x), y };
    });
}

/** Separates overlapping discs; those with a target may still be in a goal box. */
function settleDiscs(
  discs: FootballDisc[],
  targets: readonly FootballEjectTarget[],
  ball: FootballBody,
  corners: readonly PitchCorner[],
  passes: number,
): void {
  // The side of the ball is judged by where a disc began, so a push from another disc cannot carry
  // it across.
  const startXs = discs.map((disc) => disc.x);
  // Pushing one pair apart can make another overlap, hence several passes.
  for (let pass = 0; pass < passes; pass += 1) {
    for (let first = 0; first < discs.length; first += 1) {
      for (let second = first + 1; second < discs.length; second += 1) {
        collideDiscs(discs[first]!, discs[second]!);
      }
    }
    for (const [index, disc] of discs.entries()) {
      disc.x = clamp(disc.x, lowestX, highestX);
      // A disc still on its way out keeps its y; clamping it would make it jump out of the goal
      // box.
      if (!targets.some((target) => target.id === disc.id)) disc.y = clamp(disc.y, lowestY, highestY);
      // Without speed, the corner only moves the disc and adds no rebound.
      stop(disc);
      collideCornerEllipse(disc, footballDiscRadius, corners, null);
      disc.x = avoidBallX(disc.x, disc.y, ball, startXs[index]!);
    }
  }
}

/** Moves the discs towards their targets for a time in seconds; returns whether one is still moving. */
export function advanceDiscEjection(
  discs: FootballDisc[],
  targets: readonly FootballEjectTarget[],
  ball: FootballBody,
  corners: readonly PitchCorner[],
  seconds: number,
): boolean {
  let isMoving = false;
  for (const target of targets) {
    const disc = discs.find((candidate) => candidate.id === target.id);
    if (!disc) continue;
    const offsetX = target.x - disc.x;
    const offsetY = target.y - disc.y;
    const distance = vectorLength(offsetX, offsetY);
    stop(disc);
    if (distance <= snapDistance) {
      disc.x = target.x;
      disc.y = target.y;
      continue;
    }
    isMoving = true;
    // Limited to the distance left, so a long step cannot overshoot: with 10 units to go and a
    // step of 2, the share is 0.2.
    const share = Math.min(distance, footballEjectSpeed * seconds) / distance;
    // y goes first because the detour depends on the new height.
    disc.y += offsetY * share;
    disc.x = avoidBallX(disc.x + offsetX * share, disc.y, ball, disc.x);
  }
  // Settling may push a disc off its target again; the next call then moves it back.
  if (targets.length > 0) settleDiscs(discs, targets, ball, corners, 2);
  return isMoving;
}

export function finishDiscEjection(
  discs: FootballDisc[],
  targets: readonly FootballEjectTarget[],
  ball: FootballBody,
  corners: readonly PitchCorner[],
): void {
  for (const { id, x, y } of targets) {
    const disc = discs.find((candidate) => candidate.id === id);
    if (disc) Object.assign(disc, { x, y, vx: 0, vy: 0 });
  }
  // With no targets left, each disc is also held within the rows at both ends.
  settleDiscs(discs, [], ball, corners, 4);
}
