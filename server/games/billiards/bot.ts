import {
  type BilliardsShot,
  type BilliardsState,
  billiardsBallRadius,
  billiardsPockets,
} from '#runtime/rules/billiards/billiards.ts';
import { vectorLength } from '#runtime/rules/plane.ts';
import type { Random } from '#runtime/rules/random.ts';
import type { BotDifficulty } from '#runtime/rules/records/user.ts';
import { listLegalBalls, type PlayedShot, playBilliardsShot } from './shot.ts';

interface Skill {
  /** Number of shots that it simulates. */
  candidates: number;
  /** Largest error of the direction, in radians. */
  error: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { candidates: 20, error: 0.05 },
  medium: { candidates: 60, error: 0.02 },
  hard: { candidates: 200, error: 0.002 },
};

interface Line {
  angle: number;
  /** Length of the way from the cue ball to the pocket, and how thin the hit is: smaller is easier. */
  difficulty: number;
}

/** Ways to pocket a legal ball, the easiest first, as if no other balls were there. */
function listLines({ balls }: BilliardsState, playerIndex: number): Line[] {
  const cue = balls.find(({ number }) => number === 0);
  const legal = listLegalBalls(balls, playerIndex);
  if (!cue) return [];
  return balls
    .filter(({ number }) => legal.includes(number))
    .flatMap((ball) =>
      billiardsPockets.map((pocket) => {
        const toPocket = vectorLength(pocket.x - ball.x, pocket.y - ball.y);
        const contact = (2 * billiardsBallRadius) / toPocket;
        const x = ball.x - (pocket.x - ball.x) * contact - cue.x;
        const y = ball.y - (pocket.y - ball.y) * contact - cue.y;
        const toBall = vectorLength(x, y) || 1;
        const cut = (x * (pocket.x - ball.x) + y * (pocket.y - ball.y)) / (toBall * toPocket);
        return { angle: Math.atan2(y, x), difficulty: cut > 0.1 ? (toBall + toPocket) / cut : Infinity };
      }),
    )
    .filter(({ difficulty }) => difficulty < Infinity)
    .sort((a, b) => a.difficulty - b.difficulty);
}

function rate({ goesOn, isFoul, outcome }: PlayedShot): number {
  if (outcome) return outcome === 'won' ? 10 : -10;
  return isFoul ? -1 : Number(goesOn);
}

/** Simulates shots and takes the best one, with the error of its hand. */
export function chooseBilliardsShot(
  state: BilliardsState,
  playerIndex: number,
  difficulty: BotDifficulty,
  random: Random,
): BilliardsShot {
  const { candidates, error } = skills[difficulty];
  const lines = listLines(state, playerIndex).slice(0, 10);
  let best = { angle: random() * 2 * Math.PI, power: 0.5 };
  let bestRating = -Infinity;
  for (let index = 0; index < candidates; index += 1) {
    const line = lines[index % lines.length];
    const angle = line ? line.angle + 0.06 * (random() - 0.5) : random() * 2 * Math.PI;
    const shot = { angle, power: 0.3 + 0.7 * random() };
    const rating = rate(playBilliardsShot(state.balls, shot, playerIndex));
    if (rating > bestRating) [best, bestRating] = [shot, rating];
  }
  return { ...best, angle: best.angle + error * (2 * random() - 1) };
}
