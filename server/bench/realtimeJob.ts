import { z } from 'zod';

export const playersInMatch = 6;

export const jobShape = z.object({
  url: z.string(),
  privateKey: z.string(),
  /** Six by six they play. */
  players: z.array(z.object({ id: z.string(), token: z.string() })),
});
export type RealtimeJob = z.infer<typeof jobShape>;

/** What was measured since the last report. */
export const driverReportShape = z.object({
  /** Snapshots that came this many milliseconds after the one before, by whole milliseconds. */
  gaps: z.array(z.number()),
});

export const serverReportShape = z.object({
  matches: z.number(),
  /** Ticks that began this many milliseconds late, by whole milliseconds. */
  late: z.array(z.number()),
  /** Ticks that were left out. */
  leftOut: z.number(),
  /** Share of one core. */
  load: z.number(),
  /** Least used memory, in megabytes. */
  memory: z.number(),
});
export const portShape = z.object({ port: z.number() });

const longest = 1000;

/** How often something took how long, in whole milliseconds. */
export function createTally() {
  let counts = new Array<number>(longest + 1).fill(0);
  return {
    add(ms: number) {
      const slot = Math.min(longest, Math.max(0, Math.floor(ms)));
      counts[slot] = (counts[slot] ?? 0) + 1;
    },
    take() {
      const taken = counts;
      counts = new Array<number>(longest + 1).fill(0);
      return taken;
    },
  };
}
