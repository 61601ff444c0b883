/*
 * Grows a ring from the middle of a goal line and shoves the ball and discs it passes, each at
 * most once per wave. `start` resets the wave and picks the goal; `update` then moves the bodies,
 * draws the ring and ends the wave by itself when its time is up. The bodies are changed in place,
 * so between updates their positions and speeds carry the motion on.
 */
import type { GameObjects, Scene } from 'phaser';
import type { FootballBody, FootballDisc, FootballSide } from '#rules/football/football.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballPitchHeight,
  footballPitchWidth,
} from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';
import type { Point } from '../pitchView.ts';

const largestRadius = 0.5 * footballPitchHeight;
const growthSeconds = 0.42;
const totalSeconds = 0.8;
/** Speed it gives to a body, in units per second. */
const discShove = 420;
const ballShove = 520;
const damping = 2.8;
const wallRestitution = 0.55;
const ringColor = 0xc8fff4;
/**
 * Shares the `hit` set with the disc ids, so no disc may use it as its id.
 */
const ballId = '__ball__';

/** Keeps one coordinate on the pitch; the speed along it is reversed at a wall. */
function bounce(place: number, speed: number, radius: number, end: number): [place: number, speed: number] {
  // With radius 10, a place of 7 and a speed of -100 become 10 and 55. The absolute value keeps a
  // body that already moves inwards from being turned back to the wall.
  if (place < radius) return [radius, Math.abs(speed) * wallRestitution];
  if (place > end - radius) return [end - radius, -Math.abs(speed) * wallRestitution];
  return [place, speed];
}

/** A ring that grows from the goal after it was scored in, and pushes ball and discs away. */
export class KickoffShockwave {
  private readonly layer: GameObjects.Graphics;
  private active = false;
  private age = 0;
  private radius = 0;
  private centerY = 0;
  /** Direction into the pitch. */
  private forwardY = 1;
  private readonly hit = new Set<string>();

  constructor(scene: Scene, depth = 38) {
    this.layer = scene.add.graphics().setDepth(depth);
  }

  get isActive() {
    return this.active;
  }

  start(scoredSide: FootballSide) {
    this.active = true;
    this.age = 0;
    this.radius = 0;
    // Needed here as well as in `stop`, because a new wave can start while another is running.
    this.hit.clear();
    this.centerY = scoredSide === 'home' ? 0 : footballPitchHeight;
    this.forwardY = scoredSide === 'home' ? 1 : -1;
  }

  /** Moves the displayed bodies; `toPoint` leads from the pitch to the canvas. Returns whether it continues. */
  update(
    seconds: number,
    discs: readonly FootballDisc[],
    ball: FootballBody,
    toPoint: (x: number, y: number) => Point,
    pixelScale: number,
  ): boolean {
    if (!this.active) {
      this.layer.clear();
      return false;
    }
    this.age += seconds;
    // Saved before the radius grows: `push` needs both values to find the bodies the ring has
    // passed in this step.
    const previousRadius = this.radius;
    const growth = Math.min(1, this.age / growthSeconds);
    // Grows fast at first and then slows: after 0.21 of the 0.42 seconds it has 75% of its largest
    // radius. It then stays at full size until the wave ends.
    this.radius = largestRadius * (1 - (1 - growth) ** 2);
    this.push(ballId, ball, footballBallRadius, ballShove, previousRadius, seconds);
    for (const disc of discs)
      this.push(disc.id, disc, footballDiscRadius, discShove, previousRadius, seconds);
    this.draw(toPoint(footballPitchWidth / 2, this.centerY), Math.max(0.75, pixelScale));
    // The step that reaches the time limit still moves the bodies, but its ring is wiped at once
    // and the result is false.
    if (this.age >= totalSeconds) this.stop();
    return this.active;
  }

  stop() {
    this.active = false;
    this.hit.clear();
    this.layer.clear();
  }

  destroy() {
    this.stop();
    this.layer.destroy();
  }

  private push(
    id: string,
    body: FootballBody,
    bodyRadius: number,
    shove: number,
    previousRadius: number,
    seconds: number,
  ) {
    const dx = body.x - footballPitchWidth / 2;
    const dy = body.y - this.centerY;
    const distance = Math.hypot(dx, dy);
    // The side of the body nearest to the goal meets the ring first. The value is negative when
    // the body covers the centre.
    const edge = distance - bodyRadius;
    // The first ring reaches all that lies on its centre.
    const isReached = edge <= this.radius && (previousRadius === 0 || edge >= previousRadius - 4);
    // The check against the previous radius leaves a margin of 4 units, so a body can qualify in
    // two steps running; `hit` limits it to one push.
    if (isReached && distance < largestRadius + bodyRadius && !this.hit.has(id)) {
      this.hit.add(id);
      // A body right on the centre has no direction away from it and is sent straight into the
      // pitch.
      const awayX = distance < 0.0001 ? 0 : dx / distance;
      const awayY = distance < 0.0001 ? this.forwardY : dy / distance;
      const pushX = 0.4 * awayX;
      const pushY = 0.4 * awayY + 0.6 * this.forwardY;
      // The shove weakens by up to 35% with distance: a ball at half the largest radius gets 520 *
      // 0.825 = 429. Dividing by the length of the push makes this the full change of speed,
      // whatever the direction. That length cannot be 0, as the part into the pitch outweighs the
      // part away from the centre.
      const speed = (shove * (1 - 0.35 * clamp(edge / largestRadius, 0, 1))) / Math.hypot(pushX, pushY);
      body.vx += pushX * speed;
      body.vy += pushY * speed;
    }
    // Applies to bodies the ring has not reached too. A step of 1/60 second keeps about 95% of the
    // speed; the limit of 0 stops a very long step from reversing it.
    const kept = Math.max(0, 1 - damping * seconds);
    body.vx *= kept;
    body.vy *= kept;
    [body.x, body.vx] = bounce(body.x + body.vx * seconds, body.vx, bodyRadius, footballPitchWidth);
    [body.y, body.vy] = bounce(body.y + body.vy * seconds, body.vy, bodyRadius, footballPitchHeight);
  }

  private draw({ x, y }: Point, scale: number) {
    const { layer } = this;
    layer.clear();
    if (this.radius < 1) return;
    const part = Math.min(1, this.age / totalSeconds);
    // Full strength for 70% of the time, which is 0.56 seconds, then an even fade: at 0.68 seconds
    // the opacity is 0.21.
    const alpha = 0.42 * Math.min(1, Math.max(0, 1 - (part - 0.7) / 0.3));
    const radius = Math.max(2, this.radius * scale);
    layer.fillStyle(ringColor, alpha * 0.08).fillCircle(x, y, radius);
    layer.lineStyle(Math.max(1.5, 2.2 * scale), ringColor, alpha).strokeCircle(x, y, radius);
  }
}
