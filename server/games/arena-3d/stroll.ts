import type { Random } from '#rules/random.ts';
import { arenaWorldWidth } from '#rules/sharedCharacter.ts';
import type { BotInput } from '../../realtime/game.ts';

interface Point {
  x: number;
  z: number;
}

/** Bots stay this close to the centre of the platform, in units. */
const strollRadius = 10;
/** One goal in so many lies beyond the edge. */
const goalsPerFall = 20;
const arrivalDistance = 0.25;
const restMs = { least: 500, most: 2000 };

/** A bot's way over the platform: from one point to the next, with short rests. */
export class Stroll {
  private goal: Point | null = null;
  private restsUntil = 0;
  private readonly random: Random;

  constructor(random: Random) {
    this.random = random;
  }

  /** `at`: where the bot stands; `now` in milliseconds since the epoch. */
  step(at: Point & { motion: string }, now: number): BotInput {
    if (at.motion === 'fall') this.goal = null;
    if (at.motion === 'fall' || now < this.restsUntil) return {};
    this.goal ??= this.chooseGoal();
    const [x, z] = [this.goal.x - at.x, this.goal.z - at.z];
    const distance = Math.hypot(x, z);
    if (distance > arrivalDistance) return { moveX: x / distance, moveZ: z / distance };
    this.goal = null;
    this.restsUntil = now + restMs.least + this.random() * (restMs.most - restMs.least);
    return {};
  }

  private chooseGoal(): Point {
    const angle = this.random() * 2 * Math.PI;
    const isFall = this.random() * goalsPerFall < 1;
    // The square root spreads the points evenly over the disc.
    const radius = isFall ? arenaWorldWidth : strollRadius * Math.sqrt(this.random());
    return { x: radius * Math.sin(angle), z: radius * Math.cos(angle) };
  }
}
