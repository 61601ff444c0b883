import { longestAheadMs } from '#board-kit/realtime/snapshotBuffer.ts';
import { fallDepth } from '#rules/color-floor/falling.ts';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorDropMs, colorFloorGridSize, colorFloorWarningMs } from '#rules/sharedCharacter.ts';
import type { TileSound } from '../tileSounds.ts';

/** Tiles are out of sight there. */
const deepest = 14;
const shakeWidth = 0.045;
/** Radians a millisecond. */
const shakeRate = 0.04;

const tileCount = colorFloorGridSize ** 2;

/** Where the tiles are now. `step` changes the arrays in place, by tile index. */
export class FloorMotion {
  /** Units below the resting place. */
  readonly sink = new Float32Array(tileCount);
  /** Sideways, in units. */
  readonly shake = new Float32Array(tileCount);
  /** From 0 (white) to 1 (the warning's red). */
  readonly heat = new Float32Array(tileCount);
  /** Elapsed milliseconds of the survival phase; null outside it. */
  private clock: number | null = null;
  private heardStage: number | null = null;
  private readonly play: (sound: TileSound) => void;

  constructor(play: (sound: TileSound) => void) {
    this.play = play;
  }

  /** Call it once a frame. `receivedAt` and `now` are times of `performance.now()`. */
  step(round: ColorFloorRound | null, receivedAt: number, now: number, isPaused: boolean) {
    this.sink.fill(0);
    this.shake.fill(0);
    this.heat.fill(0);
    if (round?.phase === 'survival') return this.survive(round, now - receivedAt, isPaused);
    this.clock = null;
    if (round?.phase !== 'drop') return;

    const fallingMs = Math.max(0, now - receivedAt + colorFloorDropMs - round.remainingMs);
    if (this.heardStage !== round.stage && !isPaused) {
      this.heardStage = round.stage;
      if (fallingMs <= longestAheadMs) this.play('fall');
    }
    const depth = Math.min(deepest, fallDepth(fallingMs));
    for (let tile = 0; tile < tileCount; tile += 1) {
      if (round.tiles[tile] !== round.target) this.sink[tile] = depth;
    }
  }

  private survive(
    { dropAtMs = [], elapsedMs = 0, endedAtMs }: ColorFloorRound,
    ageMs: number,
    isPaused: boolean,
  ) {
    const ahead = isPaused || elapsedMs <= 0 ? 0 : Math.min(longestAheadMs, ageMs);
    const previous = this.clock ?? elapsedMs;
    // A late snapshot may put the clock back, but never the tiles.
    const clock = Math.max(previous, elapsedMs + ahead);
    this.clock = clock;
    const heardFrom = Math.max(previous, clock - longestAheadMs);
    for (const [tile, dropAt] of dropAtMs.entries()) {
      const warnAt = dropAt - colorFloorWarningMs;
      const sinceWarning = clock - warnAt;
      if (dropAt > (endedAtMs ?? Number.POSITIVE_INFINITY) || sinceWarning < 0) continue;
      if (!isPaused && warnAt > heardFrom && clock < dropAt) this.play('rattle');
      if (!isPaused && heardFrom < dropAt && dropAt <= clock) this.play('fall');
      this.sink[tile] = Math.min(deepest, fallDepth(clock - dropAt));
      this.heat[tile] = Math.min(1, 0.45 + (0.55 * sinceWarning) / colorFloorWarningMs);
      if (clock < dropAt) this.shake[tile] = Math.sin(sinceWarning * shakeRate) * shakeWidth;
    }
  }
}
