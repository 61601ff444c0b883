/*
 * Remembers where the ball has been on the canvas for the last fraction of a second and paints
 * those places as a ribbon, thinner and fainter towards its oldest end. `feed` decides which
 * places join the list, and `update` ages them, drops the old ones and repaints. Points are kept
 * from oldest to newest, and the drawing relies on that order.
 */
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
    // A step of more than 80 CSS pixels counts as a jump, which is 160 canvas pixels at a
    // `uiScale` of 2. The old points are then dropped, or a ribbon would stretch across the canvas
    // to the new place.
    const hasJumped = this.last && Math.hypot(x - this.last.x, y - this.last.y) > 80 * this.uiScale;
    this.last = { x, y };
    if (hasJumped) {
      this.points = [];
      this.layer.clear();
      return;
    }
    if (speed < leastSpeed || radius < 1) return;
    const newest = this.points.at(-1);
    // Measured from the last stored point, not the last fed one, so many tiny steps still add up
    // to a new point.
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
    const edges = points.map((point, index) => {
      const freshness = 1 - point.age / lifeSeconds;
      const place = (index + 1) / points.length;
      // A fresh newest point gets 0.9 of the ball's radius, so 8.1 for a radius of 9; older points
      // shrink down to 1.2 at the least.
      const radius = Math.max(1.2, point.r * (0.35 + 0.55 * place) * (0.55 + 0.45 * freshness));
      // The ends of the list have one neighbour and stand in for the other. Points that coincide
      // would give length 0, hence the divisor of 1.
      const [from, to] = [points[index - 1] ?? point, points[index + 1] ?? point];
      const length = Math.hypot(to.x - from.x, to.y - from.y) || 1;
      const across = { x: (-(to.y - from.y) / length) * radius, y: ((to.x - from.x) / length) * radius };
      return {
        left: { x: point.x + across.x, y: point.y + across.y },
        right: { x: point.x - across.x, y: point.y - across.y },
        opacity: freshness ** 2 * place * 0.55,
      };
    });
    for (const [index, { left, opacity, right }] of edges.entries()) {
      const before = edges[index - 1];
      // Each segment joins a point to the one before it, so a single point draws nothing.
      if (!before) continue;
      layer.fillStyle(white, opacity);
      layer.fillTriangle(before.left.x, before.left.y, before.right.x, before.right.y, left.x, left.y);
      layer.fillTriangle(before.right.x, before.right.y, left.x, left.y, right.x, right.y);
    }
  }
}
