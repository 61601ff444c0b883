/*
 * Plays hokm matches in memory, straight on the game module, and measures or checks the states
 * that come out. One seeded random source serves the deal, the choices and the module itself. Each
 * round looks up the player in turn, chooses an action by his team's skill and lets the module
 * make the next state from it.
 */
import {
  createHokmDeck,
  getPlayableHokmCards,
  type HokmCardId,
  type HokmTeam,
  hokmSuits,
} from '#rules/hokm/cards.ts';
import { predictHokmPlay } from '#rules/hokm/hokm.ts';
import { createRandom, type Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { Refusal } from '../../refusal.ts';
import type { GameAction } from '../module.ts';
import { plainSeat } from '../plainSeat.ts';
import { type HokmServerState, hokm } from './hokm.ts';

/** "any": plays any card that is allowed. */
export type Skill = BotDifficulty | 'any';

export function beginHokm(random: Random): HokmServerState {
  const players = ['ann', 'bob', 'cem', 'dan'].map(plainSeat);
  return hokm.begin(hokm.create({ players, ownerId: 'ann', settings: {}, random }), 0);
}

export const playAction = (cardId: HokmCardId): GameAction => ({
  type: 'hokm_pasoor:play',
  payload: { cardId },
});

/**
 * Gives undefined for an empty list; `decide` relies on that for a player without a playable card.
 */
const pick = <Value>(from: readonly Value[], random: Random) => from[Math.floor(random() * from.length)];

function decide(state: HokmServerState, userId: UserId, skill: Skill, random: Random): GameAction | null {
  if (skill !== 'any') return hokm.botMove(state, userId, skill, random);
  if (state.phase === 'choosing_trump') {
    return { type: 'hokm_pasoor:choose_trump', payload: { suit: pick(hokmSuits, random) } };
  }
  const card = pick(getPlayableHokmCards(state.hands[userId] ?? [], state.currentTrick), random);
  return card ? playAction(cardKey(card)) : null;
}

/** Plays a whole match; `inspect` is called with every state. */
export function playHokm(
  seed: number,
  skills: Record<HokmTeam, Skill>,
  inspect: (state: HokmServerState) => void = () => {},
): HokmServerState {
  const random = createRandom(seed);
  let state = beginHokm(random);
  inspect(state);
  // One trump and 52 cards.
  for (let actions = 0; !hokm.ending(state); actions += 1) {
    // A match needs 53 actions, numbered 0 to 52. The error comes when it is still open after 54.
    if (actions > 53) throw new Error(`Match ${seed} does not end`);
    const player = state.players.find(({ id }) => id === state.currentTurnUserId);
    const action = player && decide(state, player.id, skills[player.team], random);
    // Either the turn belongs to nobody at the table, or the player in turn has no card to play.
    if (!action) throw new Error(`Match ${seed} hangs`);
    state = hokm.apply(state, player.id, action, { now: 1000 * actions, random });
    inspect(state);
  }
  return state;
}

/** Share of matches that a team wins; both sides are used equally often. */
export function measureWins(matches: number, skill: Skill, opponents: Skill): number {
  let wins = 0;
  for (let seed = 0; seed < matches; seed += 1) {
    // The seed also sets the side: red for even seeds, blue for odd ones. With 0 matches the share
    // would be NaN.
    const team = seed % 2 === 0 ? 'red' : 'blue';
    const skills = team === 'red' ? { red: skill, blue: opponents } : { red: opponents, blue: skill };
    if (playHokm(seed, skills).matchWinnerTeam === team) wins += 1;
  }
  return wins / matches;
}

/**
 * A card that lies in two places counts once, so a lost card lowers the number but an extra copy
 * does not raise it.
 */
export const countCards = ({ currentTrick, deck, hands, tricks }: HokmServerState) =>
  new Set(
    [
      ...deck,
      ...Object.values(hands).flat(),
      ...[...tricks, currentTrick].flat().map(({ card }) => card),
    ].map(cardKey),
  ).size;

/** Cards of the whole deck whose legality differs between server and client, for all players. */
export function findDisagreements(state: HokmServerState): string[] {
  const random = () => 0;
  return state.players.flatMap(({ id }) =>
    createHokmDeck()
      .map(cardKey)
      .filter((cardId) => {
        const seen = { ...state, myHand: state.hands[id] ?? [] };
        const isAllowed = predictHokmPlay(seen, id, cardId, '2026-01-01T00:00:00.000Z') !== null;
        try {
          // Only whether this throws matters; the new state is dropped. The same `state` serves
          // for the next card, so `apply` must not change it in place.
          hokm.apply(state, id, playAction(cardId), { now: 0, random });
          return !isAllowed;
        } catch (error) {
          // Only a Refusal means that the card is not allowed. Other errors must not pass for a
          // verdict on the rules.
          if (!(error instanceof Refusal)) throw error;
          return isAllowed;
        }
      })
      .map((cardId) => `${id} ${cardId}`),
  );
}
