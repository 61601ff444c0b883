import { getGameNow } from '#core/match/clock.ts';

/** Part of the difference that is corrected in each frame. */
const correction = 0.04;
const longestDriftMs = 200;

/**
 * The match's time, milliseconds since the epoch. Unlike `getGameNow` it passes evenly: the estimated difference to the
 * server's clock changes with each message, and at full speed a few milliseconds would be seen as a jerk.
 */
export class CourseClock {
  private offset = getGameNow() - performance.now();

  private heldAt: number | null = null;

  now = () => this.heldAt ?? performance.now() + this.offset;

  /** Call it once a frame. `isPaused`: developers have paused the match. */
  step(isPaused: boolean) {
    this.heldAt = isPaused ? getGameNow() : null;
    if (isPaused) return;
    const drift = getGameNow() - this.now();
    this.offset += Math.abs(drift) > longestDriftMs ? drift : drift * correction;
  }
}
