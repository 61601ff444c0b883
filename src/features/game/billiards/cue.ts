import { billiardsBallRadius } from '#rules/billiards/billiards.ts';

const cueScale = 2;
export const cueCanvasWidth = 600;
export const cueCanvasHeight = 32;
const cueLength = 295;
const tipX = 596;
/** The part of a shot in which the cue moves forward. */
const strikeMs = 180;
/** The part before it in which the cue is drawn back. */
const backswingMs = 140;

/** The tapered stick, or the middle part of it with this share of its thickness. */
function cueOutline(share: number): Path2D {
  const outline = new Path2D();
  outline.moveTo(-cueLength, -4.4 * share);
  outline.lineTo(0, -1.6 * share);
  outline.lineTo(0, 1.6 * share);
  outline.lineTo(-cueLength, 4.4 * share);
  outline.closePath();
  return outline;
}

/** Draws the cue along the x axis, its tip at the right. */
export function drawBilliardsCue(context: CanvasRenderingContext2D) {
  context.setTransform(cueScale, 0, 0, cueScale, tipX, cueCanvasHeight / 2);
  context.clearRect(-cueLength - 5, -8, cueLength + 10, 16);
  const wood = context.createLinearGradient(-cueLength, 0, 0, 0);
  wood.addColorStop(0, '#302522');
  wood.addColorStop(0.29, '#633d27');
  wood.addColorStop(0.31, '#c99450');
  wood.addColorStop(0.95, '#f6dcaa');
  wood.addColorStop(0.96, '#eee4c8');
  context.save();
  context.shadowColor = 'rgba(8,15,11,0.7)';
  context.shadowOffsetX = 2;
  context.shadowOffsetY = -3;
  context.shadowBlur = 4;
  context.fillStyle = wood;
  context.fill(cueOutline(1));
  context.restore();
  drawRoundness(context);
  context.fillStyle = '#76cad2';
  context.fillRect(0, -1.6, 1.6, 3.2);
}

/** Rings at the joint, and the shades of a round stick. */
function drawRoundness(context: CanvasRenderingContext2D) {
  context.save();
  context.clip(cueOutline(1));
  context.fillStyle = '#e8b45c';
  for (const x of [-212, -206, -290]) context.fillRect(x, -5, 2, 10);
  for (const [share, shade] of [
    [1, 'rgba(70,24,0,0.38)'],
    [0.72, 'rgba(255,226,170,0.2)'],
    [0.34, 'rgba(255,240,208,0.34)'],
  ] as const) {
    context.fillStyle = shade;
    context.fill(cueOutline(share));
  }
  context.restore();
}

/** Distance between tip and ball while a player aims. */
export const aimingGap = (power: number) => 42 * power;

/** The cue is drawn back from a distance to the one that belongs to the power. */
export interface Backswing {
  fromGap: number;
  /** Game time in milliseconds. */
  startedAt: number;
}

/** Distance between tip and ball in the shot's preparation; `leftMs` is the time until the hit. */
export function strikingGap(
  power: number,
  { fromGap, startedAt }: Backswing,
  now: number,
  leftMs = strikeMs,
): number {
  const drawnBack = 12 + 30 * power;
  const back = Math.min(1, Math.max(0, (now - startedAt) / backswingMs));
  const left = Math.min(1, leftMs / strikeMs);
  // The cue moves forward slowly at first, and fastest at the ball.
  return left * (2 - left) * (drawnBack + (fromGap - drawnBack) * (1 - back) ** 2);
}

/** Where the tip is, in table units. */
export function cueTip(ball: { x: number; y: number }, angle: number, gap: number) {
  const distance = billiardsBallRadius + gap;
  return { x: ball.x - Math.cos(angle) * distance, y: ball.y - Math.sin(angle) * distance };
}
