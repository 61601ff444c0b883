import type { UserId } from '../records/ids.ts';
import { cardKey } from '../sharedRules.ts';

/** In the order of the card atlases. */
export const hokmSuits = ['clubs', 'diamonds', 'hearts', 'spades'] as const;
export const hokmRanks = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'] as const;
export type HokmSuit = (typeof hokmSuits)[number];
export type HokmRank = (typeof hokmRanks)[number];

export interface HokmCard {
  rank: HokmRank;
  suit: HokmSuit;
}

/** As in "10_hearts". Cards are compared by it. */
export type HokmCardId = string;

export type HokmTeam = 'red' | 'blue';

export interface HokmTrickPlay {
  userId: UserId;
  card: HokmCard;
}

/** The higher card of a suit is the stronger one. */
export const hokmRankValues: Record<HokmRank, number> = {
  2: 2,
  3: 3,
  4: 4,
  5: 5,
  6: 6,
  7: 7,
  8: 8,
  9: 9,
  10: 10,
  J: 11,
  Q: 12,
  K: 13,
  A: 14,
};

/** From left to right in a hand. */
export const hokmSuitOrder: Record<HokmSuit, number> = { spades: 0, hearts: 1, diamonds: 2, clubs: 3 };

export const createHokmDeck = (): HokmCard[] =>
  hokmSuits.flatMap((suit) => hokmRanks.map((rank) => ({ rank, suit })));

/** Strongest cards first in each suit. */
export const sortHokmHand = (hand: readonly HokmCard[]): HokmCard[] =>
  [...hand].sort(
    (a, b) =>
      hokmSuitOrder[a.suit] - hokmSuitOrder[b.suit] || hokmRankValues[b.rank] - hokmRankValues[a.rank],
  );

export const getLedSuit = (trick: readonly HokmTrickPlay[]): HokmSuit | null => trick[0]?.card.suit ?? null;

/** The led suit must be followed; without it any card may be played. */
export function getPlayableHokmCards(hand: readonly HokmCard[], trick: readonly HokmTrickPlay[]): HokmCard[] {
  const following = hand.filter(({ suit }) => suit === getLedSuit(trick));
  return following.length > 0 ? following : [...hand];
}

export const isHokmCardPlayable = (
  hand: readonly HokmCard[],
  trick: readonly HokmTrickPlay[],
  card: HokmCard,
): boolean => getPlayableHokmCards(hand, trick).some((playable) => cardKey(playable) === cardKey(card));

/** The play that wins a trick, or would if it ended now. */
export function findWinningPlay(plays: readonly HokmTrickPlay[], trumpSuit: HokmSuit): HokmTrickPlay | null {
  const trumps = plays.filter(({ card }) => card.suit === trumpSuit);
  const candidates = trumps.length > 0 ? trumps : plays.filter(({ card }) => card.suit === getLedSuit(plays));
  return candidates.reduce<HokmTrickPlay | null>(
    (best, play) => (best && hokmRankValues[best.card.rank] >= hokmRankValues[play.card.rank] ? best : play),
    null,
  );
}

export function resolveHokmTrick(
  plays: readonly HokmTrickPlay[],
  trumpSuit: HokmSuit,
  teamByUserId: ReadonlyMap<UserId, HokmTeam>,
): { winnerUserId: UserId; winnerTeam: HokmTeam } {
  const winner = findWinningPlay(plays, trumpSuit);
  if (!winner) throw new Error('Cannot resolve an empty trick');
  const winnerTeam = teamByUserId.get(winner.userId);
  if (!winnerTeam) throw new Error('The winner of the trick has no team');
  return { winnerUserId: winner.userId, winnerTeam };
}
