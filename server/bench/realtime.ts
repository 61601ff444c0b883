// Plays 100 real-time matches of 6 players at 40 ticks a second and prints how late the ticks were:
//   npx tsx server/bench/realtime.ts [matches] [seconds]
// With 600 seconds it shows whether memory use stays constant. Starts its own server on this machine and ends by
// itself.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { loadavg, setPriority, tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { z } from 'zod';
import { runTypeScript } from '../serverProcess.ts';
import { createDevice } from '../testPlayer.ts';
import { enrol } from './enrol.ts';
import { driverReportShape, playersInMatch, portShape, serverReportShape } from './realtimeJob.ts';

const [matches = 100, seconds = 60] = process.argv.slice(2).map(Number);
/** Few processes: waking one that sleeps costs the server more than writing to one that is busy. */
const drivers = 2;
/** The server comes first, as on a machine of its own; then the drivers, then all else that runs here. */
const serverPriority = -10;
const driverPriority = -5;
/**
 * The run is made of whole periods, each with a line of its own: 600 seconds give ten lines, 30
 * seconds give one, and 90 give two full minutes.
 */
const periodSeconds = Math.min(60, seconds);
const patienceMs = 120_000;

const running: ChildProcess[] = [];
function run(file: string, priority: number, ...flags: string[]) {
  const execArgv = runTypeScript('main.ts').slice(0, 2);
  // PROF holds Node flags separated by spaces, such as --cpu-prof. They reach the server alone,
  // not the drivers.
  if (process.env.PROF && file === 'realtimeServer.ts') execArgv.push(...process.env.PROF.split(' '));
  const child = fork(fileURLToPath(new URL(file, import.meta.url)), flags, { execArgv });
  // Noted before anything below can fail, so that the final block ends this child too.
  running.push(child);
  try {
    setPriority(child.pid ?? 0, priority);
  } catch {
    console.warn('Only root can put the measurement first: other programs will disturb it.');
  }
  return child;
}

/**
 * Takes the child's next message, whichever it is, and checks it against the shape. Messages carry
 * no kind, so only one answer of a child may be awaited at a time. If the child ends first, the
 * promise is rejected instead of waiting on.
 */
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

/**
 * Listens before it sends, so the answer cannot be missed. The message is empty because its
 * arrival alone is the question.
 */
function ask<T>(child: ChildProcess, shape: z.ZodType<T>): Promise<T> {
  const answer = hear(child, shape);
  child.send({});
  return answer;
}

const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);
const share = (part: number, whole: number) => `${((100 * part) / whole).toFixed(2)} %`;

/**
 * Each report empties the counts of the process that gives it, so every call also begins a new
 * period. The drivers' histograms become one.
 */
async function measure(server: ChildProcess, players: ChildProcess[]) {
  const ticks = await ask(server, serverReportShape);
  const heard = await Promise.all(players.map((driver) => ask(driver, driverReportShape)));
  // Adds slot by slot: [1, 2] and [3, 4] become [4, 6]. The first histogram meets an empty sum,
  // hence the 0.
  const gaps = heard.reduce<number[]>((sum, { gaps }) => gaps.map((count, ms) => count + (sum[ms] ?? 0)), []);
  return { ...ticks, gaps };
}

function tell({
  gaps,
  late,
  leftOut,
  cpuSeconds,
  load,
  matches,
  memory,
}: Awaited<ReturnType<typeof measure>>) {
  const begun = total(late);
  // A tick that was left out counts as one that did not begin in time: 2,390 begun and 10 left out
  // make 2,400 due.
  const due = begun + leftOut;
  // Slots 40 to 59 hold the gaps from 40 ms to just under 60 ms.
  const even = total(gaps.slice(40, 60));
  console.log(
    [
      `${matches} matches`,
      `${share(total(late.slice(0, 10)), due)} of ${due} ticks began within 10 ms`,
      `${leftOut} left out`,
      `${share(even, total(gaps))} of ${total(gaps)} snapshots came 40 to 60 ms after the last`,
      `server ${load.toFixed(2)} cores, ${((cpuSeconds * 1e6) / begun).toFixed(0)} µs of CPU time a tick, ${memory.toFixed(0)} MB`,
      `machine's load ${loadavg()[0]?.toFixed(1)}`,
    ].join('; '),
  );
}

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-bench-'));
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
try {
  const device = createDevice();
  const people = enrol(dataFolder, device, matches * playersInMatch);
  const server = run('realtimeServer.ts', serverPriority, dataFolder);
  const { port } = await hear(server, portShape);
  // A driver gets whole matches, since six players in a row share one. Of 101 matches the first
  // driver plays 51 with 306 players, and the slice leaves 50 for the second.
  const own = playersInMatch * Math.ceil(matches / drivers);
  const players = Array.from({ length: drivers }, (_, index) => {
    const driver = run('realtimeDriver.ts', driverPriority);
    // The first message to a driver has to be its job, because it takes all later ones for
    // questions.
    driver.send({
      url: `http://127.0.0.1:${port}`,
      privateKey: device.privateKey,
      players: people.slice(index * own, (index + 1) * own),
    });
    return driver;
  });
  const patience = Date.now() + patienceMs;
  // Asks until all matches run at the same time. What was counted meanwhile is dropped with each
  // answer.
  while ((await measure(server, players)).matches < matches) {
    if (Date.now() > patience) throw new Error('The matches did not begin.');
    await wait(500);
  }
  await wait(3000);
  // The result is not shown: this call empties the counts, so that the first period holds nothing
  // of the start.
  await measure(server, players);
  for (let passed = 0; passed < seconds; passed += periodSeconds) {
    await wait(periodSeconds * 1000);
    tell(await measure(server, players));
  }
} finally {
  for (const child of running) child.kill();
  // The folder can go only after the processes have ended, since the server works in it until
  // then.
  await Promise.all(running.map((child) => child.exitCode ?? once(child, 'exit')));
  rmSync(dataFolder, { recursive: true });
}
