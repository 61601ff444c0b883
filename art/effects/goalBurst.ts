import { goalExplosionSpriteConfig } from '#board-kit/effects/goalExplosion.ts';
import type { Paint, Picture } from './canvas.ts';
import { type Puff, paintPuffs } from './puffs.ts';

type Color = readonly [red: number, green: number, blue: number];

const { frameCount, frameSize } = goalExplosionSpriteConfig;

/** Height of the goal line: the game centres the picture a little inside the pitch. */
const lineY = -0.27;

const clamp = (value: number) => Math.min(1, Math.max(0, value));
const mix = (from: number, to: number, part: number) => from + (to - from) * part;
const step = (from: number, to: number, value: number) => {
  const part = clamp((value - from) / (to - from));
  return part * part * (3 - 2 * part);
};
const mixColors = (from: Color, to: Color, part: number): Color => [
  mix(from[0], to[0], part),
  mix(from[1], to[1], part),
  mix(from[2], to[2], part),
];
/** Pseudo-random number between 0 and 1. */
const luck = (seed: number) => Math.abs((Math.sin(seed * 78.233 + 1.7) * 43758.5453) % 1);

/** Puts one colour over another. */
function over(front: Paint, back: Paint): Paint {
  const opacity = front[3] + back[3] * (1 - front[3]);
  if (opacity === 0) return back;
  return [
    ...mixColors([back[0], back[1], back[2]], [front[0], front[1], front[2]], front[3] / opacity),
    opacity,
  ];
}

const cream: Color = [1, 0.98, 0.86];
const gold: Color = [1, 0.76, 0.16];
const coral: Color = [0.97, 0.34, 0.26];
const turquoise: Color = [0.08, 0.78, 0.8];
const violet: Color = [0.55, 0.3, 0.82];

interface Confetto {
  /** Direction of its flight and how far it gets. */
  angle: number;
  reach: number;
  size: number;
  color: Color;
  /** Half turns during its flight. */
  tumbles: number;
  isStar: boolean;
}

const colors = [coral, turquoise, gold, violet, cream];
const confetti = Array.from({ length: 38 }, (_, i): Confetto => {
  // More of them fly into the pitch than back into the net.
  const side = (((i * 0.618034) % 1) - 0.5) * 2;
  const angle = Math.PI / 2 + side * 2.3;
  /** Rounded like the whole burst, and inside the picture. */
  const farthest = 0.8 + Math.sin(angle) * -lineY;
  return {
    angle,
    // Near and far ones take turns, which fills the whole fan.
    reach: farthest * mix(0.3, 1, ((i * 0.414214) % 1) ** 0.7),
    size: mix(0.064, 0.096, luck(i + 40)),
    color: colors[i % colors.length]!,
    tumbles: mix(1, 2.6, luck(i + 80)),
    isStar: i % 4 === 1,
  };
});

/** Distance of a point from an eight-pointed star of radius 1, below zero inside. */
function starDistance(x: number, y: number): number {
  const [a, b] = [Math.abs(x), Math.abs(y)];
  const square = Math.max(a, b);
  const diamond = (a + b) * Math.SQRT1_2;
  return Math.min(square, diamond) - 0.76;
}

/** Distance of a point from a square with round corners. */
const sheetDistance = (x: number, y: number) =>
  Math.hypot(Math.max(Math.abs(x) - 0.45, 0), Math.max(Math.abs(y) - 0.45, 0)) - 0.32;

function paintConfetti(age: number): (x: number, y: number) => Paint {
  const flown = 1 - (1 - age) ** 3.6;
  const pieces = confetti.map((piece, i) => {
    const distance = piece.reach * flown;
    const turn = luck(i + 120) * 6 + age * 3;
    const tilt = Math.cos(Math.PI * (piece.tumbles * age + luck(i + 160)));
    return {
      ...piece,
      x: Math.cos(piece.angle) * distance,
      y: lineY + Math.sin(piece.angle) * distance,
      size: piece.size * step(0, 0.2, age) * step(1.2, 0.7, age),
      cos: Math.cos(turn),
      sin: Math.sin(turn),
      /** Stars stay round; sheets are seen from the side now and then. */
      width: piece.isStar ? 1 : Math.max(0.42, Math.abs(tilt)),
      light: piece.isStar ? 1 : mix(0.74, 1, (tilt + 1) / 2),
    };
  });
  return (x, y) => {
    for (const piece of pieces) {
      const scale = piece.isStar ? piece.size * 1.45 : piece.size;
      const [dx, dy] = [(x - piece.x) / scale, (y - piece.y) / scale];
      if (!(dx * dx + dy * dy < 1.6)) continue;
      const [across, along] = [
        (dx * piece.cos + dy * piece.sin) / piece.width,
        dy * piece.cos - dx * piece.sin,
      ];
      const depth = piece.isStar ? starDistance(across, along) : sheetDistance(across, along);
      if (depth > 0) continue;
      // Like all toys, lit from the top left and a little violet on the other side.
      const light = piece.light * mix(0.72, 1.08, step(-0.9, 0.5, dy - dx));
      const shadow: Color = [piece.color[0] * 0.55, piece.color[1] * 0.45, piece.color[2] * 0.7];
      const [red, green, blue] = mixColors(shadow, piece.color, clamp(light));
      const shine = step(0.34, 0.05, Math.hypot(dx + 0.3, dy - 0.35)) * 0.55;
      return [...mixColors([red, green, blue], [1, 1, 1], shine), 1];
    }
    return [1, 1, 1, 0];
  };
}

const heat: readonly Color[] = [[0.62, 0.12, 0.32], coral, [1, 0.55, 0.12], gold, cream];

function heatColor(value: number): Paint {
  const place = Math.min(0.9999, clamp(value)) * (heat.length - 1);
  const from = Math.floor(place);
  return [...mixColors(heat[from]!, heat[from + 1]!, step(0.1, 0.9, place % 1)), 1];
}

/** A ball of fire that opens like a blossom; its lobes part and burn out. */
function paintBlossom(age: number): (x: number, y: number) => Paint {
  const spread = 1 - (1 - clamp(age / 0.7)) ** 2.4;
  const ball = (angle: number, distance: number, radius: number): Puff => ({
    x: Math.cos(angle) * distance,
    y: lineY + Math.sin(angle) * distance * (Math.sin(angle) > 0 ? 1.12 : 0.62),
    z: 0,
    radius,
  });
  const lobes = 8;
  const puffs = [
    ball(0, 0, 0.4 * step(-0.5, 0.25, age) * step(0.44, 0.2, age)),
    ...Array.from({ length: lobes }, (_, i) => {
      const burnt = step(0.3, 0.8, age + luck(i + 240) * 0.1);
      const angle = Math.PI / 2 + (i / lobes) * 2 * Math.PI;
      const radius =
        mix(0.2, 0.17, i % 2) *
        mix(0.72, 1, step(-1, 0.2, Math.sin(angle))) *
        step(-0.2, 0.3, age) *
        (1 - burnt);
      return ball(angle, spread * mix(0.66, 0.58, i % 2), radius);
    }),
  ].filter(({ radius }) => radius > 0.022);
  if (puffs.length === 0) return () => [1, 1, 1, 0];
  const paint = paintPuffs(puffs, (light) => heatColor(1.18 - age * 0.95 + (light - 0.74) * 0.95));
  const isNear = (x: number, y: number) =>
    puffs.some((puff) => Math.hypot(x - puff.x, y - puff.y) < puff.radius + 0.12);
  return (x, y) => (isNear(x, y) ? paint(x, y) : [1, 1, 1, 0]);
}

/** Fat rays and a glow behind everything else. */
function paintLight(age: number): (x: number, y: number) => Paint {
  const size = mix(0.45, 1.02, 1 - (1 - clamp(age / 0.45)) ** 2);
  const strength = step(0.78, 0.25, age);
  return (x, y) => {
    const [dx, dy] = [x, y - lineY];
    const distance = Math.hypot(dx, dy) / size;
    const ray = step(0.1, 0.75, Math.cos((Math.atan2(dy, dx) + age * 0.5) * 12) * 0.5 + 0.5);
    const rays = ray * step(1.05, 0.45, distance);
    const glow = step(0.95, 0, distance) ** 1.5;
    const edge = step(1, 0.86, Math.max(Math.abs(x), Math.abs(y)));
    const opacity = clamp(Math.max(rays, glow)) * strength * edge;
    return [...mixColors(gold, cream, step(0.9, 0.3, distance)), opacity];
  };
}

function paintFrame(frame: number): (x: number, y: number) => Paint {
  const age = frame / (frameCount - 1);
  const [pieces, blossom, light] = [paintConfetti(age), paintBlossom(age), paintLight(age)];
  return (x, y) => {
    const piece = pieces(x, y);
    return piece[3] === 1 ? piece : over(blossom(x, y), light(x, y));
  };
}

/** The burst of light and confetti at a goal; it opens upwards. */
export const goalBurst: Picture = {
  width: frameSize,
  height: frameSize,
  columns: 5,
  cells: Array.from({ length: frameCount }, (_, frame) => paintFrame(frame)),
};
