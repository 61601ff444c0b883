/*
 * Builds the timeline of a one-shot explosion as JSON text while the module loads. `layer` expands
 * compact key rows into full frames, and each row of `sparks` becomes one more layer with the same
 * timing but its own path. The order of the layers counts, since `EffectClipRenderer` gives later
 * ones a higher `order`. Each layer ends at opacity 0, the smoke last, at 1600 ms like
 * `durationMs`.
 */
import { explosionPictures } from './effectPictures.generated.ts';

/**
 * `ms` counts from the start of the effect, not from the key before.
 */
type Key = [ms: number, x: number, y: number, size: number, opacity: number];

/**
 * `cells` is used for columns and rows alike: 2 for the smoke means four cells, 3 for the fireball
 * nine.
 */
const layer = (name: string, image: string, cells: number, color: string, blend: string, keys: Key[]) => ({
  name,
  image,
  columns: cells,
  rows: cells,
  color,
  blend,
  frames: keys.map(([ms, x, y, size, opacity]) => ({ ms, x, y, z: 0, size, opacity, rotation: 0 })),
});

/** Position of each spark at its brightest, and at its end. */
const sparks: [x: number, y: number, endX: number, endY: number][] = [
  [0.72, 0, 1, -0.2],
  [-0.53064, 0.486, -0.737, 0.475],
  [0.06264, -0.71712, 0.087, -1.196],
  [0.43776, 0.57168, 0.608, 0.594],
  [-0.7092, -0.12528, -0.985, -0.374],
  [0.60768, -0.38664, 0.844, -0.737],
  [-0.1872, 0.69552, -0.26, 0.766],
  [-0.33192, -0.63936, -0.461, -1.088],
];

/** Explosion at the end of a hot potato match, as a file of the effect editor. */
export const bombExplosionEffectJson = JSON.stringify({
  format: 'nuvaro.effect.v1',
  id: 'bomb-explosion',
  name: 'انفجار بمب',
  game: 'hot_potato',
  trigger: 'Bomb explodes at the eliminated seat, world height 1.15.',
  durationMs: 1600,
  images: explosionPictures,
  layers: [
    layer('Glow', 'glow', 1, '#ffb83e', 'add', [
      [0, 0, 0, 0.3, 1],
      [90, 0, 0, 2.6, 1],
      [380, 0, 0, 2, 0],
    ]),
    layer('Smoke', 'smoke', 2, '#806960', 'normal', [
      [180, 0, 0, 0.5, 0.45],
      [600, 0, 0.35, 1.4, 0.7],
      [1600, 0, 0.8, 2, 0],
    ]),
    layer('Fireball', 'fire', 3, '#ffcf82', 'normal', [
      [0, 0, 0, 0.35, 1],
      [140, 0, 0, 1.55, 1],
      [620, 0, 0.25, 1.7, 0],
    ]),
    ...sparks.map(([x, y, endX, endY], i) =>
      layer(`Spark ${i + 1}`, 'spark', 1, '#ffba36', 'add', [
        [30, 0, 0, 0.09, 1],
        [230, x, y, 0.12, 1],
        [530, endX, endY, 0.04, 0],
      ]),
    ),
  ],
});
