/** The sheet of the burst behind a goal: its cells lie row by row. */
export const goalExplosionSpriteConfig = {
  /** Pixels. */
  frameSize: 320,
  frameCount: 10,
  /** Frames a second. */
  frameRate: 28,
  /** Width of the burst, in widths of the goal. */
  goalWidthRatio: 1.35,
};
