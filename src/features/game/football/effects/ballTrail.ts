import type { GameObjects, Scene } from 'phaser';

interface TrailPoint {
  x: number;
  y: number;
  /** Radius of the ball on the canvas. */
  r: number;
  age: number;
}

const lifeSeconds = 0.22;
const mostPoints = 18;
/** Pitch units per second. */
const leastSpeed = 55;
const white = 0xffffff;

/** A white trail behind a fast ball. */
export class BallTrail {
  private readonly layer: GameObjects.Graphics;
  private readonly uiScale: number;
  private points: TrailPoint[] = [];
  private last: { x: number; y: number } | null = null;

  /** `uiScale`: canvas pixels per CSS pixel. */
  constructor(scene: Scene, depth = 20, uiScale = 1) {
    this.layer = scene.add.graphics().setDepth(depth);
    this.uiScale = uiScale;
  }

  /** Call it for each frame with the ball's place on the canvas. */
  feed(x: number, y: number, radius: number, speed: number) {
    const hasJumped = this.last && Math.hypot(x - this.last.x, y - this.last.y) > 80 * this.uiScale;
    this.last = { x, y };
    if (hasJumped) {
      this.points = [];
      this.layer.clear();
      return;
    }
    if (speed < leastSpeed || radius < 1) return;
    const newest = this.points.at(-1);
    if (newest && Math.hypot(x - newest.x, y - newest.y) <= 3.5 * this.uiScale) return;
    this.points.push({ x, y, r: radius, age: 0 });
    if (this.points.length > mostPoints) this.points.shift();
  }

  update(seconds: number) {
    for (const point of this.points) point.age += seconds;
    this.points = this.points.filter(({ age }) => age < lifeSeconds);
    this.redraw();
  }

  clear() {
    this.points = [];
    this.last = null;
    this.layer.clear();
  }

  destroy() {
    this.points = [];
    this.layer.destroy();
  }

  private redraw() {
    const { layer, points } = this;
    layer.clear();
    for (const [index, { x, y, r, age }] of points.entries()) {
      const freshness = 1 - age / lifeSeconds;
      const place = (index + 1) / points.length;
      layer.fillStyle(white, freshness ** 2 * place * 0.55);
      layer.fillCircle(x, y, Math.max(1.2, r * (0.35 + 0.55 * place) * (0.55 + 0.45 * freshness)));
    }
    const newest = points.at(-1);
    if (!newest || points.length < 2) return;
    layer.lineStyle(Math.max(1.5, 0.35 * newest.r), white, 0.35);
    layer.beginPath();
    for (const [index, { x, y, age }] of points.entries()) {
      if (index === 0) layer.moveTo(x, y);
      else if (1 - age / lifeSeconds >= 0.08) layer.lineTo(x, y);
    }
    layer.strokePath();
  }
}
