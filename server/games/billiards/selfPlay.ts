import type { BilliardsState } from '#runtime/rules/billiards/billiards.ts';
import { createRandom } from '#runtime/rules/random.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';
import type { GameAction } from '../module.ts';
import { billiards } from './billiards.ts';

export type Skill = BotDifficulty;

export function beginBilliards(): BilliardsState {
  const players = ['ann', 'bob'].map((id, seatIndex) => ({
    id,
    userId: id,
    avatarUrl: null,
    seatIndex,
    items: {},
    skinItemId: null,
  }));
  const setup = { players, ownerId: 'ann', settings: {}, random: () => 0 };
  return billiards.begin(billiards.create(setup), 0);
}

/** Plays a whole match between "ann" and "bob"; `inspect` is called with every state. */
export function playBilliards(
  seed: number,
  skills: Record<'ann' | 'bob', Skill>,
  inspect: (state: BilliardsState) => void = () => {},
): BilliardsState {
  const random = createRandom(seed);
  let state = beginBilliards();
  for (let shots = 0; !billiards.ending(state); shots += 1) {
    if (shots > 400) throw new Error(`Match ${seed} does not end`);
    const now = Date.parse(state.turnStartedAt ?? '');
    const userId = state.currentTurnUserId === 'ann' ? 'ann' : 'bob';
    const action: GameAction | null = billiards.botMove(state, userId, skills[userId], random);
    if (!action) throw new Error(`Match ${seed} hangs`);
    state = billiards.apply(state, userId, action, { now, random });
    inspect(state);
  }
  return state;
}
