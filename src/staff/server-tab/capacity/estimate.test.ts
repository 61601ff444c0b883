/*
 * Pins the capacity estimates for a common server, a small one and one so small that the floors
 * take over. Range and bottleneck are joined into one string per scenario, so a change to any cost
 * or factor is easy to spot.
 */
import { expect, test } from 'vitest';
import { estimateServerCapacity, formatUsersRange } from './estimate.ts';

const estimate = (cpuCount: number, gigabytes: number) => {
  const { hardwareNote, scenarios } = estimateServerCapacity({
    cpuCount,
    memory: { totalBytes: gigabytes * 1024 ** 3 },
  });
  const rows = scenarios.map((row) => [row.id, `${formatUsersRange(row)} ${row.bottleneck}`]);
  return { hardwareNote, scenarios, rows: Object.fromEntries(rows) };
};

test('estimates a common server', () => {
  const { hardwareNote, rows, scenarios } = estimate(4, 8);
  expect(hardwareNote).toBe('4 CPU · 8.0 GB RAM · single-process Node · approx.');
  expect(rows).toEqual({
    home_idle: '1,198 – 2,464 CPU',
    lobby: '539 – 1,078 CPU',
    turn_light: '180 – 404 CPU',
    football: '135 – 269 CPU',
    rt_10hz_light: '65 – 115 CPU',
    rt_20hz_arena: '37 – 58 CPU',
    voice_relay: '10 – 20 CPU',
  });
  // The 134 football matches are half of 269 players, rounded down.
  const assumptions = scenarios.flatMap((row) => row.assumptions);
  for (const text of ['~67-134 matches', '~32-57 matches', '~85-166 people seated']) {
    expect(assumptions).toContain(text);
  }
});

test('estimates small servers, down to the floor of each kind of load', () => {
  expect(estimate(1, 1).rows).toMatchObject({
    home_idle: '239 – 382 RAM',
    rt_10hz_light: '43 – 65 ترکیبی',
    voice_relay: '4 – 5 RAM',
  });
  // This is 32 MB and no reported core. The core count rises to 1, and both ends of the idle range
  // land on the floor of 50, which prints as a single number.
  const tiny = estimate(0, 0.03125);
  expect(tiny.hardwareNote).toContain('1 CPU · 32 MB RAM');
  expect(tiny.rows).toMatchObject({ home_idle: '~ 50 RAM', voice_relay: '~ 1 RAM' });
});
