/*
 * Keeps discs and ball inside the pitch and the goal boxes and detects goals. A body that overlaps
 * a wall is first set back to touch it, then the part of its velocity that points into the wall is
 * reversed and weakened. Discs also bounce off the posts and pass on spin and impacts, both worked
 * out before the velocity changes. The ball only makes a sound at a post. Between the posts the
 * goal line is open and the nets and the back wall take over.
 */
import { vectorLength } from '../plane.ts';
import type { FootballBody, FootballDisc, FootballSide } from './football.ts';
import { applyDiscSpin, type ImpactListeners, recordDiscWallBounce, recordImpact } from './impacts.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballGoalDepth,
  footballMouthLeft,
  footballMouthRight,
  footballPitchHeight,
  footballPitchWidth,
  footballPostRadius,
  footballPosts,
  isInFootballMouth,
} from './pitch.ts';

/** Both goal lines, with the direction towards the pitch. */
const goalLines = [
  { y: 0, inwardY: 1 },
  { y: footballPitchHeight, inwardY: -1 },
] as const;

/** `nx`, `ny`: the wall's normal towards the pitch. */
function bounceDisc(
  disc: FootballDisc,
  x: number,
  y: number,
  nx: number,
  ny: number,
  restitution: number,
  { events, onDiscSpin }: ImpactListeners,
): void {
  const approach = -(disc.vx * nx + disc.vy * ny);
  // A disc that already moves away or along the wall gets no second bounce, spin or event.
  if (approach <= 0) return;
  // The 1 cancels the approach, the restitution gives part of it back: 100 units per second at
  // 0.62 make an impulse of 162 and a rebound of 62.
  const impulse = (1 + restitution) * approach;
  applyDiscSpin(onDiscSpin, disc, disc.vy * nx - disc.vx * ny, impulse);
  recordDiscWallBounce(events, disc, x, y, nx, ny);
  disc.vx += impulse * nx;
  disc.vy += impulse * ny;
}

/** Keeps a disc between the side nets of a goal. */
function collideDiscNets(disc: FootballDisc, { onDiscSpin }: ImpactListeners): void {
  // The mouth runs from 149.5 to 270.5, so the disc's centre stays between 170.5 and 249.5.
  if (disc.x - footballDiscRadius < footballMouthLeft) {
    disc.x = footballMouthLeft + footballDiscRadius;
    // The factor 1.5 is 1 plus the net's restitution of 0.5; a disc moving away from the net gets
    // no spin.
    applyDiscSpin(onDiscSpin, disc, disc.vy, 1.5 * Math.max(0, -disc.vx));
    disc.vx = 0.5 * Math.abs(disc.vx);
  }
  if (disc.x + footballDiscRadius > footballMouthRight) {
    disc.x = footballMouthRight - footballDiscRadius;
    applyDiscSpin(onDiscSpin, disc, -disc.vy, 1.5 * Math.max(0, disc.vx));
    disc.vx = -0.5 * Math.abs(disc.vx);
  }
}

export function collideDiscWalls(disc: FootballDisc, listeners: ImpactListeners): void {
  const isInMouth = isInFootballMouth(disc.x);
  if (disc.x - footballDiscRadius < 0) {
    disc.x = footballDiscRadius;
    bounceDisc(disc, 0, disc.y, 1, 0, 0.62, listeners);
  }
  if (disc.x + footballDiscRadius > footballPitchWidth) {
    disc.x = footballPitchWidth - footballDiscRadius;
    bounceDisc(disc, footballPitchWidth, disc.y, -1, 0, 0.62, listeners);
  }
  for (const { y, inwardY } of goalLines) {
    // Distance from the line towards the pitch, with the same sign at both ends: at y = 610 it is
    // (610 - 617) * -1 = 7, less than the radius of 21.
    if ((disc.y - y) * inwardY >= footballDiscRadius) continue;
    if (!isInMouth) {
      disc.y = y + inwardY * footballDiscRadius;
      bounceDisc(disc, disc.x, y, 0, inwardY, 0.62, listeners);
      continue;
    }
    // The nets act as soon as the disc's edge reaches the line, even while its centre is on the
    // pitch.
    collideDiscNets(disc, listeners);
    // At the top -30, so a disc's centre gets no further than -9.
    const backWall = y - inwardY * footballGoalDepth;
    if ((disc.y - backWall) * inwardY < footballDiscRadius) {
      disc.y = backWall + inwardY * footballDiscRadius;
      bounceDisc(disc, disc.x, backWall, 0, inwardY, 0.35, listeners);
    }
  }
}

export function collideDiscPosts(disc: FootballDisc, { events, onDiscSpin }: ImpactListeners): void {
  const contact = footballDiscRadius + footballPostRadius;
  for (const post of footballPosts) {
    const distance = vectorLength(disc.x - post.x, disc.y - post.y);
    // With nearly equal centres the division below would give no usable normal.
    if (distance >= contact || distance < 0.01) continue;
    const nx = (disc.x - post.x) / distance;
    const ny = (disc.y - post.y) / distance;
    disc.x = post.x + contact * nx;
    disc.y = post.y + contact * ny;
    const approach = -(disc.vx * nx + disc.vy * ny);
    // The overlap is corrected even when the disc is already leaving; only the bounce is skipped.
    if (approach <= 0) continue;
    const impulse = 1.65 * approach;
    applyDiscSpin(onDiscSpin, disc, disc.vy * nx - disc.vx * ny, impulse);
    recordImpact(events, {
      kind: 'post',
      impact: approach,
      x: post.x + footballPostRadius * nx,
      y: post.y + footballPostRadius * ny,
      nx,
      ny,
    });
    disc.vx += impulse * nx;
    disc.vy += impulse * ny;
  }
}

/** Reports the sound of the ball at a post, which does not change its path. */
export function reportPostHits(
  ball: FootballBody,
  previousX: number,
  previousY: number,
  { events }: ImpactListeners,
): void {
  const contact = footballBallRadius + footballPostRadius;
  for (const post of footballPosts) {
    const previousDistance = vectorLength(previousX - post.x, previousY - post.y);
    // Reports only the substep in which the ball comes within 14 units of the post, so a ball that
    // stays there is not reported again.
    if (previousDistance < contact || vectorLength(ball.x - post.x, ball.y - post.y) >= contact) continue;
    // The earlier place is at least 14 units from the post, so this never divides by zero.
    const nx = (previousX - post.x) / previousDistance;
    const ny = (previousY - post.y) / previousDistance;
    recordImpact(events, {
      kind: 'post',
      impact: -(ball.vx * nx + ball.vy * ny),
      x: post.x + footballPostRadius * nx,
      y: post.y + footballPostRadius * ny,
      nx,
      ny,
    });
  }
}

function bounceBall(
  ball: FootballBody,
  x: number,
  y: number,
  nx: number,
  ny: number,
  { events }: ImpactListeners,
): void {
  const approach = -(ball.vx * nx + ball.vy * ny);
  if (approach <= 0) return;
  recordImpact(events, { kind: 'bounce', impact: approach, x, y, nx, ny });
  // Leaves 74 % of the approach as rebound: 100 becomes 74.
  ball.vx += 1.74 * approach * nx;
  ball.vy += 1.74 * approach * ny;
}

function holdBallInGoal(ball: FootballBody, goalLineY: number, inwardY: number): void {
  if (ball.x - footballBallRadius < footballMouthLeft) {
    ball.x = footballMouthLeft + footballBallRadius;
    ball.vx = 0.5 * Math.abs(ball.vx);
  }
  if (ball.x + footballBallRadius > footballMouthRight) {
    ball.x = footballMouthRight - footballBallRadius;
    ball.vx = -0.5 * Math.abs(ball.vx);
  }
  const backWall = goalLineY - inwardY * footballGoalDepth;
  // The ball's centre can reach -20 at the top, beyond the -10 at which a goal counts.
  if ((ball.y - backWall) * inwardY < footballBallRadius) {
    ball.y = backWall + inwardY * footballBallRadius;
    // Only a ball moving into the net is turned back, with 22 % of its speed.
    if (ball.vy * inwardY < 0) ball.vy *= -0.22;
  }
}

/** Returns the side that scores when the whole ball has crossed a goal line between the posts. */
export function collideBallWalls(ball: FootballBody, listeners: ImpactListeners): FootballSide | null {
  if (ball.x - footballBallRadius < 0) {
    ball.x = footballBallRadius;
    bounceBall(ball, 0, ball.y, 1, 0, listeners);
  }
  if (ball.x + footballBallRadius > footballPitchWidth) {
    ball.x = footballPitchWidth - footballBallRadius;
    bounceBall(ball, footballPitchWidth, ball.y, -1, 0, listeners);
  }
  for (const { y, inwardY } of goalLines) {
    if ((ball.y - y) * inwardY >= footballBallRadius) continue;
    // The centre decides: at x = 149 the ball bounces off the line, at x = 150 it may enter.
    if (isInFootballMouth(ball.x)) {
      holdBallInGoal(ball, y, inwardY);
      // At the top line y = -10.5 is a goal for 'home', while exactly -10 is not yet one.
      if ((ball.y - y) * inwardY < -footballBallRadius) return inwardY === 1 ? 'home' : 'away';
    } else {
      ball.y = y + inwardY * footballBallRadius;
      bounceBall(ball, ball.x, y, 0, inwardY, listeners);
    }
  }
  return null;
}
