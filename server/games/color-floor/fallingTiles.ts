import { colorFloorLongestGraceMs } from '#rules/color-floor/falling.ts';
import { type Random, shuffle } from '#rules/random.ts';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorGridSize } from '#rules/sharedCharacter.ts';
import type { FloorMode } from './floorMode.ts';

const tileCount = colorFloorGridSize ** 2;
const firstDropMs = 3000;
/** Time between two groups of tiles that drop together. */
const groupGapMs = 1600;
/** The largest group, reached shortly before the last tiles. */
const largestGroup = 5;
/**
 * The last tiles drop singly, so far apart that a fall is judged before the next tile drops: the last two players seldom
 * fall together.
 */
const singleTiles = 8;
const singleGapMs = 900;
/** The match goes on this long after its decision, so that everybody sees the last fall. */
const lastFallMs = 1500;

/** The tiles beside this one, without diagonals. */
export function tilesBeside(tile: number): number[] {
  const column = tile % colorFloorGridSize;
  const beside = [tile - colorFloorGridSize, tile + colorFloorGridSize];
  if (column > 0) beside.push(tile - 1);
  if (column < colorFloorGridSize - 1) beside.push(tile + 1);
  return beside.filter((index) => index >= 0 && index < tileCount);
}

/**
 * When each tile drops, in milliseconds since the start. Groups of neighbours drop together and get larger, so that
 * players must run further and further.
 */
export function createDropTimes(random: Random): number[] {
  const times: number[] = [];
  const left = new Set(shuffle([...Array(tileCount).keys()], random));
  let time = firstDropMs;
  for (const first of left) {
    const isSingle = left.size <= singleTiles;
    const progress = 1 - left.size / tileCount;
    const size = isSingle ? 1 : Math.min(left.size - singleTiles, Math.ceil(largestGroup * progress + 1));
    const group = new Set([first]);
    for (const tile of group) {
      for (const next of shuffle(tilesBeside(tile), random)) {
        if (left.has(next) && group.size < size) group.add(next);
      }
    }
    for (const tile of group) {
      left.delete(tile);
      times[tile] = time;
    }
    time += isSingle ? singleGapMs : groupGapMs;
  }
  return times;
}

/** The tiles redden, shake and drop one after the other. */
export class FallingTiles implements FloorMode {
  private readonly startedAt: number;
  private readonly dropAtMs: number[];
  private endedAtMs: number | null = null;

  constructor(now: number, random: Random) {
    this.startedAt = now;
    this.dropAtMs = createDropTimes(random);
  }

  advance(now: number, isDecided: boolean) {
    if (isDecided) this.endedAtMs ??= now - this.startedAt;
  }

  dropsAt(tile: number) {
    const dropAtMs = this.dropAtMs[tile] ?? Number.POSITIVE_INFINITY;
    const isSpared = this.endedAtMs !== null && dropAtMs > this.endedAtMs;
    return isSpared ? Number.POSITIVE_INFINITY : this.startedAt + dropAtMs;
  }

  isOpen(now: number) {
    return this.endedAtMs === null || now <= this.startedAt + this.endedAtMs + colorFloorLongestGraceMs;
  }

  isOver(now: number) {
    return this.endedAtMs !== null && now >= this.startedAt + this.endedAtMs + lastFallMs;
  }

  round(now: number): ColorFloorRound {
    return {
      phase: 'survival',
      stage: 1,
      target: 'red',
      remainingMs: 0,
      tiles: Array(tileCount).fill('white'),
      elapsedMs: now - this.startedAt,
      endedAtMs: this.endedAtMs,
      dropAtMs: this.dropAtMs,
    };
  }
}
