/**
 * Shifts the phase of each new match, so that ticks of different matches spread out. The golden ratio does this for any
 * number of them.
 */
const phaseStep = 0.618034;

interface Beat {
  everyMs: number;
  startedAt: number;
  next: number;
  ring: (tick: number) => void;
}

const dueAt = ({ everyMs, next, startedAt }: Beat) => startedAt + next * everyMs;

/** Timer for the ticks of all real-time matches, evenly spread over time. Late ticks are skipped. */
export function createTicker() {
  const beats = new Map<string, Beat>();
  let timer: NodeJS.Timeout | undefined;
  let started = 0;

  function wake() {
    let now = performance.now();
    for (const [name, beat] of beats) {
      if (dueAt(beat) > now) continue;
      const tick = Math.floor((now - beat.startedAt) / beat.everyMs);
      beat.next = tick + 1;
      try {
        beat.ring(tick);
      } catch (error) {
        console.error(`[realtime] ${name} failed`, error);
      }
      now = performance.now();
    }
    sleep();
  }

  function sleep() {
    clearTimeout(timer);
    let earliest = Number.POSITIVE_INFINITY;
    for (const beat of beats.values()) earliest = Math.min(earliest, dueAt(beat));
    if (earliest < Number.POSITIVE_INFINITY) timer = setTimeout(wake, earliest - performance.now());
  }

  return {
    /**
     * Calls `ring` with the number of each tick, from 0. Returns when tick 0 is due, in the time of
     * `performance.now()`.
     */
    start(name: string, everyMs: number, ring: (tick: number) => void): number {
      const startedAt = performance.now() + ((started * phaseStep) % 1) * everyMs;
      started += 1;
      beats.set(name, { everyMs, startedAt, next: 0, ring });
      sleep();
      return startedAt;
    },
    stop(name: string) {
      beats.delete(name);
    },
    close() {
      clearTimeout(timer);
      beats.clear();
    },
  };
}

export type Ticker = ReturnType<typeof createTicker>;
