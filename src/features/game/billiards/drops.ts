import {
  type BilliardsBall,
  type BilliardsPocket,
  billiardsBallRadius,
  billiardsTableWidth,
} from '#rules/billiards/billiards.ts';

const billiardsPocketAnimMs = 230;
/** Also how long after its end a shot is still replayed. */
export const billiardsPocketLabelMs = 720;
const laneWidth = 30;

/** A potted ball that slides into its pocket, and the label that rises from there. */
export interface BilliardsPocketAnimation {
  ball: BilliardsBall;
  pocket: BilliardsPocket;
  /** Game time in milliseconds. */
  startedAt: number;
  /** Number of the label's column, so that labels at the same pocket do not cover each other. */
  lane: number;
  color: string;
}

export const isDropShown = ({ startedAt }: BilliardsPocketAnimation, now: number) =>
  now - startedAt < billiardsPocketLabelMs;

export const isSinking = ({ startedAt }: BilliardsPocketAnimation, now: number) =>
  now - startedAt < billiardsPocketAnimMs;

export function findFreeLane(drops: readonly BilliardsPocketAnimation[], pocket: BilliardsPocket): number {
  const taken = new Set(drops.filter((drop) => drop.pocket === pocket).map(({ lane }) => lane));
  let lane = 0;
  while (taken.has(lane)) lane += 1;
  return lane;
}

/** Place, radius and opacity of a ball that sinks into its pocket. */
export function sinkingBall({ ball, pocket, startedAt }: BilliardsPocketAnimation, now: number) {
  const progress = Math.max(0, (now - startedAt) / billiardsPocketAnimMs);
  const eased = 1 - (1 - progress) ** 2;
  return {
    x: ball.x + (pocket.x - ball.x) * eased,
    y: ball.y + (pocket.y - ball.y) * eased,
    radius: billiardsBallRadius * (1 - progress),
    opacity: 1 - progress ** 2,
  };
}

export function drawPocketLabel(
  context: CanvasRenderingContext2D,
  { color, lane, pocket, startedAt }: BilliardsPocketAnimation,
  now: number,
) {
  const progress = Math.max(0, (now - startedAt) / billiardsPocketLabelMs);
  const toMiddle = pocket.x < billiardsTableWidth / 2 ? 1 : -1;
  const x = pocket.x + toMiddle * laneWidth * lane;
  const y = Math.max(pocket.y - 12, 10) - 26 * progress;
  context.save();
  context.globalAlpha = Math.max(0, Math.min(1, 10 * progress, 3 * (1 - progress)));
  context.font = 'bold 20px system-ui, sans-serif';
  context.direction = 'ltr';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.lineJoin = 'round';
  context.lineWidth = 3;
  context.strokeStyle = '#151c19';
  context.strokeText('+۱', x, y);
  context.fillStyle = color;
  context.fillText('+۱', x, y);
  context.restore();
}
