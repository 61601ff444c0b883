// How evenly hokm's deal and a card's flight are drawn, at pixel ratio 1: npx tsx e2e/bench/hokmFrames.ts
// Needs a built client and a quiet machine.
import type { Page } from 'playwright-core';
import { type HokmServerState, hokm } from '#server/games/hokm/hokm.ts';
import { LayableTable, lowerQuality } from '../kit/layableTable.ts';

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Times between the frames of the next moments, in milliseconds. */
async function measure(page: Page, what: string, ms: number, act: () => unknown) {
  // Not awaited yet: the page has to be watching its frames before `act` sets the movement off.
  const frames = page.evaluate(
    (ms) =>
      new Promise<number[]>((resolve) => {
        const times: number[] = [];
        const look = (time: number) => {
          times.push(time);
          // Runs until `ms` have passed since the first frame, then turns the times into gaps.
          // Times 0, 16 and 50 give the gaps 16 and 34.
          if (time - (times[0] ?? time) < ms) requestAnimationFrame(look);
          else resolve(times.slice(1).map((next, index) => next - (times[index] ?? next)));
        };
        requestAnimationFrame(look);
      }),
    ms,
  );
  act();
  const gaps = (await frames).sort((a, b) => a - b);
  // Frames divided by the time they took together: gaps of 16, 16 and 34 ms give 3000 / 66 = 45.5
  // frames a second.
  const rate = (1000 * gaps.length) / gaps.reduce((sum, gap) => sum + gap, 0);
  // At 60 frames a second a gap is about 16.7 ms and one skipped frame makes it about 33 ms, so 25
  // ms separates the two.
  const late = gaps.filter((gap) => gap > 25).length;
  console.log(
    `${what}: ${rate.toFixed(1)} frames a second, ${late} of ${gaps.length} late, longest ${gaps.at(-1)?.toFixed(0)} ms`,
  );
}

const game = await LayableTable.open<HokmServerState>('hokm_pasoor', ['رضا', 'مینا'], lowerQuality);
try {
  const [{ page, player }, ...others] = game.table.seats;
  // esbuild wraps functions in a call of `__name`, which does not exist in the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  // An init script only runs when a page loads, so the page that is already open has to load
  // again.
  await page.reload();
  await game.table.start();
  // The other players' pages leave the game, so that their drawing does not compete with the
  // measured page.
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
  // Puts the start of the turn 30 seconds ahead, well beyond the time for which the deal is
  // measured.
  const restart = () => new Date(Date.now() + 30_000).toISOString();
  const { id } = player;
  await measure(page, 'table at rest', 1500, () => {});
  await measure(page, 'deal', 2200, () => game.lay((state) => ({ ...state, turnStartedAt: restart() })));
  const moment = { now: Date.now(), random: Math.random };
  // Moves the game on from the deal and gives the turn to another seat, so the measured player is
  // not the one to act.
  await game.lay((state) => ({
    ...hokm.onDue(state, moment),
    currentTurnUserId: others[0]?.player.id ?? id,
  }));
  await pause(1500);
  for (const flight of [1, 2, 3]) {
    await measure(page, `flight ${flight}`, 400, () =>
      game.lay((state) => hokm.onDue(state, { ...moment, now: Date.now() })),
    );
    await pause(400);
  }
} finally {
  await game.close();
}
