/*
 * Tests the card rules and the prediction of a play at a table of four. Hands and tricks are
 * written as short text such as "9h Kh", which the helpers turn into cards, plays and a whole
 * state. Plays go by seat from ann to dan, so the length of a trick also decides who is on turn.
 */
import { describe, expect, test } from 'vitest';
import {
  getPlayableHokmCards,
  type HokmCard,
  type HokmSuit,
  type HokmTeam,
  hokmRanks,
  hokmSuits,
  resolveHokmTrick,
  sortHokmHand,
} from './cards.ts';
import { getHokmWinningTeam, getNextHokmPlayer, type HokmState, predictHokmPlay } from './hokm.ts';

/** "10h" is the ten of hearts. */
function card(text: string): HokmCard {
  // The last character is the suit and the rest the rank, so "10h" works too. A typing error
  // throws instead of leaving a card out.
  const suit = hokmSuits.find((name) => name[0] === text.at(-1));
  const rank = hokmRanks.find((name) => name === text.slice(0, -1));
  if (!suit || !rank) throw new Error(`No card ${text}`);
  return { rank, suit };
}
/**
 * Splitting an empty text gives one empty string; the filter drops it, so '' means no cards.
 */
const cards = (text: string) => text.split(' ').filter(Boolean).map(card);
const write = (hand: HokmCard[]) => hand.map(({ rank, suit }) => rank + suit[0]).join(' ');

const ids = ['ann', 'bob', 'cem', 'dan'];
/**
 * Even seats are red, odd ones blue: ann and cem play against bob and dan.
 */
const teams = new Map(ids.map((id, seat): [string, HokmTeam] => [id, seat % 2 ? 'blue' : 'red']));
const trickOf = (text: string) => cards(text).map((card, index) => ({ userId: ids[index] ?? '', card }));
const now = '2026-01-02T03:04:05.000Z';

/**
 * A trick of "9h" puts bob on turn, one of four cards nobody. Blue starts with six tricks, one
 * short of winning; `more` overrides any field.
 */
function createState(myHand: string, trick: string, more: Partial<HokmState> = {}): HokmState {
  return {
    game: 'hokm_pasoor',
    status: 'playing',
    phase: 'playing',
    players: ids.map((id, seatIndex) => ({
      id,
      userId: id,
      avatarUrl: null,
      team: teams.get(id) ?? 'red',
      seatIndex,
      handCount: 5,
    })),
    myHand: cards(myHand),
    currentTrick: trickOf(trick),
    lastPlay: null,
    trumpSuit: 'spades',
    hakemUserId: 'ann',
    currentTurnUserId: ids[cards(trick).length] ?? null,
    turnStartedAt: null,
    turnDurationSeconds: 20,
    tricksWonByTeam: { red: 2, blue: 6 },
    trickLeaderUserId: null,
    matchWinnerTeam: null,
    matchWinnerUserId: null,
    score: {},
    endedBy: null,
    deckCount: 0,
    cardThemeItemId: null,
    ...more,
  };
}

test.each([
  ['leading: every card', '', '3h Ks 2c', '3h Ks 2c'],
  ['the led suit, even with trumps in hand', '9h', '3h Ks Kh 2c', '3h Kh'],
  ['without the led suit: every card', '9d', '3h Ks 2c', '3h Ks 2c'],
])('may be played, %s', (_case, trick, hand, playable) => {
  expect(write(getPlayableHokmCards(cards(hand), trickOf(trick)))).toBe(playable);
});

// Without a diamond in the trick the led hearts count, so bob's king wins and dan's ace of clubs
// does not. As trumps, cem's 2 of spades or dan's ace beats the king.
test.each<[HokmSuit, string]>([
  ['spades', 'cem'],
  ['clubs', 'dan'],
  ['diamonds', 'bob'],
])('with %s as trump the trick goes to %s', (trump, winnerUserId) => {
  expect(resolveHokmTrick(trickOf('9h Kh 2s Ac'), trump, teams)).toMatchObject({ winnerUserId });
});

test('an empty trick cannot be won', () => {
  expect(() => resolveHokmTrick([], 'clubs', teams)).toThrow('Cannot resolve an empty trick');
});

// Equal counts are expected to go to red.
test('the team with seven tricks wins, out of time the one with more', () => {
  const counts = [
    [7, 7],
    [6, 6],
    [3, 5],
  ] as const;
  expect(counts.map(([red, blue]) => getHokmWinningTeam({ red, blue }))).toEqual(['red', 'red', 'blue']);
});

test('the turn passes by seats, whatever the order of the list', () => {
  const { players } = createState('', '');
  // Reversed, so that going by list position would give wrong neighbours. An unknown id is
  // expected to lead to ann in seat 0.
  const shuffled = [...players].reverse();
  expect([...ids, 'nobody'].map((id) => getNextHokmPlayer(shuffled, id))).toEqual([
    'bob',
    'cem',
    'dan',
    'ann',
    'ann',
  ]);
});

test('a hand lies by suits, strongest first', () => {
  expect(write(sortHokmHand(cards('2c 10h Ad Jh 3s As')))).toBe('As 3s Jh 10h Ad 2c');
});

describe('playing a card', () => {
  // Plays for the player on turn unless another is named, so each refusal below differs from a
  // valid play in one point.
  const play = (state: HokmState, cardId: string, userId = state.currentTurnUserId ?? '') =>
    predictHokmPlay(state, userId, cardId, now);

  test('is refused out of turn, before the trump, without the card, and off the led suit', () => {
    const state = createState('Kh 2c', '9h');
    expect(play(state, 'K_hearts', 'ann')).toBeNull();
    expect(play({ ...state, phase: 'choosing_trump' }, 'K_hearts')).toBeNull();
    expect(play({ ...state, trumpSuit: null }, 'K_hearts')).toBeNull();
    expect(play({ ...state, status: 'finished' }, 'K_hearts')).toBeNull();
    expect(play(state, 'A_hearts')).toBeNull();
    // The card is in the hand, but the king of hearts could follow suit.
    expect(play(state, '2_clubs')).toBeNull();
    // The same state accepts this card, so the refusals above come from what each changed.
    expect(play(state, 'K_hearts')).not.toBeNull();
  });

  test('goes on to the next player, with a sorted hand', () => {
    expect(play(createState('2c Kh 4s Qh', '9h'), 'Q_hearts')).toMatchObject({
      myHand: cards('4s Kh 2c'),
      currentTrick: trickOf('9h Qh'),
      currentTurnUserId: 'cem',
      turnStartedAt: now,
      lastPlay: { userId: 'bob', playedAt: now },
    });
  });

  test('as the fourth one gives the trick and the lead to the winner', () => {
    // dan's king is the fourth card, but cem's 2 of spades is the only trump: red goes from 2 to 3
    // tricks and cem leads.
    expect(play(createState('2c Kh', '9h Ah 2s'), 'K_hearts')).toMatchObject({
      currentTrick: [],
      currentTurnUserId: 'cem',
      trickLeaderUserId: 'cem',
      tricksWonByTeam: { red: 3, blue: 6 },
      status: 'playing',
    });
  });

  test('ends the match with the seventh trick', () => {
    // dan has no heart and may trump; the 3 beats cem's 2 and brings blue to seven. The expected
    // score gives each player the tricks of the team.
    expect(play(createState('2c 3s', '9h Ah 2s'), '3_spades')).toMatchObject({
      status: 'finished',
      phase: 'finished',
      currentTurnUserId: null,
      turnStartedAt: null,
      matchWinnerTeam: 'blue',
      matchWinnerUserId: 'bob',
      endedBy: 'completed',
      score: { ann: 2, bob: 7, cem: 2, dan: 7 },
    });
  });
});
