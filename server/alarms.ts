type Callback = () => void | Promise<void>;

const firstRetryMs = 1000;
const longestRetryMs = 4000;
/** Timers set for longer fire at once. */
const longestTimerMs = 2 ** 31 - 1;

/**
 * Named timers; setting a name again replaces its timer. They are not persisted: after a restart they are set again
 * from the store. A callback that fails, for example on a full disk, is retried until it succeeds, so it must read the
 * current state from the store.
 */
export function createAlarms(now: () => number) {
  const timers = new Map<string, NodeJS.Timeout>();
  let isClosed = false;

  function clear(name: string) {
    clearTimeout(timers.get(name));
    timers.delete(name);
  }

  function schedule(name: string, ms: number, callback: Callback, retryMs = firstRetryMs) {
    clear(name);
    if (isClosed) return;
    const timer = setTimeout(
      () => {
        if (ms > longestTimerMs) return schedule(name, ms - longestTimerMs, callback, retryMs);
        timers.delete(name);
        void run(name, callback, retryMs);
      },
      Math.min(ms, longestTimerMs),
    );
    timers.set(name, timer);
  }

  async function run(name: string, callback: Callback, retryMs = firstRetryMs) {
    try {
      await callback();
    } catch (error) {
      if (isClosed) return;
      if (retryMs === firstRetryMs) console.error(`[alarm] ${name} failed and will be tried again`, error);
      if (!timers.has(name)) schedule(name, retryMs, callback, Math.min(retryMs * 2, longestRetryMs));
    }
  }

  /** `time`: milliseconds since the epoch; with a past time it runs at once. */
  function set(name: string, time: number, callback: Callback) {
    schedule(name, Math.max(0, time - now()), callback);
  }

  /** Runs until the server stops, even when a call fails. */
  function repeat(name: string, everyMs: number, callback: () => void) {
    set(name, now() + everyMs, () => {
      repeat(name, everyMs, callback);
      callback();
    });
  }

  return {
    clear,
    set,
    repeat,
    /** Runs `callback` before it returns. A failure is retried later and not thrown to the caller. */
    runNow(name: string, callback: Callback) {
      clear(name);
      void run(name, callback);
    },
    close() {
      isClosed = true;
      for (const timer of timers.values()) clearTimeout(timer);
      timers.clear();
    },
  };
}

export type Alarms = ReturnType<typeof createAlarms>;
