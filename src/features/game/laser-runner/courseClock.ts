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

  now = () => performance.now() + this.offset;

  /** Call it once a frame. */
  step() {
    const drift = getGameNow() - this.now();
    this.offset += Math.abs(drift) > longestDriftMs ? drift : drift * correction;
  }
}
