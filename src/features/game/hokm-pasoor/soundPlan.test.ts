/*
 * Checks which sounds a change of state plans, and how many of each. The fixtures grow from one
 * another, from the choice of the trump to the finished match, so a table row can name two of them
 * as before and after. Delays and volume are not checked.
 */
import { expect, test } from 'vitest';
import type { HokmState } from '#rules/hokm/hokm.ts';
import { planHokmSounds } from './soundPlan.ts';

const ace = { rank: 'A', suit: 'spades' } as const;
/**
 * The id, the user id and the team are equal, so the viewer 'red' is also found in the team 'red'.
 */
const players = (['red', 'blue'] as const).map((team, seatIndex) => ({
  id: team,
  userId: team,
  avatarUrl: null,
  team,
  seatIndex,
  handCount: 13,
}));

const choosing: HokmState = {
  game: 'hokm_pasoor',
  status: 'playing',
  phase: 'choosing_trump',
  players,
  myHand: [],
  currentTrick: [],
  lastPlay: null,
  trumpSuit: null,
  hakemUserId: 'blue',
  currentTurnUserId: 'blue',
  turnStartedAt: 'first',
  turnDurationSeconds: 20,
  tricksWonByTeam: { red: 0, blue: 0 },
  trickLeaderUserId: null,
  matchWinnerTeam: null,
  matchWinnerUserId: null,
  score: {},
  endedBy: null,
  deckCount: 48,
  cardThemeItemId: null,
};
/**
 * One ace 13 times is enough, since the plan looks at the length of the hand and not at its cards.
 */
const dealt: HokmState = {
  ...choosing,
  phase: 'playing',
  myHand: new Array(13).fill(ace),
  turnStartedAt: 'second',
};
const myTurn: HokmState = {
  ...dealt,
  lastPlay: { userId: 'blue', card: ace, playedAt: 'now' },
  currentTurnUserId: 'red',
  turnStartedAt: 'third',
};
const won: HokmState = { ...myTurn, status: 'finished', phase: 'finished', matchWinnerTeam: 'red' };

test.each<[string, HokmState | null, HokmState, string | null, string]>([
  ['the deal, also for who only watches', null, choosing, null, '12 cardDeal, 1 dealFour'],
  ['the cards after the trump', choosing, dealt, 'red', '13 cardDeal'],
  ['a card and the own turn', dealt, myTurn, 'red', '1 cardDeal, 1 ding'],
  ['nothing twice', myTurn, { ...myTurn }, 'red', ''],
  ['the next turn of the same player', myTurn, { ...myTurn, turnStartedAt: 'fourth' }, 'red', '1 ding'],
  ['no old card for who comes back', null, myTurn, 'red', '1 ding'],
  ['the victory', myTurn, won, 'red', '1 win'],
  ['the defeat', myTurn, won, 'blue', '1 lost'],
  ['no result for who only watches', myTurn, won, null, ''],
])('%s', (_case, before, state, userId, heard) => {
  const counts = new Map<string, number>();
  for (const { sound } of planHokmSounds(before, state, userId)) {
    // The map keeps the order of first appearance, which the expected text follows: 12 cardDeal
    // come before 1 dealFour.
    counts.set(sound, (counts.get(sound) ?? 0) + 1);
  }
  expect([...counts].map(([sound, count]) => `${count} ${sound}`).join(', ')).toBe(heard);
});
