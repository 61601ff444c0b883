/*
 * Checks the verdict for combinations of the three series, and the summary figures the verdict
 * rests on. Short lists of outcomes are turned into samples and summarized by the real code, so
 * the tests cover both modules together.
 */
import { expect, test } from 'vitest';
import { diagnoseServerTest } from './diagnose.ts';
import { formatProbeDuration, type ProbeSample, summarizeProbeSamples } from './samples.ts';

/**
 * Failures get 45,000 ms in `sampleOf`, so a summary that wrongly counted their durations would
 * show up as far too slow.
 */
type Outcome = number | 'timeout' | 'error';

/** A number is the duration of a success. */
const sampleOf = (outcome: Outcome): ProbeSample => ({
  at: 0,
  ok: typeof outcome === 'number',
  durationMs: typeof outcome === 'number' ? outcome : 45_000,
  timedOut: outcome === 'timeout',
  error: typeof outcome === 'number' ? null : outcome,
  statusCode: null,
});
const summary = (outcomes: Outcome[]) => summarizeProbeSamples(outcomes.map(sampleOf));

/**
 * Each fragment occurs in just one of the verdicts, so finding it identifies the sentence without
 * repeating it in full.
 */
const texts = {
  nothing: 'هنوز نمونه‌ای',
  ownWay: 'کُندی از مسیر اینترنت شما',
  downloadHost: 'مشکل از خود هاست دانلود',
  api: 'مسیر تا سرور ابری کُند شده',
  both: 'هر دو مسیر کُند',
  fine: 'پایدار و سریع بودند',
  unclear: 'اعداد بالا را',
};

// The columns are the expected verdict, then API, browser and server outcomes. In the case [80,
// 2100, 2200] the median is 2100, just above the 2000 ms limit, so one fast download does not hide
// a slow way.
test.each<[keyof typeof texts, api: Outcome[], browser: Outcome[], server: Outcome[]]>([
  ['nothing', [], [], []],
  ['fine', [50, 60], [80], [40]],
  ['fine', [50], [], [40]],
  ['ownWay', [50], [2500], [40]],
  ['ownWay', [50], [2500], ['error']],
  ['downloadHost', [50], [2500], [3000]],
  ['downloadHost', [50], ['error'], ['timeout']],
  ['api', [1600], [80], [40]],
  ['api', ['timeout'], [80], [40]],
  ['both', [1600], [2500], [40]],
  ['both', [1600], [80, 2100, 2200], [3000]],
  ['unclear', [50], [80], [3000]],
  // What gave no answer at all is not praised.
  ['unclear', [50], ['error'], [40]],
  ['unclear', ['error'], [80], [40]],
  ['unclear', [50], [80], ['error']],
  ['unclear', [1600], ['error'], [40]],
])('finds "%s" for API %j, browser %j, server %j', (expected, api, browser, server) => {
  expect(diagnoseServerTest(summary(api), summary(browser), summary(server))).toContain(texts[expected]);
});

test('takes times from successes only, and percentiles by the nearest rank', () => {
  // Ten successes out of order, with two failures among them. By nearest rank p50 is the 5th
  // smallest, 5, and p90 the 9th, 9; the mean is 55 / 10 = 5.5.
  const outcomes: Outcome[] = [10, 9, 8, 7, 6, 'timeout', 5, 4, 3, 2, 1, 'error'];
  expect(summary(outcomes)).toMatchObject({
    count: 12,
    success: 10,
    fail: 1,
    timeout: 1,
    min: 1,
    max: 10,
    avg: 5.5,
    p50: 5,
    p90: 9,
    last: { error: 'error' },
  });
  // The unit is chosen before rounding: 999.6 is still below 1000 and reads "1000ms", while 1000
  // itself reads "1.00s".
  expect([null, 999.6, 1000, 1254].map(formatProbeDuration)).toEqual(['—', '1000ms', '1.00s', '1.25s']);
});
