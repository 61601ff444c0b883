import type { Random } from '#rules/random.ts';
import type { ArenaPlayerPose, ColorFloorRound } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import {
  arenaRunSpeed,
  colorFloorPositionLimit,
  colorFloorTileCenter,
  colorFloorTileIndexAt,
  colorFloorWarningMs,
} from '#rules/sharedCharacter.ts';
import type { BotInput } from '../../realtime/game.ts';
import { tilesBeside } from './fallingTiles.ts';

interface Spot {
  x: number;
  z: number;
}

interface Skill {
  /** Reaction time in milliseconds. */
  least: number;
  most: number;
  /** How often a bot runs to a wrong tile; each stage adds this again. */
  slips: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { least: 500, most: 1100, slips: 0.035 },
  medium: { least: 350, most: 900, slips: 0.02 },
  hard: { least: 250, most: 600, slips: 0.01 },
};
/** Half the width of the area on a tile where bots stop, in units. */
const spread = 0.7;
/** The stick's deflection that reaches the goal with the next of four ticks a second. */
const slowDown = arenaRunSpeed / 4;
const strollWidth = 3;
/** Chance of a new goal at each tick without danger. */
const strollChance = 0.12;

const distanceTo = (from: Spot, to: Spot) => Math.hypot(to.x - from.x, to.z - from.z);
const keepInside = (value: number) =>
  Math.min(colorFloorPositionLimit - 0.5, Math.max(0.5 - colorFloorPositionLimit, value));

const strollTo = ({ x, z }: Spot, random: Random): Spot => ({
  x: keepInside(x + (random() * 2 - 1) * strollWidth),
  z: keepInside(z + (random() * 2 - 1) * strollWidth),
});

/** Sees what the phones show, and needs time to react to it. */
export class FloorBot {
  private readonly random: Random;
  private goal: Spot | null = null;
  /** What the bot reacts to now. */
  private danger = '';
  private reactsAt = 0;

  constructor(random: Random) {
    this.random = random;
  }

  /** `now`: milliseconds since the epoch. */
  steer(pose: ArenaPlayerPose, round: ColorFloorRound, difficulty: BotDifficulty, now: number): BotInput {
    const { phase, stage } = round;
    const skill = skills[difficulty];
    if (phase === 'drop') this.goal = null;
    else if (phase === 'preview') this.stroll(() => strollTo(pose, this.random));
    else if (phase === 'move' && this.reactsTo(`stage ${stage}`, skill, now)) {
      this.goal = this.spotOn(this.colouredTile(pose, round, skill));
    } else if (phase === 'survival') this.flee(pose, round, skill, now);
    return this.walk(pose);
  }

  private stroll(choose: () => Spot) {
    if (this.random() < strollChance) this.goal = choose();
  }

  /** The nearest tile of the target colour, or by mistake one beside it. */
  private colouredTile(pose: Spot, { stage, target, tiles }: ColorFloorRound, { slips }: Skill): number {
    const [nearest = 0] = tiles
      .flatMap((color, tile) => (color === target ? [tile] : []))
      .sort((a, b) => distanceTo(pose, colorFloorTileCenter(a)) - distanceTo(pose, colorFloorTileCenter(b)));
    const isMistaken = this.random() < slips * (stage + 1);
    return (isMistaken && this.pick(tilesBeside(nearest))) || nearest;
  }

  private flee(pose: Spot, { dropAtMs = [], elapsedMs = 0 }: ColorFloorRound, skill: Skill, now: number) {
    const { x, z } = this.goal ?? pose;
    const tile = colorFloorTileIndexAt(x, z);
    const isQuiet = (other: number) => (dropAtMs[other] ?? 0) - colorFloorWarningMs > elapsedMs;
    const quiet = tilesBeside(tile).filter(isQuiet);
    if (isQuiet(tile)) {
      this.stroll(() => this.spotOn(this.pick(quiet) ?? tile));
    } else if (this.reactsTo(`tile ${tile}`, skill, now)) {
      const wayOut = quiet.sort((a, b) => countQuiet(b) - countQuiet(a));
      const isMistaken = this.random() < 3 * skill.slips;
      this.goal = this.spotOn((isMistaken ? this.pick(tilesBeside(tile)) : wayOut[0]) ?? tile);
    }
    function countQuiet(other: number) {
      return tilesBeside(other).filter(isQuiet).length;
    }
  }

  private walk(pose: Spot): BotInput {
    const { goal } = this;
    const distance = goal ? distanceTo(pose, goal) : 0;
    if (!goal || distance < 0.1) return { moveX: 0, moveZ: 0 };
    const deflection = Math.min(1, distance / slowDown) / distance;
    return { moveX: (goal.x - pose.x) * deflection, moveZ: (goal.z - pose.z) * deflection };
  }

  /** True once for each danger, after the time that the bot needs to notice it. */
  private reactsTo(danger: string, { least, most }: Skill, now: number): boolean {
    if (this.danger !== danger) {
      this.danger = danger;
      this.reactsAt = now + least + this.random() * (most - least);
    }
    if (now < this.reactsAt) return false;
    this.reactsAt = Number.POSITIVE_INFINITY;
    return true;
  }

  private spotOn(tile: number): Spot {
    const { x, z } = colorFloorTileCenter(tile);
    const shift = () => (this.random() * 2 - 1) * spread;
    return { x: x + shift(), z: z + shift() };
  }

  private pick<Value>(from: readonly Value[]) {
    return from[Math.floor(this.random() * from.length)];
  }
}
