/**
 * Runs one job at a time. The owners of the jobs take turns, so that many jobs of one owner do not delay the others.
 *
 *     const runInTurn = createJobQueue();
 *     const pixels = await runInTurn(user.id, () => measure(picture));
 */
export function createJobQueue() {
  const waiting = new Map<string, (() => Promise<void>)[]>();
  let isWorking = false;

  async function workOff() {
    if (isWorking) return;
    isWorking = true;
    for (const [owner, jobs] of waiting) {
      await jobs.shift()?.();
      // Who is put in again comes last, and the loop reaches him, too.
      waiting.delete(owner);
      if (jobs.length > 0) waiting.set(owner, jobs);
    }
    isWorking = false;
  }

  return function runInTurn<Result>(owner: string, job: () => Promise<Result>): Promise<Result> {
    return new Promise((resolve, reject) => {
      // Also a job that throws at once only fails.
      const run = () => Promise.resolve().then(job).then(resolve, reject);
      const jobs = waiting.get(owner);
      if (jobs) jobs.push(run);
      else waiting.set(owner, [run]);
      void workOff();
    });
  };
}
