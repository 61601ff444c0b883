import type { LudoPoint } from './geometry.ts';

/** Centres an element of the board on a point; `--unit` is the length of a board unit. */
export const placeAt = ({ x, y }: LudoPoint) => ({
  transform: `translate(-50%, -50%) translate(calc(${x} * var(--unit)), calc(${y} * var(--unit)))`,
});
