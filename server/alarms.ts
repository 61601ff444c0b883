/** Timers by name: setting one again moves it. What they stand for is kept in the store, so a restart sets them anew. */
export function createAlarms(now: () => number) {
  const timers = new Map<string, NodeJS.Timeout>();
  let isClosed = false;

  function clear(name: string) {
    clearTimeout(timers.get(name));
    timers.delete(name);
  }

  /** `time`: milliseconds since the epoch; one that has passed rings at once. */
  function set(name: string, time: number, ring: () => void | Promise<void>) {
    clear(name);
    if (isClosed) return;
    const timer = setTimeout(
      async () => {
        timers.delete(name);
        try {
          await ring();
        } catch (error) {
          console.error(`[alarm] ${name} failed`, error);
        }
      },
      Math.max(0, time - now()),
    );
    timers.set(name, timer);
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
    close() {
      isClosed = true;
      for (const timer of timers.values()) clearTimeout(timer);
      timers.clear();
    },
  };
}

export type Alarms = ReturnType<typeof createAlarms>;
