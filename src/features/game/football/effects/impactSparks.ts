/*
 * Turns impact events into bursts of sparks and repaints all living bursts on each update.
 * `spawnFromEvents` picks the impacts worth showing and `spawn` stores a burst for each, which
 * becomes visible with the next `update`. That call advances the bursts, drops the finished ones
 * and redraws. Landed sparks go to the ground layer, flashes and flying sparks to the other; both
 * may be the same object, so clearing and destroying check for that.
 */
import type { GameObjects } from 'phaser';
import type { FootballImpactEvent } from '#rules/football/impacts.ts';
import type { Point } from '../pitchView.ts';
import {
  advanceBurst,
  type Burst,
  clampPart,
  coolProgress,
  createBurst,
  type ImpactKind,
  mixColor,
  type Spark,
  sparkGlowFadeSeconds,
} from './sparkBurst.ts';

type Layer = GameObjects.Graphics;
type Mapping = (x: number, y: number) => Point;

const mostBursts = 16;
/** A glow is drawn as stacked shapes, from the outermost to the brightest. */
const glowRings = [
  { radius: 1, opacity: 0.025 },
  { radius: 0.86, opacity: 0.045 },
  { radius: 0.73, opacity: 0.07 },
  { radius: 0.61, opacity: 0.1 },
  { radius: 0.49, opacity: 0.13 },
  { radius: 0.38, opacity: 0.14 },
  { radius: 0.25, opacity: 0.11 },
] as const;
/** Half a circle in ten steps. */
const halfCircle = Array.from({ length: 11 }, (_, step) => ({
  sin: Math.sin((step * Math.PI) / 10),
  cos: Math.cos((step * Math.PI) / 10),
}));

/** Fills a line with round ends. */
export function fillCapsule(layer: Layer, x1: number, y1: number, x2: number, y2: number, radius: number) {
  const length = Math.hypot(x2 - x1, y2 - y1);
  // Without a length there is no direction to divide by, so the line becomes a dot.
  if (length < 0.001) {
    layer.fillCircle(x2, y2, radius);
    return;
  }
  // (u, v) points along the line with the length of the radius, and (-v, u) points to its side.
  const u = ((x2 - x1) / length) * radius;
  const v = ((y2 - y1) / length) * radius;
  layer.beginPath();
  layer.moveTo(x1 - v, y1 + u);
  // Goes round behind the start, then the next loop goes round beyond the end. For a line from (0,
  // 0) to (10, 0) with radius 2 the outline runs (0, 2), (-2, 0), (0, -2), (10, -2), (12, 0), (10,
  // 2).
  for (const { sin, cos } of halfCircle) layer.lineTo(x1 - u * sin - v * cos, y1 - v * sin + u * cos);
  for (const { sin, cos } of halfCircle) layer.lineTo(x2 + u * sin + v * cos, y2 + v * sin - u * cos);
  layer.closePath();
  layer.fillPath();
}

const emberColor = ({ color }: Spark, heat: number) => mixColor(color, 0xe9581f, 0.72 * heat);
const emberOpacity = (heat: number) => 0.34 + 0.34 * heat;

/**
 * Sparks fly straight, so a distance along a fixed direction is enough to place them.
 */
const positionOf = ({ x, y }: Burst, { dx, dy, dist }: Spark) => ({ x: x + dx * dist, y: y + dy * dist });

/** Sparks where discs, ball, walls and posts meet. Discs throw hot ones, some of which scorch the pitch. */
export class ImpactSparks {
  private readonly layer: Layer;
  private readonly ground: Layer;
  private bursts: Burst[] = [];

  /** `ground` lies below the discs. */
  constructor(layer: Layer, ground = layer) {
    this.layer = layer;
    this.ground = ground;
  }

  get active() {
    return this.bursts.length > 0;
  }

  /** Shows the impacts of one step of the simulation. The mappings lead from the pitch to the canvas. */
  spawnFromEvents(
    events: readonly FootballImpactEvent[],
    toPoint: Mapping,
    toDirection: Mapping,
    pixelScale: number,
  ) {
    // Clacks and disc hits on walls are all shown; of the rest, only the strongest of each kind.
    // Starting from -1 lets an impact of 0 count, and on a tie the first event stays.
    const strongest = new Map<ImpactKind, FootballImpactEvent>();
    const isShown = (event: FootballImpactEvent) => event.kind === 'clack' || Boolean(event.discWall);
    for (const event of events) {
      if (!isShown(event) && event.impact > (strongest.get(event.kind)?.impact ?? -1)) {
        strongest.set(event.kind, event);
      }
    }
    for (const event of [...events.filter(isShown), ...strongest.values()]) {
      const { kind, impact, nx, ny, slideSpeed, discWall } = event;
      const { x, y } = toPoint(event.x, event.y);
      // A direction has no place on the canvas, so it needs its own mapping without the offset of
      // `toPoint`. Its length does not matter, as `createBurst` normalizes it.
      const direction = toDirection(nx, ny);
      this.spawn(x, y, direction.x, direction.y, kind, impact, pixelScale, slideSpeed, discWall);
    }
  }

  spawn(
    x: number,
    y: number,
    dirX: number,
    dirY: number,
    kind: ImpactKind,
    impact: number,
    pixelScale: number,
    slideSpeed = 0,
    discWall = false,
  ) {
    this.bursts.push(createBurst(x, y, dirX, dirY, { kind, impact, slideSpeed, discWall }, pixelScale));
    // The oldest burst gives way, even if its embers still glow.
    if (this.bursts.length > mostBursts) this.bursts.shift();
  }

  update(seconds: number) {
    // The filter also moves the sparks, so it must run just once per update.
    this.bursts = this.bursts.filter((burst) => advanceBurst(burst, seconds));
    this.redraw();
  }

  destroy() {
    this.bursts = [];
    this.layer.destroy();
    if (this.ground !== this.layer) this.ground.destroy();
  }

  /** A soft spot, or a soft streak when it comes from another point. */
  private drawGlow(
    layer: Layer,
    x: number,
    y: number,
    radius: number,
    color: number,
    alpha: number,
    fromX = x,
    fromY = y,
  ) {
    if (alpha < 0.008) return;
    // The rings overlap in the middle, where the opacities build up: with ordinary blending and an
    // `alpha` of 1 they reach about 0.48 there, against 0.025 at the rim.
    for (const ring of glowRings) {
      layer.fillStyle(color, alpha * ring.opacity);
      fillCapsule(layer, fromX, fromY, x, y, radius * ring.radius);
    }
  }

  private redraw() {
    this.layer.clear();
    if (this.ground !== this.layer) this.ground.clear();
    // Embers come first so that they stay beneath the flying sparks when both share one layer.
    this.drawGroundSparks();
    for (const burst of this.bursts) {
      this.drawFlash(burst);
      for (const spark of burst.sparks) {
        const flight = clampPart(spark.life / spark.maxLife);
        // The clamp gives exactly 1 once the flight is over. From then on `drawGroundSparks` takes
        // care of the spark if it left an ember.
        if (flight === 1) continue;
        if (burst.metallic) this.drawStreak(burst, spark, flight);
        else this.drawDrop(burst, spark, flight);
      }
    }
  }

  private drawGroundSparks() {
    for (const burst of this.bursts) {
      if (!burst.metallic) continue;
      for (const spark of burst.sparks) {
        const landed = spark.life - spark.maxLife;
        // Skips sparks that burn out in the air, are still flying, or have already faded.
        if (spark.coolTime === 0 || landed < 0 || landed >= spark.coolTime + sparkGlowFadeSeconds) continue;
        this.drawEmber(burst, spark, landed);
      }
    }
  }

  /** `landed`: seconds since the spark came down. */
  private drawEmber(burst: Burst, spark: Spark, landed: number) {
    const { heat } = burst;
    const { x, y } = positionOf(burst, spark);
    // Two phases follow each other: first the ember cools, then its mark fades. With a `coolTime`
    // of 0.44, at 0.55 seconds after landing `cooled` is 1 and `faded` is 0.5.
    const cooled = clampPart(landed / spark.coolTime);
    const faded = clampPart((landed - spark.coolTime) / sparkGlowFadeSeconds);
    // The dark scorch mark grows stronger while the ember cools and is all that remains
    // afterwards.
    this.drawGlow(this.ground, x, y, 0.83 * spark.size, 0x28221f, 0.42 * cooled * (1 - faded));
    const color = mixColor(emberColor(spark, heat), mixColor(0x5b666a, 0x98260d, heat), cooled);
    // The glow holds its full strength for the first 12% of the cooling and reaches 0 at its end.
    const glow = emberOpacity(heat) * (1 - clampPart((cooled - 0.12) / 0.88)) ** 1.3;
    this.drawGlow(this.ground, x, y, spark.size * (1.22 - 0.38 * cooled), color, glow);
  }

  private drawFlash({ x, y, age, duration, scale, pixelScale, heat, color, metallic }: Burst) {
    if (metallic) {
      const radius = (1.65 + 4.7 * scale) * pixelScale * (1.9 + 1.1 * heat);
      // This flash is over after 0.13 seconds. It cannot use the burst's `duration`, which also
      // covers the embers on the ground.
      const alpha = clampPart(1 - age / 0.13) ** 2 * (0.25 + 0.75 * scale) * (0.52 + 0.48 * heat);
      this.drawGlow(this.layer, x, y, radius, color, alpha);
      return;
    }
    const part = clampPart(age / duration);
    this.layer.fillStyle(color, (1 - part) ** 2 * 0.75 * scale);
    this.layer.fillCircle(x, y, (2.5 + 3.5 * scale) * (1 - 0.5 * part));
  }

  private drawStreak(burst: Burst, spark: Spark, flight: number) {
    const { heat, pixelScale, scale } = burst;
    const { x, y } = positionOf(burst, spark);
    const size = spark.size * (1 - 0.65 * flight);
    const base = (1 - flight) ** 1.45 * (0.42 + 0.58 * scale);
    // Over the last 35% of its flight a landing spark turns into an ember. At a value of 1 its
    // size, color and opacity equal those `drawEmber` starts with (1.22 times the size,
    // `emberColor`, `emberOpacity`), so change both together or the spark will jump on landing.
    const cooling = coolProgress(spark, flight);
    // Capped by the distance flown so that the tail never reaches back past the middle of the
    // burst. It shrinks to nothing as the spark cools, which leaves a round spot.
    const tail = Math.min(spark.dist, 31 * pixelScale, spark.speed * (0.035 + 0.085 * scale)) * (1 - cooling);
    const hotColor = mixColor(spark.color, 0xff721a, heat * (0.25 + 0.55 * flight));
    const tailX = x - spark.dx * tail;
    const tailY = y - spark.dy * tail;
    this.drawGlow(
      this.layer,
      x,
      y,
      size * (0.95 + 0.65 * heat) * (1 - cooling) + 1.22 * spark.size * cooling,
      mixColor(hotColor, emberColor(spark, heat), cooling),
      base * (0.64 + 0.36 * heat) * (1 - cooling) + emberOpacity(heat) * cooling,
      tailX,
      tailY,
    );
    // The streak itself, whiter than its glow.
    this.layer.fillStyle(mixColor(hotColor, 0xffffff, 0.7 * (1 - flight)), base * (1 - cooling));
    fillCapsule(this.layer, tailX, tailY, x, y, 0.2 * size);
  }

  private drawDrop(burst: Burst, spark: Spark, flight: number) {
    const { x, y } = positionOf(burst, spark);
    this.layer.fillStyle(spark.color, (1 - flight) ** 2 * 0.95 * burst.scale);
    // The lower limit keeps small drops visible; they vanish by opacity instead.
    this.layer.fillCircle(x, y, Math.max(0.8, spark.size * (1 - 0.65 * flight)));
  }
}
