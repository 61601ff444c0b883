/*
 * Decides in stages which tiles drop and when. `advance` moves the phases on by the clock, and the
 * other methods answer from the phase, its start and the current stage, so it must run before they
 * are asked about a new time. Once the match is decided the phases stand still, and the last floor
 * stays as it is.
 */
import { colorFloorLongestGraceMs } from '#rules/color-floor/falling.ts';
import { type Random, shuffle } from '#rules/random.ts';
import type { ColorFloorColor, ColorFloorRound } from '#rules/records/realtime.ts';
import {
  colorFloorColors,
  colorFloorDropMs,
  colorFloorGridSize,
  colorFloorMoveMs,
} from '#rules/sharedCharacter.ts';
import type { FloorMode } from './floorMode.ts';

type Phase = 'preview' | 'move' | 'drop';

interface Stage {
  number: number;
  target: ColorFloorColor;
  tiles: ColorFloorColor[];
}

const tileCount = colorFloorGridSize ** 2;
const leastMoveMs = 2000;
const fewestSafeTiles = 6;

/** Each stage has fewer safe tiles, and every second one less time. */
export function createStage(number: number, random: Random): Stage {
  const colors = shuffle(colorFloorColors, random);
  const [target = 'red', ...others] = colors;
  // Stage 3 has four safe tiles fewer than stage 1, but never fewer than six.
  const safeCount = Math.max(fewestSafeTiles, tileCount / colors.length - 2 * (number - 1));
  const tiles = Array.from({ length: tileCount }, (_, index) =>
    index < safeCount ? target : (others[index % others.length] ?? target),
  );
  return { number, target, tiles: shuffle(tiles, random) };
}

function phaseMs(phase: Phase, stage: number): number {
  if (phase === 'drop') return colorFloorDropMs;
  if (phase === 'preview') return stage === 1 ? 3000 : 2000;
  // Stages 1 and 2 get the full time, 3 and 4 get 250 ms less, and so on down to two seconds.
  return Math.max(leastMoveMs, colorFloorMoveMs - 250 * Math.floor((stage - 1) / 2));
}

const nextPhase = { preview: 'move', move: 'drop', drop: 'preview' } as const;

/** A colour is announced, then all tiles of other colours drop; again and again. */
export class ColorStages implements FloorMode {
  private readonly random: Random;
  private stage: Stage;
  private phase: Phase = 'preview';
  private phaseStartedAt: number;

  constructor(now: number, random: Random) {
    this.random = random;
    this.stage = createStage(1, random);
    this.phaseStartedAt = now;
  }

  private get phaseEndsAt() {
    return this.phaseStartedAt + phaseMs(this.phase, this.stage.number);
  }

  advance(now: number, isDecided: boolean) {
    while (now >= this.phaseEndsAt && !isDecided) {
      // Must come before the phase changes, since the end is computed from the current phase.
      // Starting at the planned end instead of `now` keeps late ticks from adding up, and the loop
      // catches up on phases missed.
      this.phaseStartedAt = this.phaseEndsAt;
      this.phase = nextPhase[this.phase];
      if (this.phase === 'preview') this.stage = createStage(this.stage.number + 1, this.random);
    }
  }

  dropsAt(tile: number) {
    const falls = this.phase === 'drop' && this.stage.tiles[tile] !== this.stage.target;
    return falls ? this.phaseStartedAt : Number.POSITIVE_INFINITY;
  }

  /**
   * Late claims can still matter for the longest grace after a drop.
   */
  isOpen(now: number) {
    return this.phase !== 'drop' || now <= this.phaseStartedAt + colorFloorLongestGraceMs;
  }

  isOver(now: number) {
    return this.phase !== 'drop' || now >= this.phaseEndsAt;
  }

  round(now: number): ColorFloorRound {
    const { number, target, tiles } = this.stage;
    const remainingMs = Math.max(0, this.phaseEndsAt - now);
    return { phase: this.phase, stage: number, target, remainingMs, tiles };
  }
}
