import { z } from 'zod';

export const playersInMatch = 6;

export const jobShape = z.object({
  url: z.string(),
  privateKey: z.string(),
  /** Every six players in a row share a match. */
  players: z.array(z.object({ id: z.string(), token: z.string() })),
});
export type RealtimeJob = z.infer<typeof jobShape>;

/** Measurements since the last report. */
export const driverReportShape = z.object({
  /** Histogram of the time between two snapshots, index in whole milliseconds. */
  gaps: z.array(z.number()),
});

export const serverReportShape = z.object({
  matches: z.number(),
  /** Histogram of how late ticks began, index in whole milliseconds. */
  late: z.array(z.number()),
  /** Skipped ticks. */
  leftOut: z.number(),
  cpuSeconds: z.number(),
  /** CPU time as a share of one core. */
  load: z.number(),
  /** Lowest memory use since the last report, in megabytes. */
  memory: z.number(),
});
export const portShape = z.object({ port: z.number() });

const longest = 1000;

/** Histogram of durations in whole milliseconds. */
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
