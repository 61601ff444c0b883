/**
 * Turns linear progress into eased progress by curve name, after clamping it to 0..1.
 */
const easings = {
  inOutSine: (t: number) => -(Math.cos(Math.PI * t) - 1) / 2,
  inOutCubic: (t: number) => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2),
  inOutQuint: (t: number) => (t < 0.5 ? 16 * t ** 5 : 1 - (2 - 2 * t) ** 5 / 2),
  inOutExpo: (t: number) => {
    // The formula alone misses the ends slightly: at 0 it gives 2 ** -10 / 2, about 0.0005.
    if (t === 0 || t === 1) return t;
    return t < 0.5 ? 2 ** (20 * t - 10) / 2 : (2 - 2 ** (10 - 20 * t)) / 2;
  },
  outBack: (t: number) => 1 + 2.70158 * (t - 1) ** 3 + 1.70158 * (t - 1) ** 2,
};

export type Easing = keyof typeof easings;

export const applyEasing = (name: Easing, t: number) => easings[name](Math.min(1, Math.max(0, t)));
