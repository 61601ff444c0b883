/*
 * Plays football matches without a server or a real clock. One random source, made from the seed,
 * is passed to the setup, the choice of moves and the rules. The loop looks for the player on
 * turn, lets `decide` choose an action and puts the state that `football` returns in place of the
 * old one, until `football.ending` reports a result.
 */
import { vectorLength } from '#rules/plane.ts';
import { createRandom, type Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { GameAction } from '../module.ts';
import { plainSeat } from '../plainSeat.ts';
import { football, type State } from './football.ts';

/** "beginner": shoots the nearest disc behind the ball straight at it, with an error of up to 3 degrees. */
export type Skill = BotDifficulty | 'beginner';

const beginnerError = (3 * Math.PI) / 180;

export function beginFootball(random: Random): State {
  const players = ['ann', 'bob'].map(plainSeat);
  return football.begin(football.create({ players, ownerId: 'ann', settings: {}, random }), 0);
}

function shootStraight({ ball, discs, players }: State, userId: UserId, random: Random): GameAction {
  const side = players.find(({ id }) => id === userId)?.side;
  const [nearest] = discs
    .filter((disc) => disc.side === side)
    .map(({ num, x, y }) => {
      const isBehind = side === 'home' ? y > ball.y : y < ball.y;
      // A disc that is not behind the ball gets 1000 added, so one behind it at 300 beats one in
      // front at 50 (1050). If none is behind, the nearest is still used.
      const distance = vectorLength(ball.x - x, ball.y - y);
      return {
        num,
        angle: Math.atan2(ball.y - y, ball.x - x),
        distance: isBehind ? distance : 1000 + distance,
      };
    })
    .sort((a, b) => a.distance - b.distance);
  if (!nearest) throw new Error('A side without discs');
  // The factor runs from -1 to 1: a random value of 0.75 turns the shot by 1.5 degrees.
  const angle = nearest.angle + beginnerError * (2 * random() - 1);
  const payload = {
    discNum: nearest.num,
    dirX: Math.cos(angle),
    dirY: Math.sin(angle),
    power: 0.5 + 0.5 * random(),
  };
  return { type: 'football:shoot', payload };
}

function decide(state: State, userId: UserId, skill: Skill, random: Random): GameAction | null {
  if (skill !== 'beginner') return football.botMove(state, userId, skill, random);
  // Outside the playing phase a beginner has no rule of its own and moves like an easy bot.
  return state.phase === 'playing'
    ? shootStraight(state, userId, random)
    : football.botMove(state, userId, 'easy', random);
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
    // Without an action the turn runs out instead, which also counts towards the limit of 400.
    state = action
      ? football.apply(state, userId, action, { now, random })
      : football.onDue(state, { now, random });
    inspect(state);
  }
  return state;
}
