// The server that realtime.ts measures: `walkers` replaces volleyball.
import type { World, WorldStart } from '../realtime/game.ts';
import { realtimeGames } from '../realtime/games.ts';
import { startServer } from '../server.ts';
import { createTally, serverReportShape } from './realtimeJob.ts';
import { walkers } from './walkers.ts';

const usualSeconds = 1 / 40;
const late = createTally();
let leftOut = 0;

/** Records how late each tick begins, before the game runs. */
function timed(start: WorldStart): World {
  const world = walkers.begin(start);
  // Difference between this process's clock and that of the match, both in milliseconds. If the
  // match is at 5 when performance.now() is 1005, it is 1000; a tick for moment 30 that begins at
  // 1033 is then 3 ms late.
  const clock = performance.now() - start.now;
  // Bound, because it is called below as a plain function but needs its world.
  const tick = world.tick.bind(world);
  world.tick = (moment) => {
    late.add(performance.now() - clock - moment.now);
    // A tick that covers several periods stands for those skipped: 0.075 s are three periods, so
    // two were left out.
    leftOut += Math.round(moment.seconds / usualSeconds) - 1;
    tick(moment);
  };
  return world;
}

// Set before the server starts, so that no match can begin with another game under this slug.
realtimeGames.set('volleyball', { ...walkers, begin: timed });
const dataFolder = process.argv[2] ?? '';
const server = await startServer({
  port: 0,
  host: '127.0.0.1',
  page: null,
  isProduction: false,
  dataFolder,
});

const usedMemory = () => process.memoryUsage().heapUsed / 1e6;
let memory = usedMemory();
setInterval(() => {
  // The lowest sample comes closest to what remains after garbage collection.
  memory = Math.min(memory, usedMemory());
}, 250);

let since = { cpu: process.cpuUsage(), time: performance.now() };
process.on('message', () => {
  const { system, user } = process.cpuUsage(since.cpu);
  const cpuSeconds = (system + user) / 1e6;
  const load = cpuSeconds / ((performance.now() - since.time) / 1000);
  const matches = server.context.live.matches.size;
  process.send?.(serverReportShape.parse({ matches, late: late.take(), leftOut, cpuSeconds, load, memory }));
  leftOut = 0;
  memory = usedMemory();
  since = { cpu: process.cpuUsage(), time: performance.now() };
});
process.on('disconnect', () => process.exit());
// Sent last, when the listener above is ready, since questions may follow as soon as the port is
// known.
process.send?.({ port: server.port });
