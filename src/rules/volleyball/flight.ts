/** Units per second squared: low, so that a player can run to where the ball comes down. */
export const ballGravity = 6;

export interface Point {
  x: number;
  y: number;
  z: number;
}

/** A ball in free flight. */
export interface Flight {
  at: Point;
  /** Units a second. */
  velocity: Point;
}

export function flyOn({ at, velocity }: Flight, seconds: number): Flight {
  return {
    at: {
      x: at.x + velocity.x * seconds,
      y: at.y + velocity.y * seconds - (ballGravity * seconds ** 2) / 2,
      z: at.z + velocity.z * seconds,
    },
    velocity: { ...velocity, y: velocity.y - ballGravity * seconds },
  };
}

/** Seconds until the ball falls through this height; null when it never rises above it. */
export function secondsToHeight({ at, velocity }: Flight, height: number): number | null {
  const square = velocity.y ** 2 + 2 * ballGravity * (at.y - height);
  if (square < 0) return null;
  const seconds = (velocity.y + Math.sqrt(square)) / ballGravity;
  return seconds < 0 ? null : seconds;
}

/** Velocity that takes the ball from one point to the other in this time. */
export const velocityTo = (from: Point, to: Point, seconds: number): Point => ({
  x: (to.x - from.x) / seconds,
  y: (to.y - from.y) / seconds + (ballGravity * seconds) / 2,
  z: (to.z - from.z) / seconds,
});

/** Shortest flight between two points on different sides of the net that passes it at this height. */
export function secondsOverNet(from: Point, to: Point, height: number): number {
  const part = from.x / (from.x - to.x);
  const straight = from.y + (to.y - from.y) * part;
  if (part <= 0 || part >= 1 || straight >= height) return 0;
  return Math.sqrt((2 * (height - straight)) / (ballGravity * part * (1 - part)));
}
