/*
 * Runs a match of hokm on the server, using the card rules in `#rules/hokm`. `create` deals four
 * cards to the hakem, `begin` starts the clock, and the choice of trump, made by the player or by
 * `onDue`, deals the rest. From then on `apply` and `onDue` both go through `play`, which returns
 * a new state and leaves the old one as it was. Hands, deck and completed tricks exist only in the
 * server state, and `view` cuts them out for each viewer. A match counts as ended once
 * `finishedAt` is set.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import {
  createHokmDeck,
  getPlayableHokmCards,
  type HokmCard,
  type HokmSuit,
  type HokmTrickPlay,
  hokmSuits,
  isHokmCardPlayable,
} from '#rules/hokm/cards.ts';
import { finishHokm, type HokmState, predictHokmPlay } from '#rules/hokm/hokm.ts';
import { shuffle } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import { duel, isoTime, plainPlayer, postponeTime, refuseOutOfTurn } from '../turns.ts';
import { chooseHokmCard, chooseHokmTrump, hokmStrength } from './bot.ts';

const handSize = 13;
/** Number of cards the hakem has when choosing the trump. */
const firstCards = 4;
/** Time to show the last trick and the winners before the result. */
const endingMs = 3000;
/** Duration of a completed trick's animation, which bots wait for. */
const gatheringMs = 1000;

/** `myHand` is empty here and filled for each player by `view`, which removes the fields below. */
export interface HokmServerState extends HokmState {
  /**
   * The real cards of each player. `handCount` in `players` is the public number and has to be
   * kept in step.
   */
  hands: Record<UserId, HokmCard[]>;
  deck: HokmCard[];
  /** Completed tricks, oldest first. */
  tricks: HokmTrickPlay[][];
  /** ISO time. */
  finishedAt: string | null;
}

/**
 * Checks neither the phase nor the player; the callers do. The turn stays with the hakem, who
 * therefore also leads the first trick.
 */
function chooseTrump(state: HokmServerState, trumpSuit: HokmSuit, now: number): HokmServerState {
  // `splice` below takes cards out of this array, so it must be a copy or the old state would
  // change.
  const deck = [...state.deck];
  const hands = Object.fromEntries(
    state.players.map(({ id }) => {
      const held = state.hands[id] ?? [];
      // Fills each hand up to 13: nine more for the hakem and 13 for each of the others. With four
      // players that uses up the 48 cards left.
      return [id, [...held, ...deck.splice(0, handSize - held.length)]];
    }),
  );
  return {
    ...state,
    phase: 'playing',
    trumpSuit,
    hands,
    deck,
    deckCount: deck.length,
    players: state.players.map((player) => ({ ...player, handCount: handSize })),
    turnStartedAt: isoTime(now),
  };
}

function play(state: HokmServerState, userId: UserId, cardId: string, now: number): HokmServerState {
  const hand = state.hands[userId] ?? [];
  const card = hand.find((held) => cardKey(held) === cardId);
  if (!card) throw new Refusal('Selected card is not in your hand');
  if (!isHokmCardPlayable(hand, state.currentTrick, card)) {
    throw new Refusal('You must follow the led suit if possible');
  }
  // The shared rule works on `myHand`, which is empty on the server. The player's hand is lent to
  // it here, and what remains is put back into `hands` below.
  const after = predictHokmPlay({ ...state, myHand: hand }, userId, cardId, isoTime(now));
  if (!after) throw new Refusal('Invalid game action');
  // Built from the state before the move, because the table is already empty in `after` when this
  // card completes the trick.
  const trick = [...state.currentTrick, { userId, card }];
  return {
    ...after,
    myHand: [],
    hands: { ...state.hands, [userId]: after.myHand },
    tricks: after.currentTrick.length === 0 ? [...state.tricks, trick] : state.tricks,
    finishedAt: after.status === 'finished' ? isoTime(now) : null,
  };
}

const suitShape = z.object({ suit: z.enum(hokmSuits) });
/**
 * Any string passes here; `play` refuses an id that is not in the hand.
 */
const cardShape = z.object({ cardId: z.string() });

export const hokm: GameModule<HokmServerState> = {
  // Teams follow from whether the seat number is even, so two players must sit on even seats: 0
  // and 2 are red, 1 and 3 blue.
  acceptsSeats: (seats) => seats.filter((seat) => seat % 2 === 0).length === 2,
  create({ ownerId, players, random }) {
    // The shuffle and the choice of the hakem draw from the same source. Swapping them would give
    // another match for the same seed.
    const deck = shuffle(createHokmDeck(), random);
    const hakem = players[Math.floor(random() * players.length)];
    if (!hakem) throw new Error('Hokm needs players');
    const themeOf = ({ items }: (typeof players)[number]) => items.cards ?? null;
    // Puts the owner first and keeps the order of the others, so the owner's card theme wins, then
    // that of the first player who has one.
    const byOwner = [...players].sort((a, b) => Number(b.id === ownerId) - Number(a.id === ownerId));
    return {
      game: 'hokm_pasoor',
      status: 'playing',
      phase: 'choosing_trump',
      players: players.map((player) => ({
        ...plainPlayer(player),
        team: player.seatIndex % 2 === 0 ? 'red' : 'blue',
        seatIndex: player.seatIndex,
        handCount: player === hakem ? firstCards : 0,
      })),
      myHand: [],
      currentTrick: [],
      lastPlay: null,
      trumpSuit: null,
      hakemUserId: hakem.id,
      currentTurnUserId: hakem.id,
      turnStartedAt: null,
      turnDurationSeconds: gameCatalogue.hokm_pasoor.turn.durationSeconds ?? 0,
      tricksWonByTeam: { red: 0, blue: 0 },
      trickLeaderUserId: null,
      matchWinnerTeam: null,
      matchWinnerUserId: null,
      score: {},
      endedBy: null,
      hands: Object.fromEntries(
        players.map((player) => [player.id, player === hakem ? deck.slice(0, firstCards) : []]),
      ),
      deck: deck.slice(firstCards),
      deckCount: deck.length - firstCards,
      cardThemeItemId: byOwner.map(themeOf).find((item) => item !== null) ?? null,
      tricks: [],
      finishedAt: null,
    };
  },
  begin: (state, startsAt) => ({ ...state, turnStartedAt: isoTime(startsAt) }),
  apply(state, userId, { payload, type }, { now }) {
    if (type === 'hokm_pasoor:choose_trump') {
      const choice = suitShape.safeParse(payload).data;
      if (!choice) throw new Refusal('Invalid game action');
      // The phase is checked before the player, so a late choice gets the same answer whoever
      // sends it.
      if (state.phase !== 'choosing_trump') throw new Refusal('Trump has already been chosen');
      if (state.hakemUserId !== userId) throw new Refusal('Only the hakem can choose trump');
      return chooseTrump(state, choice.suit, now);
    }
    const choice = cardShape.safeParse(payload).data;
    if (type !== 'hokm_pasoor:play' || !choice) throw new Refusal('Invalid game action');
    if (state.phase !== 'playing') throw new Refusal('The match is not in the playing phase');
    refuseOutOfTurn(state, userId);
    return play(state, userId, choice.cardId, now);
  },
  dueAt: duel.dueAt,
  onDue(state, { now }) {
    const userId = state.currentTurnUserId ?? '';
    const hand = state.hands[userId] ?? [];
    if (state.phase === 'choosing_trump') return chooseTrump(state, chooseHokmTrump(hand), now);
    // Trumps count 20 more, so a player who runs out of time loses a trump only if nothing else
    // may be played.
    const strengthOf = (card: HokmCard) => hokmStrength(card, state.trumpSuit);
    const [lowest] = getPlayableHokmCards(hand, state.currentTrick).sort(
      (a, b) => strengthOf(a) - strengthOf(b),
    );
    return lowest ? play(state, userId, cardKey(lowest), now) : state;
  },
  // Without `finishedAt`, `ending` would go on returning null for a match that is out of time.
  onTimeLimit: (state, { now }) => ({ ...finishHokm(state, 'time_limit'), finishedAt: isoTime(now) }),
  /** A bot takes over the seat. */
  leave: (state) => state,
  // `finishedAt` has to move too, as the time for showing the winners is counted from it.
  postpone: (state, ms) => ({ ...duel.postpone(state, ms), finishedAt: postponeTime(state.finishedAt, ms) }),
  // Whatever is not named here goes to each viewer, so a new secret field must be added to this
  // list. A viewer without a seat gets an empty hand.
  view({ deck, finishedAt, hands, tricks, ...seen }, viewerId): HokmState {
    return { ...seen, myHand: hands[viewerId] ?? [] };
  },
  ending({ finishedAt, matchWinnerTeam, players }) {
    if (!finishedAt) return null;
    const idsOf = (hasWon: boolean) =>
      players.filter(({ team }) => (team === matchWinnerTeam) === hasWon).map(({ id }) => id);
    return { winners: idsOf(true), losers: idsOf(false), shownUntil: Date.parse(finishedAt) + endingMs };
  },
  botTurn(state, userId) {
    const turnStartsAt = duel.botTurn(state, userId);
    // A last play with an empty table means that a trick has just been completed. Before the first
    // card `lastPlay` is still null, so nothing is waited for.
    const isGathering = state.lastPlay !== null && state.currentTrick.length === 0;
    // Null, for a player whom no bot has to move, is passed on. Otherwise a turn from 5000 starts
    // at 6000 after a completed trick.
    return turnStartsAt && turnStartsAt + (isGathering ? gatheringMs : 0);
  },
  botMove(state, userId, difficulty, random) {
    if (state.phase === 'choosing_trump') {
      return {
        type: 'hokm_pasoor:choose_trump',
        payload: { suit: chooseHokmTrump(state.hands[userId] ?? []) },
      };
    }
    const card = chooseHokmCard(state, userId, difficulty, random);
    return card && { type: 'hokm_pasoor:play', payload: { cardId: cardKey(card) } };
  },
};
