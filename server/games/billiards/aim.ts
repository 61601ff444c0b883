import { type BilliardsBall, type BilliardsPocket, billiardsBallRadius } from '#rules/billiards/billiards.ts';
import { vectorLength } from '#rules/plane.ts';

export interface Aim {
  /** Direction of the cue ball, in radians. */
  angle: number;
  /** Centre of the cue ball when it hits. */
  hit: { x: number; y: number };
  /** 1 for a head-on hit, 0 or less for one that is impossible. */
  fullness: number;
  /** Way of both balls together. */
  distance: number;
}

/** How the cue ball has to roll to send a ball into a pocket. */
export function aimAt(cue: BilliardsBall, ball: BilliardsBall, pocket: BilliardsPocket): Aim {
  const pocketX = pocket.x - ball.x;
  const pocketY = pocket.y - ball.y;
  const toPocket = vectorLength(pocketX, pocketY);
  const share = (2 * billiardsBallRadius) / toPocket;
  const hit = { x: ball.x - pocketX * share, y: ball.y - pocketY * share };
  const x = hit.x - cue.x;
  const y = hit.y - cue.y;
  const toHit = vectorLength(x, y) || 1;
  return {
    angle: Math.atan2(y, x),
    hit,
    fullness: (x * pocketX + y * pocketY) / (toHit * toPocket),
    distance: toHit + toPocket,
  };
}
