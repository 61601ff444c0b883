/*
 * Chooses a weak player's football shot by geometry alone: a disc of his own side, the line from
 * it to the ball, then a random error and power.
 */
import { vectorLength } from '#rules/plane.ts';
import { football, type State } from '../../games/football/football.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

const error = (3 * Math.PI) / 180;

/** Shoots the nearest disc behind the ball straight at it, with an error of up to 3 degrees. */
export const footballBeginner: SelfPlayer<State> = {
  decide(state, userId, random) {
    // Outside play there is no shot to choose, so the easy bot answers.
    if (state.phase !== 'playing') return football.botMove(state, userId, 'easy', random);
    const { ball, discs, players } = state;
    const side = players.find(({ id }) => id === userId)?.side;
    const [nearest] = discs
      .filter((disc) => disc.side === side)
      .map(({ num, x, y }) => {
        // Home has the ball ahead of it at a smaller y, the other side at a larger one.
        const isBehind = side === 'home' ? y > ball.y : y < ball.y;
        const distance = vectorLength(ball.x - x, ball.y - y);
        // A disc in front at distance 50 counts as 1050, so it comes after one behind the ball at
        // 300.
        return {
          num,
          angle: Math.atan2(ball.y - y, ball.x - x),
          distance: isBehind ? distance : 1000 + distance,
        };
      })
      .sort((a, b) => a.distance - b.distance);
    if (!nearest) return null;
    const angle = nearest.angle + error * (2 * random() - 1);
    const payload = {
      discNum: nearest.num,
      dirX: Math.cos(angle),
      dirY: Math.sin(angle),
      power: 0.5 + 0.5 * random(),
    };
    return { type: 'football:shoot', payload };
  },
  pauseMs: () => 4000,
};
