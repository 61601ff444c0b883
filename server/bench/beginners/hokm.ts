/*
 * Plays a simple hand of hokm: the playable cards are sorted by strength, and a trial of the
 * strongest decides between the two ends of that list.
 */
import { findWinningPlay, getPlayableHokmCards, type HokmCard } from '#rules/hokm/cards.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { hokmStrength } from '../../games/hokm/bot.ts';
import { type HokmServerState, hokm } from '../../games/hokm/hokm.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

/** Plays his highest card while it wins the trick, else his lowest one. Does not care who holds the trick. */
export const hokmBeginner: SelfPlayer<HokmServerState> = {
  decide(state, userId, random) {
    const { currentTrick, hands, trumpSuit } = state;
    // Until a trump suit is set, strengths cannot be compared, so the easy bot moves.
    if (!trumpSuit) return hokm.botMove(state, userId, 'easy', random);
    const strengthOf = (card: HokmCard) => hokmStrength(card, trumpSuit);
    const cards = getPlayableHokmCards(hands[userId] ?? [], currentTrick).sort(
      (a, b) => strengthOf(b) - strengthOf(a),
    );
    const [highest] = cards;
    if (!highest) return null;
    // Adds his card to the trick as a trial; the state's own trick stays unchanged.
    const wins = findWinningPlay([...currentTrick, { userId, card: highest }], trumpSuit)?.card === highest;
    return {
      type: 'hokm_pasoor:play',
      payload: { cardId: cardKey(wins ? highest : (cards.at(-1) ?? highest)) },
    };
  },
  pauseMs: () => 3000,
};
