import type { LudoPoint } from './geometry.ts';

/** Moves the middle of an element of the board to a point; `--unit` is one of the board's units. */
export const placeAt = ({ x, y }: LudoPoint) => ({
  transform: `translate(-50%, -50%) translate(calc(${x} * var(--unit)), calc(${y} * var(--unit)))`,
});
