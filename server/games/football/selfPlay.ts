import { createRandom, type Random } from '#runtime/rules/random.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';
import type { GameAction } from '../module.ts';
import { football, type State } from './football.ts';

/** "beginner": aims the nearest disc at the ball, towards the goal, with an error of up to 3 degrees. */
export type Skill = BotDifficulty;

export function beginFootball(random: Random): State {
  const players = ['ann', 'bob'].map((id, seatIndex) => ({
    id,
    userId: id,
    avatarUrl: null,
    seatIndex,
    items: {},
    skinItemId: null,
  }));
  return football.begin(football.create({ players, ownerId: 'ann', settings: {}, random }), 0);
}

function decide(state: State, userId: string, skill: Skill, random: Random): GameAction | null {
  return football.botMove(state, userId, skill, random);
}

/** Plays a whole match between "ann" and "bob"; `inspect` is called with every state. */
export function playFootball(
  seed: number,
  skills: Record<'ann' | 'bob', Skill>,
  inspect: (state: State) => void = () => {},
): State {
  const random = createRandom(seed);
  let state = beginFootball(random);
  for (let shots = 0; !football.ending(state); shots += 1) {
    if (shots > 400) throw new Error(`Match ${seed} does not end`);
    const now = Date.parse(state.turnStartedAt ?? '');
    const mover = state.players.find(({ id }) => football.botTurn(state, id) !== null);
    const userId = mover?.id === 'ann' ? 'ann' : 'bob';
    const action = decide(state, userId, skills[userId], random);
    state = action
      ? football.apply(state, userId, action, { now, random })
      : football.onDue(state, { now, random });
    inspect(state);
  }
  return state;
}
