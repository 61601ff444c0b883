/**
 * Shifts the phase of each new match, so that ticks of different matches spread out. The golden ratio does this for any
 * number of them.
 */
const phaseStep = 0.618034;

interface Ticks {
  everyMs: number;
  startedAt: number;
  next: number;
  callback: (tick: number) => void;
}

const dueAt = ({ everyMs, next, startedAt }: Ticks) => startedAt + next * everyMs;

/** Timer for the ticks of all real-time matches, evenly spread over time. Late ticks are skipped. */
export function createTicker() {
  const running = new Map<string, Ticks>();
  let timer: NodeJS.Timeout | undefined;
  let started = 0;

  function runDueTicks() {
    let now = performance.now();
    for (const [name, ticks] of running) {
      if (dueAt(ticks) > now) continue;
      const tick = Math.floor((now - ticks.startedAt) / ticks.everyMs);
      ticks.next = tick + 1;
      try {
        ticks.callback(tick);
      } catch (error) {
        console.error(`[realtime] ${name} failed`, error);
      }
      now = performance.now();
    }
    scheduleNext();
  }

  function scheduleNext() {
    clearTimeout(timer);
    let earliest = Number.POSITIVE_INFINITY;
    for (const ticks of running.values()) earliest = Math.min(earliest, dueAt(ticks));
    if (earliest < Number.POSITIVE_INFINITY) timer = setTimeout(runDueTicks, earliest - performance.now());
  }

  return {
    /**
     * Calls `callback` with the number of each tick, from 0. Returns when tick 0 is due, in the time of
     * `performance.now()`.
     */
    start(name: string, everyMs: number, callback: (tick: number) => void): number {
      const startedAt = performance.now() + ((started * phaseStep) % 1) * everyMs;
      started += 1;
      running.set(name, { everyMs, startedAt, next: 0, callback });
      scheduleNext();
      return startedAt;
    },
    stop(name: string) {
      running.delete(name);
    },
    close() {
      clearTimeout(timer);
      running.clear();
    },
  };
}

export type Ticker = ReturnType<typeof createTicker>;
