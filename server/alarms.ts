type Ring = () => void | Promise<void>;

const firstRetryMs = 1000;
const longestRetryMs = 4000;

/**
 * Named timers; setting a name again replaces its timer. They are not persisted: after a restart they are set again
 * from the store. A callback that fails, for example on a full disk, is retried until it succeeds, so `ring` must read
 * the current state from the store.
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

  /** `time`: milliseconds since the epoch; a past time rings at once. */
  function set(name: string, time: number, ring: Ring) {
    ringIn(name, Math.max(0, time - now()), ring);
  }

  /** Rings until the server stops, even when a call fails. */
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
    /** Runs `ring` before it returns. A failure is retried later and not thrown to the caller. */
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
