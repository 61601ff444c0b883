/*
 * Decides a weak player's billiards shot in three steps: the legal ball nearest to the cue ball,
 * the pocket that allows the fullest hit on it, then a random error and power.
 */
import { type BilliardsState, billiardsPockets } from '#rules/billiards/billiards.ts';
import { vectorLength } from '#rules/plane.ts';
import { aimAt } from '../../games/billiards/aim.ts';
import { listLegalBalls } from '../../games/billiards/shot.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

const error = (3 * Math.PI) / 180;

/** Aims the nearest legal ball at the pocket behind it, with an error of up to 3 degrees. Sees no balls in the way. */
export const billiardsBeginner: SelfPlayer<BilliardsState> = {
  decide({ balls, players }, userId, random) {
    const cue = balls.find(({ number }) => number === 0);
    if (!cue) return null;
    const legal = listLegalBalls(
      balls,
      players.findIndex(({ id }) => id === userId),
    );
    const distance = (ball: { x: number; y: number }) => vectorLength(ball.x - cue.x, ball.y - cue.y);
    // filter returns a new array, so the sort leaves the order of the state's balls alone.
    const [target] = balls
      .filter(({ number }) => legal.includes(number))
      .sort((a, b) => distance(a) - distance(b));
    if (!target) return null;
    const [fullest] = billiardsPockets
      .map((pocket) => aimAt(cue, target, pocket))
      .sort((a, b) => b.fullness - a.fullness);
    // Spreads the error evenly to both sides: a random 0 turns the shot by -3 degrees, 0.5 by
    // none.
    const angle = (fullest?.angle ?? 0) + error * (2 * random() - 1);
    return { type: 'billiards:shoot', payload: { angle, power: 0.4 + 0.6 * random() } };
  },
  pauseMs: () => 5000,
};
