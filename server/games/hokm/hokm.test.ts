/*
 * Tests the hokm module by calling its methods directly, without rooms or sockets. Whole matches
 * from `selfPlay.ts` check what must hold in each state, while single rules are checked on a fresh
 * deal, partly overwritten with the hands and tricks a case needs. The last part fixes the card
 * that the hard bot chooses in small positions and then measures how often it wins.
 */
import { describe, expect, test } from 'vitest';
import { type HokmCard, type HokmTrickPlay, hokmRanks, hokmSuits } from '#rules/hokm/cards.ts';
import { createRandom } from '#rules/random.ts';
import { type HokmServerState, hokm } from './hokm.ts';
import { beginHokm, countCards, findDisagreements, measureWins, playAction, playHokm } from './selfPlay.ts';

/**
 * The time is fixed so that results derived from it can be compared exactly, such as the end of
 * the final display at 5000 + 3000.
 */
const moment = { now: 5000, random: createRandom(1) };

/** "10h" is the ten of hearts. */
const cards = (text: string): HokmCard[] =>
  text.split(' ').flatMap((name) => {
    // The first letter is enough, as no two suits share one. The rank is what precedes the last
    // character, so "10h" gives "10". A name that fits no card is dropped without an error and
    // leaves the hand shorter.
    const suit = hokmSuits.find((suit) => suit[0] === name.at(-1));
    const rank = hokmRanks.find((rank) => rank === name.slice(0, -1));
    return suit && rank ? [{ rank, suit }] : [];
  });

test('matches end, keep their 52 cards, and refuse what the phones refuse', () => {
  for (let seed = 0; seed < 25; seed += 1) {
    playHokm(seed, { red: 'any', blue: 'any' }, (state) => {
      expect(countCards(state)).toBe(52);
      expect(findDisagreements(state)).toEqual([]);
    });
  }
});

test('the hakem alone chooses, once, from four cards; then everybody has thirteen', () => {
  const state = beginHokm(createRandom(7));
  const { hakemUserId } = state;
  const other = state.players.find(({ id }) => id !== hakemUserId)?.id ?? '';
  const choose = (from: HokmServerState, userId: string, suit: string) =>
    hokm.apply(from, userId, { type: 'hokm_pasoor:choose_trump', payload: { suit } }, moment);
  // The public count and the real hand are compared together, because the module stores them
  // separately and must change both.
  expect(state.players.map(({ id, handCount }) => [handCount, state.hands[id]?.length])).toEqual(
    state.players.map(({ id }) => (id === hakemUserId ? [4, 4] : [0, 0])),
  );
  expect(() => choose(state, other, 'clubs')).toThrow('Only the hakem can choose trump');
  expect(() => choose(state, hakemUserId, 'stars')).toThrow('Invalid game action');
  // The action itself is well formed, so it gets past the check of its payload and is refused for
  // the phase.
  expect(() => hokm.apply(state, hakemUserId, playAction('A_clubs'), moment)).toThrow(
    'The match is not in the playing phase',
  );
  const dealt = choose(state, hakemUserId, 'clubs');
  expect(dealt).toMatchObject({ phase: 'playing', trumpSuit: 'clubs', currentTurnUserId: hakemUserId });
  expect(Object.values(dealt.hands).map((hand) => hand.length)).toEqual([13, 13, 13, 13]);
  // The four cards that the hakem chose from must still be in the full hand; the deal only adds
  // nine.
  expect(dealt.hands[hakemUserId]).toEqual(expect.arrayContaining(state.hands[hakemUserId] ?? []));
  expect(() => choose(dealt, hakemUserId, 'hearts')).toThrow('Trump has already been chosen');
});

test('a turn that runs out is played, and a match out of time goes to the team with more tricks', () => {
  const begun = beginHokm(createRandom(3));
  const dealt = hokm.onDue(begun, moment);
  expect(dealt.phase).toBe('playing');
  const leader = dealt.currentTurnUserId ?? '';
  // The trick is empty, so any of the three may be played. The two of spades is a trump and counts
  // 20 more, which leaves the three of clubs as the weakest.
  const hands = { ...dealt.hands, [leader]: cards('9h 2s 3c') };
  expect(hokm.onDue({ ...dealt, trumpSuit: 'spades', hands }, moment).lastPlay?.card).toEqual(cards('3c')[0]);

  const ended = hokm.onTimeLimit({ ...dealt, tricksWonByTeam: { red: 2, blue: 4 } }, moment);
  expect(hokm.ending(ended)).toEqual({
    winners: ['bob', 'dan'],
    losers: ['ann', 'cem'],
    // The last trick and the winners are shown before the lobby.
    shownUntil: moment.now + 3000,
  });
});

describe('the best bot', () => {
  /** Ann has these cards; cem is her partner, hearts are the trump. */
  function decide(hand: string, trick: [userId: string, card: string][], tricks: string[] = []): string {
    const played = (plays: [string, string][]): HokmTrickPlay[] =>
      plays.flatMap(([userId, name]) => cards(name).map((card) => ({ userId, card })));
    // The other hands can stay empty, because the bot reads only its own hand and the cards
    // played. In `tricks` the cards of a string belong to ann, bob, cem and dan in this order.
    const state: HokmServerState = {
      ...beginHokm(createRandom(1)),
      phase: 'playing',
      trumpSuit: 'hearts',
      currentTurnUserId: 'ann',
      hands: { ann: cards(hand), bob: [], cem: [], dan: [] },
      currentTrick: played(trick),
      tricks: tricks.map((names) =>
        played(names.split(' ').map((name, index) => [['ann', 'bob', 'cem', 'dan'][index] ?? '', name])),
      ),
    };
    // A hard bot has a carelessness of 0, so the seed has no influence on its card.
    const action = hokm.botMove(state, 'ann', 'hard', createRandom(1));
    return JSON.stringify(action?.payload);
  }

  // In the last case cem put a club on ann's diamond and so has no diamonds left, but may hold
  // hearts. Neither opponent has shown a missing suit, so ann leads the four of diamonds for him
  // to trump.
  test.each<[string, string, [string, string][], string[], string]>([
    ['leads an ace', '4c As 9s 3h', [], [], 'A_spades'],
    ['leads a king after the ace', '4c Ks 9s 3h', [], ['2s 3s As 4s'], 'K_spades'],
    [
      'wins as the last one with the lowest card that does',
      'Ac Qc 3c',
      [
        ['bob', '9c'],
        ['cem', '2c'],
        ['dan', '10c'],
      ],
      [],
      'Q_clubs',
    ],
    [
      'leaves the partner his trick',
      'Ac Qc 3c',
      [
        ['bob', '9c'],
        ['cem', 'Kc'],
        ['dan', '10c'],
      ],
      [],
      '3_clubs',
    ],
    [
      'does not trump over the partner',
      '4h Ah 5s',
      [
        ['bob', '9c'],
        ['cem', '3h'],
        ['dan', '10c'],
      ],
      [],
      '5_spades',
    ],
    [
      'trumps low',
      '4h Ah 5s',
      [
        ['bob', '9c'],
        ['cem', '3c'],
        ['dan', '10c'],
      ],
      [],
      '4_hearts',
    ],
    [
      'keeps the trump that would not win',
      '4h 5s',
      [
        ['bob', '9c'],
        ['cem', '3c'],
        ['dan', '8h'],
      ],
      [],
      '5_spades',
    ],
    ['leaves the second hand low', 'Qc 3c', [['dan', '9c']], [], '3_clubs'],
    ['lets the partner trump', '4d 6s 9s', [], ['Ad Kd 5c 2d'], '4_diamonds'],
  ])('%s', (_habit, hand, trick, tricks, cardId) => {
    expect(decide(hand, trick, tricks)).toBe(JSON.stringify({ cardId }));
  });

  test('wins most matches against players of any allowed card, and more than an easy one does', () => {
    // Equal teams would each win about half. The lead over an easy bot is small, so it is measured
    // over more matches.
    expect(measureWins(200, 'hard', 'any')).toBeGreaterThan(0.7);
    expect(measureWins(400, 'hard', 'easy')).toBeGreaterThan(0.53);
  });
});
