/**
 * Turns the results of repeated probes into the figures and texts of a report. A summary is
 * computed afresh from the whole list and keeps no state: the times of the successful samples are
 * sorted once, and the extremes, the mean and the percentiles all read that one ascending list.
 */
export interface ProbeSample {
  /** Milliseconds since the epoch. */
  at: number;
  ok: boolean;
  durationMs: number;
  timedOut: boolean;
  error: string | null;
  statusCode: number | null;
}

export interface ProbeSummary {
  count: number;
  success: number;
  /** Failures that are no time-out. */
  fail: number;
  timeout: number;
  /** The times are those of the successful samples; null without one. */
  min: number | null;
  max: number | null;
  avg: number | null;
  p50: number | null;
  p90: number | null;
  last: ProbeSample | null;
}

/** Nearest rank in an ascending list. */
export function percentileOf(ascending: readonly number[], fraction: number): number | null {
  // Ten values at 0.9 give index 8, the ninth value. An empty list leads to index -1, which holds
  // nothing, hence null.
  const rank = Math.ceil(ascending.length * fraction) - 1;
  return ascending[Math.min(ascending.length - 1, Math.max(0, rank))] ?? null;
}

/**
 * Expects samples in the order they were taken, because `last` is simply the final element. The
 * three outcome counts add up to `count` as long as no sample is both ok and timed out.
 */
export function summarizeProbeSamples(samples: readonly ProbeSample[]): ProbeSummary {
  const durations = samples
    .filter(({ ok }) => ok)
    .map(({ durationMs }) => durationMs)
    .sort((a, b) => a - b);
  const sum = durations.reduce((total, ms) => total + ms, 0);
  return {
    count: samples.length,
    success: durations.length,
    fail: samples.filter(({ ok, timedOut }) => !ok && !timedOut).length,
    timeout: samples.filter(({ timedOut }) => timedOut).length,
    min: durations[0] ?? null,
    max: durations.at(-1) ?? null,
    avg: durations.length > 0 ? sum / durations.length : null,
    p50: percentileOf(durations, 0.5),
    p90: percentileOf(durations, 0.9),
    last: samples.at(-1) ?? null,
  };
}

/** "340ms", "1.25s". */
export function formatProbeDuration(ms: number | null): string {
  if (ms === null) return '—';
  return ms >= 1000 ? `${(ms / 1000).toFixed(2)}s` : `${Math.round(ms)}ms`;
}
