/*
 * Works out how a burst of sparks looks and moves, as plain data without any drawing.
 * `createBurst` makes either a metallic burst, some of whose sparks land and glow on, or a soft
 * one whose sparks all end in the air. `advanceBurst` then changes the burst in place until its
 * duration is over. Sizes and speeds are scaled to the canvas on creation, so advancing needs only
 * the time.
 */
import type { FootballImpactEvent } from '#rules/football/impacts.ts';
import { footballMaxShotSpeed } from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';

export type ImpactKind = FootballImpactEvent['kind'];

/** Times in seconds, lengths in canvas pixels, colors as 0xrrggbb. */
export interface Spark {
  /** Direction of flight, of length 1. */
  dx: number;
  dy: number;
  /** Distance from the middle of the burst. */
  dist: number;
  speed: number;
  size: number;
  /** Continues after the flight. */
  life: number;
  /** Duration of the flight. */
  maxLife: number;
  /** How long it glows on the ground; 0 for a spark that vanishes in the air. */
  coolTime: number;
  color: number;
}

export interface Burst {
  x: number;
  y: number;
  age: number;
  duration: number;
  /** Strength, 0 to 1. */
  scale: number;
  pixelScale: number;
  /**
   * From 0 to 1; moves the colors from steel grey to orange. Soft bursts have 0.
   */
  heat: number;
  color: number;
  metallic: boolean;
  sparks: Spark[];
}

export interface Impact {
  kind: ImpactKind;
  impact: number;
  slideSpeed?: number;
  discWall?: boolean;
}

/** How long a scorch mark takes to fade. */
export const sparkGlowFadeSeconds = 0.22;

/** `spread`: angle of the spray in radians. */
const softLooks = {
  kick: { strength: 0.72, color: 0xffe9a8, spread: 0.72, count: [7, 5], duration: 0.22, size: 0.78 },
  bounce: { strength: 0.95, color: 0xeafff2, spread: 0.95, count: [9, 7], duration: 0.26, size: 1 },
  post: { strength: 0.92, color: 0xffffff, spread: 0.85, count: [9, 7], duration: 0.26, size: 1 },
} as const;

const coolColors = [0x8a9ca8, 0xc2ced4, 0xe0e8ee] as const;
const hotColors = [0xff7b22, 0xffad28, 0xffe366] as const;
const discWallFactor = 0.68;

export const clampPart = (value: number) => clamp(value, 0, 1);

/**
 * Mixes red, green and blue separately: black and white at 0.5 give 0x808080. `part` must be
 * within 0 and 1, or one channel would spill into the next.
 */
export function mixColor(from: number, to: number, part: number): number {
  const channel = (shift: number) =>
    Math.round(((from >> shift) & 255) * (1 - part) + ((to >> shift) & 255) * part) << shift;
  return channel(16) | channel(8) | channel(0);
}

/** How far a spark that lands has turned into an ember, at a part of its flight. */
export const coolProgress = ({ coolTime }: Spark, flight: number) =>
  coolTime > 0 ? clampPart((flight - 0.65) / 0.35) : 0;

export function createBurst(
  x: number,
  y: number,
  dirX: number,
  dirY: number,
  impact: Impact,
  scale: number,
): Burst {
  const length = Math.hypot(dirX, dirY);
  // Without a usable direction the sparks fly up the canvas, which avoids a division by 0.
  const [dx, dy] = length < 1e-6 ? [0, -1] : [dirX / length, dirY / length];
  const pixelScale = Math.max(0.75, scale);
  const burst =
    impact.kind === 'clack' || impact.discWall
      ? metallicBurst(dx, dy, impact, pixelScale)
      : softBurst(dx, dy, impact.kind, impact.impact, pixelScale);
  return { ...burst, x, y, age: 0, pixelScale };
}

/** Directions around (dx, dy); `place` is -0.5 to 0.5 across the spray. */
function directions(dx: number, dy: number, count: number, angleAt: (place: number) => number) {
  return Array.from({ length: count }, (_, index) => {
    // Five sparks get the places -0.5, -0.25, 0, 0.25 and 0.5, and the lines below turn (dx, dy)
    // by the angle made from each.
    const angle = angleAt((count > 1 ? index / (count - 1) : 0) - 0.5);
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return { dx: dx * cos - dy * sin, dy: dx * sin + dy * cos };
  });
}

type BurstLook = Omit<Burst, 'x' | 'y' | 'age' | 'pixelScale'>;

function metallicBurst(
  dx: number,
  dy: number,
  { impact, slideSpeed = 0, discWall }: Impact,
  pixelScale: number,
): BurstLook {
  // Sliding adds force, but at most 1.25 times the impact, so a light touch at high speed stays
  // modest. An impact of 500 with a slide of 900 gives 500 + 405 = 905.
  const force = impact + Math.min(1.25 * impact, 0.45 * slideSpeed);
  const scale = clampPart(force / (0.85 * footballMaxShotSpeed)) * (discWall ? discWallFactor : 1);
  // Heat begins at a scale of 0.48 and is full at 0.86. A disc at a wall has a scale of at most
  // 0.68, so its heat stays below 0.53.
  const heat = clampPart((scale - 0.48) / 0.38);
  const slideShare = slideSpeed / Math.max(1, impact + slideSpeed);
  // The more of the motion is sliding, the narrower the spray: 0.25 is the limit for a pure slide,
  // and up to 1.11 is possible for a straight hit.
  const spread = 0.25 + (1 - slideShare) * (0.54 + 0.32 * scale);
  const angleAt = (place: number) => (place * 1.7 + (Math.random() - 0.5) * 0.3) * spread;
  // Makes 3 to 24 sparks. Every fourth one, starting with the second, gets a `coolTime`, so even
  // the weakest burst leaves an ember.
  const sparks = directions(dx, dy, 3 + Math.floor(21 * scale), angleAt).map((direction, index): Spark => {
    // Picked once per spark so that its cool and hot colors belong together.
    const tone = Math.floor(Math.random() * coolColors.length) as 0 | 1 | 2;
    return {
      ...direction,
      color: mixColor(coolColors[tone], hotColors[tone], heat),
      speed: (36 + 300 * scale + 0.085 * slideSpeed + Math.random() * (28 + 320 * scale)) * pixelScale,
      dist: Math.random() * 2 * pixelScale,
      size: (1.1 + 2.2 * scale + 1.6 * Math.random()) * pixelScale,
      life: 0,
      maxLife: 0.1 + 0.26 * scale + 0.08 * Math.random(),
      coolTime: index % 4 === 1 ? 0.44 + 0.28 * heat + 0.16 * Math.random() : 0,
    };
  });
  // The burst must outlast its last ember with its fade, as `advanceBurst` ends everything at
  // `duration`.
  const ends = sparks.map(({ coolTime, maxLife }) =>
    coolTime > 0 ? maxLife + coolTime + sparkGlowFadeSeconds : 0,
  );
  return {
    scale,
    heat,
    color: mixColor(0xd4dfe6, 0xffb635, heat),
    metallic: true,
    duration: Math.max(0.18 + 0.26 * scale, ...ends),
    sparks,
  };
}

function softBurst(
  dx: number,
  dy: number,
  kind: keyof typeof softLooks,
  impact: number,
  pixelScale: number,
): BurstLook {
  const { strength, color, spread, count, duration, size } = softLooks[kind];
  // The 0.35 keeps faint touches visible: a bounce with an impact of 0 still has a scale of about
  // 0.33 and throws 9 + 2 = 11 sparks.
  const scale = strength * clampPart(0.35 + impact / (1.15 * footballMaxShotSpeed));
  const angleAt = (place: number) => (place * 2 + (Math.random() - 0.5) * 0.45) * spread;
  const sparks = directions(dx, dy, count[0] + Math.floor(count[1] * scale), angleAt).map(
    (direction): Spark => ({
      ...direction,
      color,
      speed: (110 + 170 * scale + 110 * Math.random()) * pixelScale * size,
      dist: Math.random() * 2 * pixelScale,
      size: (1.2 + 1.5 * scale + 1.3 * Math.random()) * pixelScale * size,
      life: 0,
      maxLife: 0.12 + 0.12 * scale + 0.06 * Math.random(),
      coolTime: 0,
    }),
  );
  return { scale, heat: 0, color, metallic: false, duration, sparks };
}

/** Moves the sparks; returns whether the burst is still alive. */
export function advanceBurst(burst: Burst, seconds: number): boolean {
  burst.age += seconds;
  if (burst.age >= burst.duration) return false;
  const drag = burst.metallic ? 4.2 : 4.5;
  for (const spark of burst.sparks) {
    // Only the part of the step within the flight moves the spark, so a long frame cannot carry it
    // past its landing place. After landing this is 0 or less.
    const step = Math.min(seconds, spark.maxLife - spark.life);
    if (step > 0) {
      // Taken at the middle of the step, to stand for the whole of it. Sparks with a `coolTime`
      // thus slow down to a halt as they land.
      const cooling = coolProgress(spark, (spark.life + step / 2) / spark.maxLife);
      spark.dist += spark.speed * step * (1 - cooling);
      // A metallic spark keeps 93% of its speed in 1/60 second; the limit of 0.7 stops a long step
      // from braking it too hard or turning it back.
      spark.speed *= Math.max(0.7, 1 - step * drag);
    }
    // Adds the whole time, not just `step`, because the embers read their time on the ground from
    // `life - maxLife`.
    spark.life += seconds;
  }
  return true;
}
