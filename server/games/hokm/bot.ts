import {
  createHokmDeck,
  findWinningPlay,
  getLedSuit,
  getPlayableHokmCards,
  type HokmCard,
  type HokmSuit,
  type HokmTrickPlay,
  hokmRankValues,
  hokmSuits,
} from '#rules/hokm/cards.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { cardKey } from '#rules/sharedRules.ts';
import type { HokmServerState } from './hokm.ts';

/** `carelessness` is the probability of a random card; `remembers` lets the bot use completed tricks. */
const skills: Record<BotDifficulty, { carelessness: number; remembers: boolean }> = {
  easy: { carelessness: 0.3, remembers: false },
  medium: { carelessness: 0.08, remembers: false },
  hard: { carelessness: 0, remembers: true },
};

const rankOf = ({ rank }: HokmCard) => hokmRankValues[rank];

/** Every trump is stronger than any other card. */
export const hokmStrength = (card: HokmCard, trumpSuit: HokmSuit | null) =>
  rankOf(card) + (card.suit === trumpSuit ? 20 : 0);

/** What a bot may know: its own cards and the played ones. */
interface View {
  hand: HokmCard[];
  playable: HokmCard[];
  trick: HokmTrickPlay[];
  trump: HokmSuit;
  partnerId: UserId;
  opponentIds: UserId[];
  /** Cards that others may still hold. */
  unseen: HokmCard[];
  /** Suits that players have shown not to hold, as "uuid clubs". */
  voids: Set<string>;
  weakestOf(cards: HokmCard[]): HokmCard | null;
}

/** The suit with the most cards; of equally long suits the stronger one. */
export function chooseHokmTrump(hand: readonly HokmCard[]): HokmSuit {
  const worthOf = (suit: HokmSuit) =>
    hand.filter((card) => card.suit === suit).reduce((sum, card) => sum + 100 + rankOf(card), 0);
  return hokmSuits.reduce((best, suit) => (worthOf(suit) > worthOf(best) ? suit : best));
}

function look(state: HokmServerState, userId: UserId, remembers: boolean): View | null {
  const { currentTrick: trick, players, trumpSuit: trump } = state;
  const me = players.find(({ id }) => id === userId);
  const hand = state.hands[userId] ?? [];
  if (!me || !trump) return null;
  const tricks = remembers ? [...state.tricks, trick] : [trick];
  const seen = new Set([...hand, ...tricks.flat().map(({ card }) => card)].map(cardKey));
  const voids = tricks.flatMap((plays) =>
    plays
      .filter(({ card }) => card.suit !== getLedSuit(plays))
      .map((play) => `${play.userId} ${getLedSuit(plays)}`),
  );
  const strengthOf = (card: HokmCard) => hokmStrength(card, trump);
  return {
    hand,
    playable: getPlayableHokmCards(hand, trick),
    trick,
    trump,
    partnerId: players.find(({ id, team }) => team === me.team && id !== userId)?.id ?? '',
    opponentIds: players.filter(({ team }) => team !== me.team).map(({ id }) => id),
    unseen: createHokmDeck().filter((card) => !seen.has(cardKey(card))),
    voids: new Set(voids),
    weakestOf: (cards) => [...cards].sort((a, b) => strengthOf(a) - strengthOf(b))[0] ?? null,
  };
}

/** True if no other player can hold a higher card of this suit. */
const isMaster = ({ unseen }: View, card: HokmCard) =>
  !unseen.some((other) => other.suit === card.suit && rankOf(other) > rankOf(card));

const trumpsOut = ({ trump, unseen }: View) => unseen.filter(({ suit }) => suit === trump).length;

const canTrump = (view: View, userId: UserId, suit: HokmSuit) =>
  view.voids.has(`${userId} ${suit}`) && !view.voids.has(`${userId} ${view.trump}`) && trumpsOut(view) > 0;

const opponentsCanTrump = (view: View, suit: HokmSuit) =>
  view.opponentIds.some((id) => canTrump(view, id, suit));

function lead(view: View): HokmCard | null {
  const { hand, opponentIds, partnerId, trump, voids, weakestOf } = view;
  const suits = hokmSuits.map((suit) => hand.filter((card) => card.suit === suit));
  const trumps = hand.filter(({ suit }) => suit === trump);
  const sides = hand.filter(({ suit }) => suit !== trump);
  const masters = sides.filter((card) => isMaster(view, card) && !opponentsCanTrump(view, card.suit));

  // With enough trumps, lead them until the opponents have none left to beat high cards with.
  const opponentsHoldTrumps = trumpsOut(view) > 0 && opponentIds.some((id) => !voids.has(`${id} ${trump}`));
  const masterTrump = trumps.find((card) => isMaster(view, card));
  if (masterTrump && opponentsHoldTrumps && trumps.length >= Math.max(3, trumpsOut(view))) return masterTrump;
  // Prefer the shortest suit, as the others can follow it longest.
  const countOf = ({ suit }: HokmCard) => hand.filter((card) => card.suit === suit).length;
  const [master] = masters.sort((a, b) => countOf(a) - countOf(b));
  if (master) return master;

  const forPartner = sides.filter(
    ({ suit }) => canTrump(view, partnerId, suit) && !opponentsCanTrump(view, suit),
  );
  if (forPartner.length > 0) return weakestOf(forPartner);

  // Lead a low card of a short suit, to trump it soon, but not one with a king that the ace could beat.
  const quiet = suits
    .filter((cards) => cards[0] && cards[0].suit !== trump && !opponentsCanTrump(view, cards[0].suit))
    .filter((cards) => !cards.some((card) => rankOf(card) === 13))
    .sort((a, b) => a.length - b.length)[0];
  return weakestOf(quiet ?? (sides.length > 0 ? sides : hand));
}

/** The weakest card, if possible neither a trump nor the highest of its suit. */
function discard(view: View): HokmCard | null {
  const { playable, trump, weakestOf } = view;
  const sides = playable.filter(({ suit }) => suit !== trump);
  const spare = sides.filter((card) => !isMaster(view, card));
  return weakestOf([spare, sides, playable].find((cards) => cards.length > 0) ?? []);
}

function follow(view: View): HokmCard | null {
  const { opponentIds, partnerId, playable, trick, trump, weakestOf } = view;
  const led = getLedSuit(trick);
  const winning = findWinningPlay(trick, trump);
  if (!led || !winning) return null;
  const isLast = trick.length === 3;
  /** The opponent who plays after this bot. */
  const next = isLast ? undefined : opponentIds.find((id) => !trick.some(({ userId }) => userId === id));
  const isSafe = (card: HokmCard) => {
    if (isLast || !next) return true;
    if (card.suit === trump && led !== trump) return !canTrump(view, next, led) || isMaster(view, card);
    return isMaster(view, card) && !canTrump(view, next, led);
  };
  const beats = (card: HokmCard) => findWinningPlay([...trick, { userId: '', card }], trump)?.card === card;

  const winners = playable.filter(beats);
  const isPartners = winning.userId === partnerId;
  const hasTrumped = winning.card.suit === trump && led !== trump;
  if (winners.length === 0 || (isPartners && (hasTrumped || isSafe(winning.card)))) return discard(view);

  const cheapest = weakestOf(winners);
  if (isLast || !cheapest) return cheapest;
  if (cheapest.suit === trump && led !== trump) {
    // The partner's high card will probably win.
    return isPartners && rankOf(winning.card) >= 12 ? discard(view) : cheapest;
  }
  const safe = winners.filter(isSafe);
  if (safe.length > 0) return weakestOf(safe);
  // The second player leaves the trick to the partner; the third plays high against the last player.
  if (trick.length === 1) return discard(view);
  const best = winners.reduce((high, card) => (rankOf(card) > rankOf(high) ? card : high));
  return isPartners && rankOf(best) - rankOf(winning.card) < 2 ? discard(view) : best;
}

export function chooseHokmCard(
  state: HokmServerState,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): HokmCard | null {
  const { carelessness, remembers } = skills[difficulty];
  const view = look(state, userId, remembers);
  if (!view) return null;
  if (random() < carelessness) return view.playable[Math.floor(random() * view.playable.length)] ?? null;
  return view.trick.length === 0 ? lead(view) : follow(view);
}
