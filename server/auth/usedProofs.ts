import { appendFileSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';

const minuteMs = 60_000;

/**
 * Ids of used proofs, grouped by the minute in which they were made. Each minute also has a small file, so they survive
 * a restart. `oldest` returns the time before which proofs are refused anyway.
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
      // A full disk may have left none.
      rmSync(fileOf(known), { force: true });
    }
    const ids = new Set<string>();
    used.set(minute, ids);
    return ids;
  }

  let isComplete = true;

  /** False when the id was used before. */
  return function use(madeAt: number, id: string): boolean {
    const minute = Math.floor(madeAt / minuteMs);
    const ids = used.get(minute) ?? startMinute(minute);
    if (ids.has(id)) return false;
    ids.add(id);
    try {
      // The line break comes first: a full disk may have left an incomplete line.
      appendFileSync(fileOf(minute), `\n${id}`);
      isComplete = true;
    } catch (error) {
      // Staff have to get in to free space. Only a restart forgets the id, for some minutes.
      if (isComplete) console.error('[auth] used proofs cannot be written', error);
      isComplete = false;
    }
    return true;
  };
}
