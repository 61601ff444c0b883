type Ring = () => void | Promise<void>;

const firstRetryMs = 1000;
const longestRetryMs = 4000;

/**
 * Timers by name: setting one again moves it. What they stand for is kept in the store, so a restart sets them anew.
 * One that fails, as on a full disk, rings again until it goes well: `ring` has to look at what is so by then.
 */
export function createAlarms(now: () => number) {
  const timers = new Map<string, NodeJS.Timeout>();
  let isClosed = false;

  function clear(name: string) {
    clearTimeout(timers.get(name));
    timers.delete(name);
  }

  function ringIn(name: string, ms: number, ring: Ring, retryMs = firstRetryMs) {
    clear(name);
    if (isClosed) return;
    const timer = setTimeout(() => {
      timers.delete(name);
      void run(name, ring, retryMs);
    }, ms);
    timers.set(name, timer);
  }

  async function run(name: string, ring: Ring, retryMs = firstRetryMs) {
    try {
      await ring();
    } catch (error) {
      if (isClosed) return;
      if (retryMs === firstRetryMs) console.error(`[alarm] ${name} failed and will be tried again`, error);
      if (!timers.has(name)) ringIn(name, retryMs, ring, Math.min(retryMs * 2, longestRetryMs));
    }
  }

  /** `time`: milliseconds since the epoch; one that has passed rings at once. */
  function set(name: string, time: number, ring: Ring) {
    ringIn(name, Math.max(0, time - now()), ring);
  }

  /** Rings until the server stops, whether or not the last time went well. */
  function repeat(name: string, everyMs: number, ring: () => void) {
    set(name, now() + everyMs, () => {
      repeat(name, everyMs, ring);
      ring();
    });
  }

  return {
    clear,
    set,
    repeat,
    /** Rings before it returns. For what must follow now but must not break off what its caller does. */
    ringNow(name: string, ring: Ring) {
      clear(name);
      void run(name, ring);
    },
    close() {
      isClosed = true;
      for (const timer of timers.values()) clearTimeout(timer);
      timers.clear();
    },
  };
}

export type Alarms = ReturnType<typeof createAlarms>;
