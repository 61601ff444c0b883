// How evenly hokm's deal and a card's flight are drawn, at pixel ratio 1: npx tsx e2e/bench/hokmFrames.ts
// Needs a built client and a quiet machine.
import type { Page } from 'playwright-core';
import { type HokmServerState, hokm } from '#server/games/hokm/hokm.ts';
import { LayableTable } from '../kit/layableTable.ts';

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Times between the frames of the next moments, in milliseconds. */
async function measure(page: Page, what: string, ms: number, act: () => void) {
  // Not awaited yet: the page has to be collecting frames before `act` changes the table, or the
  // first frames of the movement would be missed.
  const frames = page.evaluate(
    (ms) =>
      new Promise<number[]>((resolve) => {
        const times: number[] = [];
        const look = (time: number) => {
          times.push(time);
          // The first time is just the starting point, so there is one gap fewer than times: 0, 16
          // and 33 give 16 and 17.
          if (time - (times[0] ?? time) < ms) requestAnimationFrame(look);
          else resolve(times.slice(1).map((next, index) => next - (times[index] ?? next)));
        };
        requestAnimationFrame(look);
      }),
    ms,
  );
  // Empties the list that the init script fills with the duration of each frame callback, so that
  // the figures printed below belong to this measurement.
  await page.evaluate('cost.length=0');
  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Profiler.enable');
  await cdp.send('Profiler.start');
  act();
  // Sorted upwards, which makes the last gap the longest.
  const gaps = (await frames).sort((a, b) => a - b);
  // Gaps of 16, 17 and 17 ms add up to 50 ms, which gives 60 frames a second.
  const rate = (1000 * gaps.length) / gaps.reduce((sum, gap) => sum + gap, 0);
  // At 60 Hz a frame takes about 17 ms, so one skipped frame makes a gap of about 33 ms and counts
  // as late.
  const late = gaps.filter((gap) => gap > 25).length;
  const { profile } = await cdp.send('Profiler.stop');
  // Adds up the time per function: each sample gives its time delta, in microseconds, to the
  // function that was running, and dividing by 1000 makes it milliseconds. The end of the URL and
  // the column keep functions with the same name apart.
  const self = new Map<string, number>();
  const dt = profile.timeDeltas ?? [];
  const by = new Map(profile.nodes.map((n) => [n.id, n]));
  profile.samples?.forEach((id, i) => {
    const n = by.get(id)!;
    const k = `${n.callFrame.functionName}:${n.callFrame.url.slice(-20)}:${n.callFrame.columnNumber}`;
    self.set(k, (self.get(k) ?? 0) + (dt[i] ?? 0) / 1000);
  });
  console.log(
    [...self]
      .sort((a, b) => b[1] - a[1])
      .slice(0, 9)
      .map(([k, v]) => `${k} ${v.toFixed(0)}`)
      .join(' | '),
  );
  console.log(
    'renderer',
    await page.evaluate(() => {
      const c = document.querySelector('.hokm-canvas canvas') as HTMLCanvasElement;
      // A canvas that already has another kind of context returns null for '2d', so the last value
      // tells whether the cards are drawn in 2D.
      return [c.width, c.height, !!c.getContext('2d')].join();
    }),
    await page.evaluate('[cost.length, cost.reduce((a,b)=>a+b,0)/cost.length, Math.max(...cost)].join()'),
  );
  console.log(
    `${what}: ${rate.toFixed(1)} frames a second, ${late} of ${gaps.length} late, longest ${gaps.at(-1)?.toFixed(0)} ms`,
  );
}

const game = await LayableTable.open<HokmServerState>('hokm_pasoor', ['رضا', 'مینا']);
try {
  const [{ page, player }, ...others] = game.table.seats;
  const settings = JSON.stringify({ graphicsQuality: 'optimized', graphicsQualityManual: true });
  await page.evaluate((settings) => localStorage.setItem('nuvaro-settings', settings), settings);
  // esbuild wraps functions in a call of `__name`, which does not exist in the page.
  await page.addInitScript(
    'globalThis.__name = (named) => named; const r=requestAnimationFrame; globalThis.cost=[]; globalThis.requestAnimationFrame=(f)=>r((t)=>{const a=performance.now(); f(t); cost.push(performance.now()-a)})',
  );
  // The init script takes effect on a new load, and the stored settings survive it.
  await page.reload();
  await game.table.start();
  // The other players' pages are emptied once the match runs, so that they take no drawing time
  // from the measured one.
  for (const other of others) await other.page.goto('about:blank');
  await pause(3000);
  const control = await page.context().newCDPSession(page);
  await control.send('Emulation.setDeviceMetricsOverride', {
    width: 390,
    height: 844,
    deviceScaleFactor: 1,
    mobile: true,
  });
  await pause(1000);
  // Worked out at each call. 30 s ahead lies well beyond the 2200 ms in which the deal is
  // measured.
  const restart = () => new Date(Date.now() + 30_000).toISOString();
  const { id } = player;
  await measure(page, 'table at rest', 1500, () => {});
  await measure(page, 'deal', 2200, () => game.lay((state) => ({ ...state, turnStartedAt: restart() })));
  const moment = { now: Date.now(), random: Math.random };
  // Moves the match on one step and hands the turn to another player before the flights are
  // measured.
  game.lay((state) => ({ ...hokm.onDue(state, moment), currentTurnUserId: others[0]?.player.id ?? id }));
  await pause(1500);
  for (const flight of [1, 2, 3]) {
    // Each flight takes the current time, because `moment.now` stays at the time it was made.
    await measure(page, `flight ${flight}`, 400, () =>
      game.lay((state) => hokm.onDue(state, { ...moment, now: Date.now() })),
    );
    // Keeps the rest of one flight out of the next measurement.
    await pause(400);
  }
} finally {
  await game.close();
}
