/** The music has 124 beats a minute, and so has the dance. */
export const beatSeconds = 60 / 124;

/** Keeps the dancers' steps on the music's beats. */
export class DanceClock {
  time = 0;

  /** `musicTime` is null while no music plays. */
  step(seconds: number, musicTime: number | null) {
    this.time += seconds;
    if (musicTime === null) return;
    const late = musicTime - this.time;
    // The player's own clock advances in small jumps, which nobody should see.
    if (Math.abs(late) > beatSeconds / 2) this.time = musicTime;
    else this.time += late * Math.min(1, 4 * seconds);
  }
}
