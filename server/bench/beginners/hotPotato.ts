import type { State } from '../../games/hot-potato/hotPotato.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

/** Throws a second after he got the bomb. */
export const hotPotatoBeginner: SelfPlayer<State> = {
  decide: () => ({ type: 'hot_potato:throw' }),
  pauseMs: () => 1000,
};
