/** Sprite sheet of the burst behind a goal, with its cells in row-major order. */
export const goalExplosionSpriteConfig = {
  /** Width and height of a cell in pixels. */
  frameSize: 320,
  frameCount: 10,
  /** Frames a second. */
  frameRate: 28,
  /** Width of the burst as a multiple of the goal's width. */
  goalWidthRatio: 1.35,
};
