import {
  type BilliardsBall,
  type BilliardsShot,
  billiardsBallRadius,
  billiardsCueSpot,
  createBilliardsShot,
  isBilliardsBallOf,
  stepBilliards,
} from '#rules/billiards/billiards.ts';
import { vectorLength } from '#rules/plane.ts';

const blackBall = 8;

export interface PlayedShot {
  /** Positions after the shot, with the cue ball back on the table. */
  balls: BilliardsBall[];
  steps: number;
  /** No contact, wrong first contact, or the cue ball was pocketed. */
  isFoul: boolean;
  pocketed: number[];
  /** The player goes on. */
  goesOn: boolean;
  /** Set when the black ball was pocketed. */
  outcome: 'won' | 'lost' | null;
}

/** The free position nearest to the cue ball's spot. */
function findCueSpot(balls: readonly BilliardsBall[]): { x: number; y: number } {
  const isFree = (x: number, y: number) =>
    balls.every((ball) => vectorLength(ball.x - x, ball.y - y) > 2 * billiardsBallRadius);
  const directions = 24;
  for (let radius = 0; radius < 120; radius += 2) {
    for (let index = 0; index < directions; index += 1) {
      const angle = (index / directions) * 2 * Math.PI;
      const x = billiardsCueSpot.x + radius * Math.cos(angle);
      const y = billiardsCueSpot.y + radius * Math.sin(angle);
      if (isFree(x, y)) return { x, y };
    }
  }
  return billiardsCueSpot;
}

/** The numbers that the player may hit first. */
export function listLegalBalls(balls: readonly BilliardsBall[], playerIndex: number): number[] {
  const own = balls.map(({ number }) => number).filter((number) => isBilliardsBallOf(playerIndex, number));
  return own.length > 0 ? own : [blackBall];
}

/** Simulates a shot to its end and judges it. */
export function playBilliardsShot(
  balls: readonly BilliardsBall[],
  shot: BilliardsShot,
  playerIndex: number,
): PlayedShot {
  const sim = createBilliardsShot(balls, shot);
  let steps = 1;
  while (stepBilliards(sim)) steps += 1;
  const { firstContact, pocketed } = sim;
  const legal = listLegalBalls(balls, playerIndex);
  const isFoul = firstContact === null || !legal.includes(firstContact) || pocketed.includes(0);
  const isBlackDown = pocketed.includes(blackBall);
  const hasWon = isBlackDown && !isFoul && legal.includes(blackBall);
  return {
    balls: pocketed.includes(0)
      ? [{ number: 0, ...findCueSpot(sim.balls), vx: 0, vy: 0 }, ...sim.balls]
      : sim.balls,
    steps,
    isFoul,
    pocketed,
    goesOn: !isFoul && pocketed.some((number) => isBilliardsBallOf(playerIndex, number)),
    outcome: isBlackDown ? (hasWon ? 'won' : 'lost') : null,
  };
}
