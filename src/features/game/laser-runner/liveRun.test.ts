/*
 * Checks how `LiveRun` joins server snapshots with the user's own actions that are not confirmed
 * yet. Times are passed in as plain numbers, so no test has to wait.
 */
import { expect, it } from 'vitest';
import { createRunner } from '#rules/laser-runner/runner.ts';
import type { LaserRunnerRunner } from '#rules/records/realtime.ts';
import { LiveRun } from './liveRun.ts';

const startsAt = 10_000;
const players = [{ id: 'sara' }, { id: 'reza' }];

/**
 * `own` overrides fields of sara's runner, to play a server that has heard an action or seen a
 * fall.
 */
const snapshot = (tick: number, serverTime: number, own: Partial<LaserRunnerRunner> = {}) => ({
  tick,
  serverTime,
  data: {
    players: [{ ...createRunner('sara', 0), ...own }, createRunner('reza', 1)],
    count: 2,
    startsAt,
    seed: 5,
  },
});

/**
 * Sara's move to the right is shown but not confirmed. Made at 12 000 with a start at 10 000, it
 * counts as 2000 in the course's time.
 */
function runRight() {
  const run = new LiveRun(players, 'sara');
  run.take(snapshot(1, 11_000));
  run.act({ action: 'right', at: 12_000, seq: 7 });
  return run;
}

it('stands still until the first snapshot, and then until the start', () => {
  const run = new LiveRun(players, 'sara');
  expect(run.canAct(Date.now())).toBe(false);
  run.take(snapshot(1, 7000));
  expect([run.canAct(9999), run.canAct(10_000)]).toEqual([false, true]);
  expect(new LiveRun(players, 'a watcher').canAct(20_000)).toBe(false);
});

// The action is kept at an age of 549 ms and dropped at 550.
it('shows an action at once and keeps it until the server has applied it, but not for long', () => {
  const run = runRight();
  expect(run.own).toMatchObject({ lane: 1, movedAt: 2000 });
  run.take(snapshot(2, 12_549));
  expect(run.own).toMatchObject({ lane: 1, movedAt: 2000 });
  run.take(snapshot(3, 12_550));
  expect(run.own?.lane).toBe(0);
});

// A snapshot with `seq` 7 has already heard action 7, so its lane wins.
it('follows the server where it has decided otherwise', () => {
  const heard = runRight();
  heard.take(snapshot(2, 12_100, { seq: 7 }));
  expect(heard.own?.lane).toBe(0);
  const fallen = runRight();
  fallen.take(snapshot(2, 12_100, { alive: false }));
  expect(fallen.own).toMatchObject({ alive: false, lane: 0 });
});

// An equal tick is refused like a lower one.
it('takes no older snapshot, except after a reconnection', () => {
  const run = runRight();
  expect([run.take(snapshot(1, 12_100)), run.take(snapshot(0, 12_100))]).toEqual([false, false]);
  run.restart();
  expect(run.take(snapshot(0, 12_100))).toBe(true);
  expect(run.own?.lane).toBe(0);
});
