import { appendFileSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';

const minuteMs = 60_000;

/**
 * Ids of proofs that have served, by the minute in which they were made. Each minute has a small file too, so
 * that a restart forgets none. `oldest` gives the time before which a proof is refused anyway.
 */
export function openUsedProofs(dataFolder: string, oldest: () => number) {
  const folder = join(dataFolder, 'used-proofs');
  mkdirSync(folder, { recursive: true });
  const fileOf = (minute: number) => join(folder, String(minute));
  const used = new Map(
    readdirSync(folder).map((name) => {
      const minute = Number(name);
      return [minute, new Set(readFileSync(fileOf(minute), 'latin1').split('\n'))];
    }),
  );

  function startMinute(minute: number): Set<string> {
    const past = [...used.keys()].filter((known) => (known + 1) * minuteMs < oldest());
    for (const known of past) {
      used.delete(known);
      rmSync(fileOf(known));
    }
    const ids = new Set<string>();
    used.set(minute, ids);
    return ids;
  }

  /** False when the id has served before. */
  return function use(madeAt: number, id: string): boolean {
    const minute = Math.floor(madeAt / minuteMs);
    const ids = used.get(minute) ?? startMinute(minute);
    if (ids.has(id)) return false;
    ids.add(id);
    // A disk that was full may have left half a line.
    appendFileSync(fileOf(minute), `\n${id}`);
    return true;
  };
}
