/** A retry failed too. After a new release only a reload of the page helps. */
export const isStuck = (failures = 0) => failures > 1;

const firstPauseMs = 1000;
const longestPauseMs = 15_000;

/**
 * Repeats a failed load after growing pauses. `goesOn` is called after each failure; the load rejects once it returns
 * false.
 */
export async function loadPatiently<Loaded>(
  load: () => Promise<Loaded>,
  goesOn: (failures: number, error: unknown) => boolean,
): Promise<Loaded> {
  let pauseMs = firstPauseMs;
  for (let failures = 1; ; failures += 1) {
    try {
      return await load();
    } catch (error) {
      if (!goesOn(failures, error)) throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
    pauseMs = Math.min(2 * pauseMs, longestPauseMs);
  }
}

/** Tries of a file that may be gone for good, as after a new release: a minute and a half. */
export const mostTries = 9;

export const loadCode = <Module>(
  load: () => Promise<Module>,
  onFailure: (failures: number, error: unknown) => void,
): Promise<Module> =>
  loadPatiently(load, (failures, error) => {
    onFailure(failures, error);
    return failures < mostTries;
  });
