/*
 * Describes the pictures of an explosion and a muzzle flash as functions from a point to a colour,
 * which `paintSheet` samples into sprite sheets. Fire and smoke place balls around a sphere, let
 * `paintPuffs` find the lit surface and turn its light into colour; the other pictures are white
 * shapes that vary only in opacity. Nothing random is used, so every run paints the same frames.
 */
import type { Paint, Picture } from './canvas.ts';
import { type Puff, paintPuffs } from './puffs.ts';

const cellSize = 128;

/**
 * Smooth transition from 0 to 1 that also runs backwards when `from` is the larger: `step(1, 0,
 * 0.25)` has part 0.75 and returns about 0.84. The two limits must differ, or the division fails.
 */
const step = (from: number, to: number, value: number) => {
  const part = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return part * part * (3 - 2 * part);
};
const mix = (from: number, to: number, part: number) => from + (to - from) * part;

/** Deterministic directions, spread evenly over a sphere. */
const directions = (count: number) =>
  Array.from({ length: count }, (_, i) => {
    // Heights are taken at the middle of equal bands, so no ball sits exactly on a pole: for 26
    // balls, z runs from about 0.96 to -0.96. Each ball is turned about 137.5 degrees from the
    // last, which keeps neighbours from lining up.
    const z = 1 - (2 * (i + 0.5)) / count;
    const angle = i * 2.399963;
    const flat = Math.sqrt(1 - z * z);
    /** Pseudo-random number between 0 and 1 for this ball. */
    const luck = (Math.sin(i * 78.233) * 43758.5453) % 1;
    return { x: Math.cos(angle) * flat, y: Math.sin(angle) * flat, z, luck: Math.abs(luck) };
  });

/** Colours from white heat over yellow and orange to a dark, violet red. */
const heatColors: readonly (readonly [number, number, number])[] = [
  [0.3, 0.12, 0.2],
  [0.78, 0.13, 0.12],
  [1, 0.42, 0.1],
  [1, 0.82, 0.32],
  [1, 1, 0.94],
];

function heatColor(heat: number): Paint {
  // The cap below 1 keeps the index at 3 or less, so there is always a next colour. Heat 0.5 gives
  // place 2, the plain orange.
  const place = Math.min(0.9999, Math.max(0, heat)) * (heatColors.length - 1);
  const from = heatColors[Math.floor(place)]!;
  const to = heatColors[Math.floor(place) + 1]!;
  const part = step(0.15, 0.85, place % 1);
  return [mix(from[0], to[0], part), mix(from[1], to[1], part), mix(from[2], to[2], part), 1];
}

/** Nine frames of a fireball: a white core grows, breaks up and leaves a torn ring. */
function paintFire(frame: number) {
  const age = frame / 8;
  const spread = mix(0.12, 0.68, 1 - (1 - age) ** 2);
  const puffs = directions(26).flatMap(({ x, y, z, luck }): Puff[] => {
    // The middle disappears first, which leaves a ring.
    const middle = 1 - Math.hypot(x, y);
    // At age 1 with `luck` 0, a ball at the rim (`middle` 0) is about a third burnt, while one in
    // the centre (`middle` 1) is almost gone.
    const burnt = step(0.55, 1.7, age + middle * 0.6 + luck * 0.35);
    const radius = mix(0.17, 0.25, luck) * (1 - burnt);
    const distance = spread * mix(0.85, 1.05, luck);
    // Tiny balls must be left out, not just shrunk: even with radius 0 a ball would add to the
    // blended surface and show as a speck.
    return radius < 0.03 ? [] : [{ x: x * distance, y: y * distance, z: z * distance, radius }];
  });
  // Base heat falls from 1.12 to 0.32 over the nine frames; light above 0.72 makes a spot hotter,
  // light below it cooler.
  return paintPuffs(puffs, (light) => heatColor(1.12 - age * 0.8 + (light - 0.72) * 0.8));
}

/** Four frames of a cloud that disperses; pale, because the effect tints it. */
function paintSmoke(frame: number) {
  const age = frame / 3;
  const puffs = directions(16).map(({ x, y, z, luck }): Puff => {
    const distance = mix(0.4, 0.62, age);
    return {
      x: x * distance,
      y: y * distance,
      z: z * distance,
      radius: mix(0.26, 0.22, luck) - age * luck * 0.1,
    };
  });
  return paintPuffs(puffs, (light) => {
    const brightness = mix(0.55, 1, step(0.1, 0.95, light));
    return [brightness, brightness * 0.97, mix(brightness, 1, 0.08), 1];
  });
}

const light = (x: number, y: number): Paint => {
  const distance = Math.hypot(x, y);
  // The weights add up to 1 in the centre, and both terms reach 0 at distance 1, so the glow ends
  // before the corners of the cell.
  return [1, 1, 1, 0.65 * step(1, 0, distance) ** 2 + 0.35 * step(0.4, 0, distance)];
};

const spark = (x: number, y: number): Paint => {
  // Positive only where the two roots add up to less than 1: 0.5 at (0.25, 0) but 0 at (0.25,
  // 0.25). This makes four thin spikes along the axes.
  const rays = Math.max(0, 1 - Math.abs(x) ** 0.5 - Math.abs(y) ** 0.5);
  return [
    1,
    1,
    1,
    Math.min(1, step(0.6, 0.25, Math.hypot(x, y)) + 0.4 * step(1, 0.3, Math.hypot(x, y)) + rays * 3) *
      step(1, 0.8, Math.hypot(x, y)),
  ];
};

/**
 * `pictures.ts` stores these under the same keys in the explosion document. The number of cells
 * must fill whole rows, and the frame lists must end at 8 and 3, by which `paintFire` and
 * `paintSmoke` divide to reach age 1.
 */
export const explosionPictures: Record<'glow' | 'spark' | 'smoke' | 'fire', Picture> = {
  glow: { width: cellSize, height: cellSize, columns: 1, cells: [light] },
  spark: { width: 64, height: 64, columns: 1, cells: [spark] },
  smoke: {
    width: cellSize,
    height: cellSize,
    columns: 2,
    cells: [0, 1, 2, 3].map(paintSmoke),
  },
  fire: {
    width: cellSize,
    height: cellSize,
    columns: 3,
    cells: [0, 1, 2, 3, 4, 5, 6, 7, 8].map(paintFire),
  },
};

/** Uneven rays around a hot centre. */
const star = (x: number, y: number): Paint => {
  const angle = Math.atan2(y, x);
  const distance = Math.hypot(x, y);
  // The first factor has eight peaks around the circle; the second scales them unevenly, between
  // 0.5 and 1.
  const ray = Math.abs(Math.cos(angle * 4)) ** 3 * (0.75 + 0.25 * Math.cos(angle * 3 + 1));
  const edge = mix(0.36, 0.94, ray);
  return [1, 1, 1, step(edge, edge * 0.4, distance)];
};

/** A tongue of flame from the left edge to the right. */
const jet = (x: number, y: number): Paint => {
  const along = (x + 1) / 2;
  // The flame opens quickly in the first tenth and narrows to nothing at the right; even with the
  // lobes it stays inside the top and bottom edges.
  const half = 0.8 * Math.min(1, along * 6 + 0.35) ** 0.7 * (1 - along) ** 0.75;
  const lobes = 1 + 0.16 * Math.sin(along * 17);
  return [1, 1, 1, step(half * lobes, half * 0.25, Math.abs(y)) * step(1, 0.5, along)];
};

export const muzzlePictures: Record<'texture-0' | 'texture-1', Picture> = {
  'texture-0': { width: cellSize, height: cellSize, columns: 1, cells: [star] },
  'texture-1': { width: cellSize, height: 64, columns: 1, cells: [jet] },
};
