/*
 * Runs a timed series of connection checks and hands the growing sample lists to React. Each round
 * probes the API and the download host from the browser, and asks the server for a probe of its
 * own, all at the same time. One AbortController per test, held in a ref, ties the loop, its
 * pauses and the stop function together.
 */
import { useEffect, useRef, useState } from 'react';
import { startLongTask } from '#core/appPause.ts';
import { readSessionToken } from '#core/session/store.ts';
import { apiHealthUrl, probeFromServer, sleepAbortable, timedProbe, withoutEndingSlashes } from './probes.ts';
import type { ProbeSample } from './samples.ts';

export const serverTestSeconds = 620;
const serverTestPauseMs = 2000;
const tickMs = 250;

interface ProbeSeries {
  api: ProbeSample[];
  browserDownload: ProbeSample[];
  serverDownload: ProbeSample[];
}

const noSamples: ProbeSeries = { api: [], browserDownload: [], serverDownload: [] };

/** Repeats rounds of three probes until the time is over or the test is stopped. */
export function useServerTest(downloadHostPublicBaseUrl: string | undefined) {
  const [isRunning, setRunning] = useState(false);
  const [elapsed, setElapsed] = useState(0);
  const [series, setSeries] = useState(noSamples);
  const running = useRef<AbortController | null>(null);
  // A ref, so that a round can change the target for the next one without a render. While it is
  // empty the browser's download probe is left out.
  const downloadTarget = useRef('');

  useEffect(() => {
    if (!downloadHostPublicBaseUrl) return;
    downloadTarget.current = `${withoutEndingSlashes(downloadHostPublicBaseUrl)}/robots.txt`;
  }, [downloadHostPublicBaseUrl]);
  // Leaving the page ends the loop through the same signal as stopping by hand.
  useEffect(() => () => running.current?.abort(), []);

  const runProbeRound = async (token: string, signal: AbortSignal) => {
    const target = downloadTarget.current;
    const [api, browserDownload, fromServer] = await Promise.all([
      timedProbe(apiHealthUrl(), 'readable', signal),
      target ? timedProbe(target, 'opaque', signal) : null,
      probeFromServer(token, signal),
    ]);
    // Results of an aborted round are dropped; otherwise they could land in the lists that a newer
    // test has just emptied.
    if (signal.aborted) return;
    // The address reported by the server replaces the configured one from the next round on.
    if (fromServer.downloadUrl) downloadTarget.current = fromServer.downloadUrl;
    setSeries((held) => ({
      api: [...held.api, api],
      browserDownload: browserDownload ? [...held.browserDownload, browserDownload] : held.browserDownload,
      serverDownload: [...held.serverDownload, fromServer.sample],
    }));
  };

  const runServerTest = async () => {
    running.current?.abort();
    const test = new AbortController();
    const { signal } = test;
    running.current = test;
    setRunning(true);
    setElapsed(0);
    setSeries(noSamples);
    const token = readSessionToken();
    const endLongTask = startLongTask();
    const startedAt = Date.now();
    const passedMs = () => Date.now() - startedAt;
    // Reads the clock rather than counting ticks, so late ticks cause no drift. The cap matters
    // when the last round runs past the end.
    const showElapsed = () => setElapsed(Math.min(serverTestSeconds, Math.floor(passedMs() / 1000)));
    const ticker = setInterval(showElapsed, tickMs);
    while (!signal.aborted && passedMs() < serverTestSeconds * 1000) {
      await runProbeRound(token, signal);
      const leftMs = serverTestSeconds * 1000 - passedMs();
      if (signal.aborted || leftMs <= 0) break;
      // With 1500 ms left the pause is 1500 ms, not 2000.
      await sleepAbortable(Math.min(serverTestPauseMs, leftMs), signal);
    }
    clearInterval(ticker);
    endLongTask();
    // A newer test has its own clock.
    if (running.current !== test) return;
    showElapsed();
    setRunning(false);
  };

  return { isRunning, elapsed, series, runServerTest, stop: () => running.current?.abort() };
}
