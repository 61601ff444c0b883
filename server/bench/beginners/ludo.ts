/*
 * Rolls when a roll is due, else plays the move with the highest worth.
 */
import { getLudoMoves, type LudoMove } from '#rules/ludo/ludo.ts';
import type { State } from '../../games/ludo/ludo.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

/** Captures where he can, else moves his foremost token. */
export const ludoBeginner: SelfPlayer<State> = {
  decide(state, userId) {
    if (state.phase === 'rolling') return { type: 'ludo:roll' };
    // A capture from 3 is worth 103 and beats a plain move from 40.
    const worthOf = ({ captures, from }: LudoMove) => 100 * captures.length + from;
    // Without a legal move the list is empty and he returns null.
    const [best] = getLudoMoves(state, userId, state.diceValue).sort((a, b) => worthOf(b) - worthOf(a));
    return best ? { type: 'ludo:move', payload: { tokenIndex: best.tokenIndex } } : null;
  },
  pauseMs: ({ phase }) => (phase === 'rolling' ? 1000 : 2000),
};
