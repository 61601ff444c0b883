/*
 * Resolves contacts between discs, the ball and the rounded corners by changing the bodies in
 * place. A collision first moves the overlapping bodies apart, then changes velocities only if
 * they are still approaching, so a pair that already separates gains no speed. Events and spin go
 * to optional listeners and have no effect on the motion computed here.
 */
import { clamp, vectorLength } from '../plane.ts';
import type { FootballBody, FootballDisc, FootballSide } from './football.ts';
import {
  applyDiscSpin,
  type ImpactListeners,
  recordDiscWallBounce,
  recordImpact,
  spinFrictionFactor,
  spinMinTangentialSpeed,
} from './impacts.ts';
import {
  footballBallMass,
  footballBallRadius,
  footballDiscImpulseScale,
  footballDiscMass,
  footballDiscRadius,
  footballPitchHeight,
  footballPitchWidth,
  type PitchCorner,
} from './pitch.ts';

const discContact = 2 * footballDiscRadius;
const ballContact = footballDiscRadius + footballBallRadius;
const inverseDiscMass = 1 / footballDiscMass;
const inverseBallMass = 1 / footballBallMass;

export function collideDiscs(a: FootballDisc, b: FootballDisc, listeners: ImpactListeners = {}): void {
  const { events, onDiscSpin } = listeners;
  const offsetX = b.x - a.x;
  const offsetY = b.y - a.y;
  const squared = offsetX * offsetX + offsetY * offsetY;
  // Touching exactly is no contact. Centres closer than 0.001 give no usable direction, and
  // dividing by their distance could yield NaN.
  if (squared >= discContact * discContact || squared < 1e-6) return;
  const distance = Math.sqrt(squared);
  const nx = offsetX / distance;
  const ny = offsetY / distance;
  const push = (discContact - distance) / 2;
  a.x -= nx * push;
  a.y -= ny * push;
  b.x += nx * push;
  b.y += ny * push;

  // Each disc's speed towards the other, read before the impulse changes it; the event below needs
  // it to find the striker.
  const speedOfA = a.vx * nx + a.vy * ny;
  const speedOfB = -(b.vx * nx + b.vy * ny);
  const closing = (b.vx - a.vx) * nx + (b.vy - a.vy) * ny;
  if (closing >= 0) return;
  // Between equal masses an impulse of -closing would swap the speeds along the normal; 0.98 loses
  // a little. Speeds of 100 and -100 give closing -200 and impulse 196, so the discs leave at -96
  // and 96.
  const impulse = -0.98 * closing;
  a.vx -= impulse * nx;
  a.vy -= impulse * ny;
  b.vx += impulse * nx;
  b.vy += impulse * ny;

  const tangentX = -ny;
  const tangentY = nx;
  const slide = (b.vx - a.vx) * tangentX + (b.vy - a.vy) * tangentY;
  // Half the slide for each disc would end the sliding completely; the bound ties friction to the
  // strength of the hit, so a light touch cannot do that.
  const bound = spinFrictionFactor * impulse;
  const friction = clamp(-slide / 2, -bound, bound);
  a.vx -= friction * tangentX;
  a.vy -= friction * tangentY;
  b.vx += friction * tangentX;
  b.vy += friction * tangentY;
  if (onDiscSpin && Math.abs(slide) >= spinMinTangentialSpeed) {
    // Both discs turn the same way, because friction pulls in opposite directions on opposite
    // rims.
    const spin = (-2 * friction) / footballDiscRadius;
    onDiscSpin(a.id, spin);
    onDiscSpin(b.id, spin);
  }
  if (!events) return;
  // At equal speeds the id decides, so the result does not depend on the order of the arguments.
  const strikerIsA = speedOfA > speedOfB || (speedOfA === speedOfB && a.id < b.id);
  const sign = strikerIsA ? 1 : -1;
  // The normal part points back to the striker, the tangential part along its slide. The two are
  // perpendicular and closing is below 0 here, so the length cannot be 0.
  const flightX = sign * (0.4 * closing * nx - tangentX * slide);
  const flightY = sign * (0.4 * closing * ny - tangentY * slide);
  const length = vectorLength(flightX, flightY);
  recordImpact(events, {
    kind: 'clack',
    impact: -closing,
    x: (a.x + b.x) / 2,
    y: (a.y + b.y) / 2,
    nx: flightX / length,
    ny: flightY / length,
    slideSpeed: Math.abs(slide),
  });
}

/** Returns whether a disc of the shooting side hit the ball. */
export function collideDiscBall(
  disc: FootballDisc,
  ball: FootballBody,
  shotSide: FootballSide,
  { events, onDiscSpin }: ImpactListeners,
): boolean {
  const offsetX = ball.x - disc.x;
  const offsetY = ball.y - disc.y;
  const distance = vectorLength(offsetX, offsetY);
  if (distance >= ballContact || distance < 0.001) return false;
  const nx = offsetX / distance;
  const ny = offsetY / distance;
  const overlap = ballContact - distance;
  // The lighter body gives way more. Both shares add up to 1, which leaves the bodies exactly in
  // touch.
  const discShare = inverseDiscMass / (inverseDiscMass + inverseBallMass);
  disc.x -= nx * overlap * discShare;
  disc.y -= ny * overlap * discShare;
  ball.x += nx * overlap * (1 - discShare);
  ball.y += ny * overlap * (1 - discShare);

  const relativeX = ball.vx - disc.vx;
  const relativeY = ball.vy - disc.vy;
  const closing = relativeX * nx + relativeY * ny;
  // Overlapping bodies that already separate do not count as a hit.
  if (closing >= 0) return false;
  // 1 part stops the approach and 0.8 throws the ball back. The disc's recoil has a scale of its
  // own, so it can be tuned without changing the ball's flight.
  const impulse = (-1.8 * closing) / (inverseDiscMass + inverseBallMass);
  const discImpulse = impulse * inverseDiscMass * footballDiscImpulseScale;
  applyDiscSpin(onDiscSpin, disc, relativeY * nx - relativeX * ny, discImpulse, 0.055);
  disc.vx -= discImpulse * nx;
  disc.vy -= discImpulse * ny;
  ball.vx += impulse * inverseBallMass * nx;
  ball.vy += impulse * inverseBallMass * ny;
  recordImpact(events, {
    kind: 'kick',
    impact: -closing,
    x: disc.x + footballDiscRadius * nx,
    y: disc.y + footballDiscRadius * ny,
    nx: -nx,
    ny: -ny,
  });
  // A disc of the other side has bounced the ball just the same; only the answer differs.
  return disc.side === shotSide;
}

/**
 * The point of the corner's curve that is nearest to a body, relative to the corner; null without contact. Outside the
 * ellipse there is no closed formula, so the distance along the normal is found by bisection.
 */
function findCornerContact(
  { radiusX, radiusY }: PitchCorner,
  localX: number,
  localY: number,
  bodyRadius: number,
): { x: number; y: number } | null {
  // A body past the edge of the pitch has a negative coordinate here and is treated as lying on
  // the edge.
  const x = Math.max(0, localX);
  const y = Math.max(0, localY);
  const depth = vectorLength(x / radiusX, y / radiusY);
  // The corner itself gives no direction, so a fixed point of the curve is taken.
  if (depth === 0) return { x: radiusX / Math.SQRT2, y: radiusY / Math.SQRT2 };
  // Inside the ellipse the point on the ray from the corner is good enough and needs no search.
  if (depth <= 1) return { x: x / depth, y: y / depth };
  const squareX = radiusX * radiusX;
  const squareY = radiusY * radiusY;
  const isBeyond = (along: number) =>
    vectorLength((radiusX * x) / (squareX + along), (radiusY * y) / (squareY + along)) > 1;
  let low = 0;
  // The largest value a body in reach can need. With both radii 40 and a body radius of 20 it is
  // 800, and a body on the x axis is out of reach beyond 40 * x / 2400 = 1, which is x = 60.
  let high = Math.max(radiusX, radiusY) * bodyRadius;
  if (isBeyond(high)) return null;
  // 14 halvings narrow the range to 1/16384 of its width.
  for (let round = 0; round < 14; round += 1) {
    const middle = (low + high) / 2;
    if (isBeyond(middle)) low = middle;
    else high = middle;
  }
  const along = (low + high) / 2;
  const contact = { x: (squareX * x) / (squareX + along), y: (squareY * y) / (squareY + along) };
  return vectorLength(localX - contact.x, localY - contact.y) < bodyRadius ? contact : null;
}

/** Moves a body out of the corner of its quarter of the pitch. `disc` is set when the body is a disc. */
export function collideCornerEllipse(
  body: FootballBody,
  radius: number,
  corners: readonly PitchCorner[],
  disc: FootballDisc | null,
  { events, onDiscSpin }: ImpactListeners = {},
): void {
  // `corners` must be ordered top left, top right, bottom left, bottom right.
  const corner =
    corners[(body.x > footballPitchWidth / 2 ? 1 : 0) + (body.y > footballPitchHeight / 2 ? 2 : 0)]!;
  const localX = (body.x - corner.x) * corner.inwardX;
  const localY = (body.y - corner.y) * corner.inwardY;
  if (localX >= corner.radiusX + radius || localY >= corner.radiusY + radius) return;
  const contact = findCornerContact(corner, localX, localY, radius);
  if (!contact) return;
  // The gradient of the ellipse is its normal; the inward signs turn it from the corner's own axes
  // to those of the pitch.
  const slopeX = (contact.x / corner.radiusX ** 2) * corner.inwardX;
  const slopeY = (contact.y / corner.radiusY ** 2) * corner.inwardY;
  const length = vectorLength(slopeX, slopeY);
  const nx = slopeX / length;
  const ny = slopeY / length;
  const contactX = corner.x + corner.inwardX * contact.x;
  const contactY = corner.y + corner.inwardY * contact.y;
  body.x = contactX + nx * radius;
  body.y = contactY + ny * radius;

  const approach = -(body.vx * nx + body.vy * ny);
  if (approach <= 0) return;
  // The part above 1 is the rebound: an approach of 100 sends a disc back at 62 and the ball at
  // 74.
  const impulse = approach * (disc ? 1.62 : 1.74);
  if (disc) {
    // Spin and event come before the velocity change, while the disc still has its incoming speed.
    applyDiscSpin(onDiscSpin, disc, disc.vy * nx - disc.vx * ny, impulse);
    recordDiscWallBounce(events, disc, contactX, contactY, nx, ny);
  } else {
    recordImpact(events, { kind: 'bounce', impact: approach, x: contactX, y: contactY, nx, ny });
  }
  body.vx += impulse * nx;
  body.vy += impulse * ny;
}
