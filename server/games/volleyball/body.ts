import {
  bodyCenterHeight,
  bodyOutline,
  groundTolerance,
  standingHeight,
  volleyballBody,
} from '#rules/volleyball/court.ts';
import type { Point } from '#rules/volleyball/flight.ts';

const bodyOf = (verticalScale: number) => ({
  center: bodyCenterHeight(verticalScale),
  outline: bodyOutline(verticalScale),
});
const standing = bodyOf(standingHeight);
const airborne = bodyOf(1);

/** Distance on the ground within which a ball can touch a player. */
export const ballReach = volleyballBody.bodyRadius * 1.1 + volleyballBody.ballRadius;

/** Whether the ball touches the body that the phones draw around this player. */
export function touchesBody(ball: Point, feet: Point): boolean {
  const distance = Math.hypot(ball.x - feet.x, ball.z - feet.z);
  if (distance > ballReach) return false;
  const { center, outline } = feet.y > groundTolerance ? airborne : standing;
  const height = ball.y - feet.y - center;
  return outline.some(
    (point) => Math.hypot(distance - point.radius, height - point.height) < volleyballBody.ballRadius,
  );
}
