/** Slow at both ends; from 0 to 1. */
export const easeInOutCubic = (share: number) =>
  share < 0.5 ? 4 * share ** 3 : 1 - (2 - 2 * share) ** 3 / 2;
