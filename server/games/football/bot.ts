import {
  type FootballDisc,
  type FootballShotInput,
  type FootballSide,
  type FootballState,
  isKickoffAfter,
} from '#rules/football/football.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballMouthLeft,
  footballMouthRight,
  footballPitchHeight,
  footballPitchWidth,
} from '#rules/football/pitch.ts';
import { vectorLength } from '#rules/plane.ts';
import type { Random } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { type FootballPosition, type PlayedShot, playFootballShot } from './shot.ts';

interface Skill {
  /** Number of shots that it simulates. */
  candidates: number;
  /** Largest error of the direction, in radians. */
  error: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { candidates: 3, error: 0.14 },
  medium: { candidates: 6, error: 0.08 },
  hard: { candidates: 100, error: 0.012 },
};

const goalWorth = 10;
const directPower = 0.8;

/** A shot that sends the ball from this disc to a point of the opponent's goal line; null when the disc is ahead of it. */
function aimAt(
  { ball }: FootballPosition,
  { num, side, x, y }: FootballDisc,
  targetX: number,
  power: number,
): FootballShotInput | null {
  const targetY = side === 'home' ? 0 : footballPitchHeight;
  const distance = vectorLength(targetX - ball.x, targetY - ball.y);
  const contact = (footballDiscRadius + footballBallRadius) / distance;
  const dirX = ball.x - (targetX - ball.x) * contact - x;
  const dirY = ball.y - (targetY - ball.y) * contact - y;
  const isBehind = dirX * (targetX - ball.x) + dirY * (targetY - ball.y) > 0;
  const length = vectorLength(dirX, dirY);
  if (!isBehind || length === 0) return null;
  return { discNum: num, dirX: dirX / length, dirY: dirY / length, power };
}

/** A random shot towards the opponent's goal. */
function aim(position: FootballPosition, disc: FootballDisc, random: Random): FootballShotInput | null {
  const goalX = footballMouthLeft + random() * (footballMouthRight - footballMouthLeft);
  // A third of the shots go over a side wall: the goal is mirrored in it.
  const bank = Math.floor(random() * 6);
  const targetX = bank === 0 ? -goalX : bank === 1 ? 2 * footballPitchWidth - goalX : goalX;
  return aimAt(position, disc, targetX, 0.3 + 0.7 * random());
}

function turn({ dirX, dirY, ...shot }: FootballShotInput, angle: number): FootballShotInput {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  return { ...shot, dirX: dirX * cos - dirY * sin, dirY: dirX * sin + dirY * cos };
}

/** How far the ball lies in the opponent's half, from 0 to 1; goals count far more, and are fouls at a kickoff. */
function rate({ ball, scoredSide }: PlayedShot, side: FootballSide, isKickoff: boolean): number {
  if (scoredSide) return scoredSide === side && !isKickoff ? goalWorth : -goalWorth;
  const progress = ball.y / footballPitchHeight;
  return side === 'home' ? 1 - progress : progress;
}

/** Simulates shots and takes the best one, with the error of its hand. */
export function chooseFootballShot(
  state: FootballState,
  side: FootballSide,
  difficulty: BotDifficulty,
  random: Random,
): FootballShotInput | null {
  const { candidates, error } = skills[difficulty];
  const discs = state.discs.filter((disc) => disc.side === side);
  const isKickoff = isKickoffAfter(state.lastShot);
  let best: FootballShotInput | null = null;
  let bestRating = -Infinity;
  const middle = (footballMouthLeft + footballMouthRight) / 2;
  // Everybody sees an open goal.
  const direct = discs.flatMap((disc) => aimAt(state, disc, middle, directPower) ?? []);
  for (let index = 0; index < direct.length + candidates; index += 1) {
    const disc = discs[index % discs.length];
    if (!disc) return null;
    const straight = {
      discNum: disc.num,
      dirX: state.ball.x - disc.x,
      dirY: state.ball.y - disc.y,
      power: 0.7,
    };
    const shot = direct[index] ?? aim(state, disc, random) ?? straight;
    const played = playFootballShot(state, { ...shot, side }, state.pitchItemId);
    const rating = played ? rate(played, side, isKickoff) : -Infinity;
    if (rating > bestRating) [best, bestRating] = [shot, rating];
  }
  return best && turn(best, error * (2 * random() - 1));
}
