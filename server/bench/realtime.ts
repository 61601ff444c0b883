// Plays 100 real-time matches of 6 players at 40 ticks a second and prints how late the ticks were:
//   npx tsx server/bench/realtime.ts [matches] [seconds]
// With 600 seconds it shows whether memory use stays constant. Starts its own server on this machine and ends by
// itself.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { loadavg, tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { z } from 'zod';
import { runTypeScript } from '../serverProcess.ts';
import { createDevice } from '../testPlayer.ts';
import { enrol } from './enrol.ts';
import { driverReportShape, playersInMatch, portShape, serverReportShape } from './realtimeJob.ts';

const [matches = 100, seconds = 60] = process.argv.slice(2).map(Number);
const drivers = 4;
const periodSeconds = Math.min(60, seconds);
const patienceMs = 120_000;

const running: ChildProcess[] = [];
function run(file: string, ...flags: string[]) {
  const execArgv = runTypeScript('main.ts').slice(0, 2);
  const child = fork(fileURLToPath(new URL(file, import.meta.url)), flags, { execArgv });
  running.push(child);
  return child;
}

function hear<T>(child: ChildProcess, shape: z.ZodType<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error('A process of the measurement has ended.'));
    child.once('exit', fail);
    child.once('message', (message) => {
      child.off('exit', fail);
      resolve(shape.parse(message));
    });
  });
}

function ask<T>(child: ChildProcess, shape: z.ZodType<T>): Promise<T> {
  const answer = hear(child, shape);
  child.send({});
  return answer;
}

const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);
const share = (part: number, whole: number) => `${((100 * part) / whole).toFixed(2)} %`;

async function measure(server: ChildProcess, players: ChildProcess[]) {
  const ticks = await ask(server, serverReportShape);
  const heard = await Promise.all(players.map((driver) => ask(driver, driverReportShape)));
  const gaps = heard.reduce<number[]>((sum, { gaps }) => gaps.map((count, ms) => count + (sum[ms] ?? 0)), []);
  return { ...ticks, gaps };
}

function tell({ gaps, late, leftOut, load, matches, memory }: Awaited<ReturnType<typeof measure>>) {
  const due = total(late) + leftOut;
  const even = total(gaps.slice(40, 60));
  console.log(
    [
      `${matches} matches`,
      `${share(total(late.slice(0, 10)), due)} of ${due} ticks began within 10 ms`,
      `${leftOut} left out`,
      `${share(even, total(gaps))} of ${total(gaps)} snapshots came 40 to 60 ms after the last`,
      `server ${load.toFixed(2)} cores, ${memory.toFixed(0)} MB`,
      `machine's load ${loadavg()[0]?.toFixed(1)}`,
    ].join('; '),
  );
}

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-bench-'));
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
try {
  const device = createDevice();
  const people = enrol(dataFolder, device, matches * playersInMatch);
  const server = run('realtimeServer.ts', dataFolder);
  const { port } = await hear(server, portShape);
  const own = playersInMatch * Math.ceil(matches / drivers);
  const players = Array.from({ length: drivers }, (_, index) => {
    const driver = run('realtimeDriver.ts');
    driver.send({
      url: `http://127.0.0.1:${port}`,
      privateKey: device.privateKey,
      players: people.slice(index * own, (index + 1) * own),
    });
    return driver;
  });
  const patience = Date.now() + patienceMs;
  while ((await measure(server, players)).matches < matches) {
    if (Date.now() > patience) throw new Error('The matches did not begin.');
    await wait(500);
  }
  await wait(3000);
  await measure(server, players);
  for (let passed = 0; passed < seconds; passed += periodSeconds) {
    await wait(periodSeconds * 1000);
    tell(await measure(server, players));
  }
} finally {
  for (const child of running) child.kill();
  await Promise.all(running.map((child) => child.exitCode ?? once(child, 'exit')));
  rmSync(dataFolder, { recursive: true });
}
