/*
 * Shows one series of probe samples as a card with counts, durations and the last result.
 * `summarizeProbeSamples` does the arithmetic, and the helpers here choose only texts and colours.
 * The summary is computed again on each render, so the card follows a running test as its
 * `samples` prop grows.
 */
import { joinClasses } from '#ui/joinClasses.ts';
import { formatProbeDuration, type ProbeSample, summarizeProbeSamples } from './samples.ts';

const failed = 'text-[#be123c]';
const muted = 'text-ink/70';

/**
 * Green is below 300 ms, amber from 300 up to but not including 1500, and red from there: 299 is
 * green, 300 amber and 1500 red. Null means there is no duration to judge, so it stays muted
 * rather than counting as fast.
 */
function probeDurationClass(ms: number | null): string {
  if (ms === null) return muted;
  if (ms < 300) return 'text-[#23701a]';
  return ms < 1500 ? 'text-[#9a5b00]' : failed;
}

/**
 * A failed sample shows the kind of failure instead of its duration, which would only say how long
 * the wait was before it failed. Before the first sample there is just a muted dash.
 */
function lastResult(last: ProbeSample | null): { text: string; look: string } {
  if (!last) return { text: '—', look: muted };
  if (last.ok)
    return { text: formatProbeDuration(last.durationMs), look: probeDurationClass(last.durationMs) };
  return { text: last.timedOut ? 'timeout' : 'خطا', look: failed };
}

interface ProbeSeriesCardProps {
  title: string;
  hint: string;
  samples: readonly ProbeSample[];
}

export function ProbeSeriesCard({ title, hint, samples }: ProbeSeriesCardProps) {
  // Failures and timeouts are counted apart. With 10 successes, 1 error and 1 timeout, `count` is
  // 12 and the third figure below adds up to 2.
  const { avg, count, fail, last, max, min, p50, p90, success, timeout } = summarizeProbeSamples(samples);
  const figures = [
    { label: 'نمونه‌ها', value: count, look: '' },
    { label: 'موفق', value: success, look: 'text-[#23701a]' },
    { label: 'خطا / تایم‌اوت', value: fail + timeout, look: failed },
  ];
  // These come from successful samples only, so a series with failures alone has null here, shown
  // as a dash in the muted colour.
  const times = [
    { label: 'min:', ms: min },
    { label: 'میانگین:', ms: avg },
    { label: 'p50:', ms: p50 },
    { label: 'p90:', ms: p90 },
    { label: 'max:', ms: max },
  ].map(({ label, ms }) => ({ label, text: formatProbeDuration(ms), look: probeDurationClass(ms) }));
  return (
    <section aria-label={title} className="rounded-2xl bg-white/80 p-3">
      <h3 className="text-sm font-extrabold">{title}</h3>
      <p className="text-xs leading-5 text-ink/70">{hint}</p>
      <dl className="mt-2 grid grid-cols-3 gap-1.5 text-center">
        {figures.map(({ label, look, value }) => (
          <div key={label} className="flex flex-col-reverse rounded-xl bg-ink/5 py-1.5">
            <dt className="text-[11px] text-ink/70">{label}</dt>
            <dd className={joinClasses('text-lg leading-6 font-extrabold tabular-nums', look)}>{value}</dd>
          </div>
        ))}
      </dl>
      <dl className="mt-2 grid grid-cols-3 gap-x-2 gap-y-1 text-xs">
        {[{ label: 'آخرین:', ...lastResult(last) }, ...times].map(({ label, look, text }) => (
          <div key={label} className="flex gap-1">
            <dt className="text-ink/70">{label} </dt>
            <dd className={joinClasses('font-extrabold tabular-nums', look)}>
              <bdi>{text}</bdi>
            </dd>
          </div>
        ))}
      </dl>
    </section>
  );
}
