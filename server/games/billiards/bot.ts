import {
  type BilliardsBall,
  type BilliardsShot,
  type BilliardsState,
  billiardsBallRadius,
  billiardsPockets,
} from '#rules/billiards/billiards.ts';
import { clamp, vectorLength } from '#rules/plane.ts';
import type { Random } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { aimAt } from './aim.ts';
import { listLegalBalls, type PlayedShot, playBilliardsShot } from './shot.ts';

interface Skill {
  /** Number of shots that it simulates. */
  candidates: number;
  /** Largest error of the direction, in radians. */
  error: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { candidates: 3, error: 0.12 },
  medium: { candidates: 10, error: 0.06 },
  hard: { candidates: 100, error: 0.002 },
};

const consideredLines = 6;
/** Other balls may move out of a blocked way. */
const blockedEase = 0.2;
const longestWay = 1300;

interface Line {
  angle: number;
  /** From 0 to 1: short ways and full hits are easy. */
  ease: number;
}

type Point = Pick<BilliardsBall, 'x' | 'y'>;

/** Whether a rolling ball touches none of these on its way. */
function isFree(from: Point, to: Point, balls: readonly BilliardsBall[]): boolean {
  const length = vectorLength(to.x - from.x, to.y - from.y) || 1;
  const x = (to.x - from.x) / length;
  const y = (to.y - from.y) / length;
  return balls.every((ball) => {
    const along = clamp((ball.x - from.x) * x + (ball.y - from.y) * y, 0, length);
    return vectorLength(ball.x - from.x - along * x, ball.y - from.y - along * y) > 2 * billiardsBallRadius;
  });
}

/** Straight ways to pocket a legal ball, the easiest first. */
function listLines(balls: readonly BilliardsBall[], playerIndex: number): Line[] {
  const cue = balls.find(({ number }) => number === 0);
  const legal = listLegalBalls(balls, playerIndex);
  if (!cue) return [];
  return balls
    .filter(({ number }) => legal.includes(number))
    .flatMap((ball) => {
      const others = balls.filter((other) => other !== ball && other !== cue);
      return billiardsPockets.map((pocket) => {
        const { angle, distance, fullness, hit } = aimAt(cue, ball, pocket);
        const isOpen = isFree(cue, hit, others) && isFree(ball, pocket, others);
        const ease = (isOpen ? 1 : blockedEase) * Math.max(0, fullness) * (1 - distance / longestWay);
        return { angle, ease };
      });
    })
    .filter(({ ease }) => ease > 0)
    .sort((a, b) => b.ease - a.ease);
}

/** Prefers shots that pocket a ball and leave an easy one, or else leave the opponent none. */
function rate({ balls, goesOn, isFoul, outcome }: PlayedShot, playerIndex: number): number {
  if (outcome) return outcome === 'won' ? 10 : -10;
  const next = listLines(balls, goesOn ? playerIndex : 1 - playerIndex)[0]?.ease ?? 0;
  return goesOn ? 1 + next : -next - (isFoul ? 1 : 0);
}

/** Simulates shots and takes the best one, with the error of its hand. */
export function chooseBilliardsShot(
  { balls }: BilliardsState,
  playerIndex: number,
  difficulty: BotDifficulty,
  random: Random,
): BilliardsShot {
  const { candidates, error } = skills[difficulty];
  const lines = listLines(balls, playerIndex).slice(0, consideredLines);
  let best = { angle: random() * 2 * Math.PI, power: 0.5 };
  let bestRating = -Infinity;
  for (let index = 0; index < candidates; index += 1) {
    const line = lines[index % (lines.length + 1)];
    const angle = line ? line.angle + 0.06 * (random() - 0.5) : random() * 2 * Math.PI;
    const shot = { angle, power: 0.3 + 0.7 * random() };
    const rating = rate(playBilliardsShot(balls, shot, playerIndex), playerIndex);
    if (rating > bestRating) [best, bestRating] = [shot, rating];
  }
  return { ...best, angle: best.angle + error * (2 * random() - 1) };
}
