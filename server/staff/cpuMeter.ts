import { cpus } from 'node:os';
import { performance } from 'node:perf_hooks';
import type { Alarms } from '../alarms.ts';

interface Sample {
  at: number;
  /** Milliseconds of work of all processors together since the machine started. */
  busyMs: number;
}

const sampleEveryMs = 1000;
const windowMs = 10_000;

function takeSample(): Sample {
  // Without the idle time: the system's idle time leaves out the time that it waits for disks.
  const busy = cpus().map(({ times: { irq, nice, sys, user } }) => user + nice + sys + irq);
  return { at: performance.now(), busyMs: busy.reduce((sum, ms) => sum + ms, 0) };
}

/** Returns the machine's processor use during the last ten seconds, in percent of all processors. */
export function createCpuMeter(alarms: Alarms): () => number {
  let samples = [takeSample()];
  alarms.repeat('cpu-sample', sampleEveryMs, () => {
    const newest = takeSample();
    samples = [...samples.filter(({ at }) => at >= newest.at - windowMs - sampleEveryMs / 2), newest];
  });
  return () => {
    const newest = takeSample();
    const oldest = samples[0] ?? newest;
    const availableMs = (newest.at - oldest.at) * cpus().length;
    if (availableMs <= 0) return 0;
    return Math.min(100, Math.max(0, (100 * (newest.busyMs - oldest.busyMs)) / availableMs));
  };
}
