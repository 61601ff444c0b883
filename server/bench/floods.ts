// Lets one player flood the server in every way, by one socket and by 200, while others play, and prints a table:
//   npx tsx server/bench/floods.ts [part of the flood's name]
// Starts its own server on this machine and ends by itself, after some minutes.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import type { GameEventsMessage } from '#rules/records/match.ts';
import { openRoom, type Seat, send, start } from '../rooms/testTable.ts';
import { ServerProcess } from '../serverProcess.ts';
import { createDevice, createPlayer, type TestPlayer } from '../testPlayer.ts';
import { addAbsentPlayers, enrol } from './enrol.ts';
import { type Job, type Report, reportShape } from './floods/job.ts';
import { otherFloods, packetFloods } from './floods/kinds.ts';
import { anyMove } from './ticTacToe.ts';

const seconds = 4;
const pauseMs = 500;
const allowed = { medianMs: 50, slowestMs: 1000, mebibytes: 600 };

const [part = ''] = process.argv.slice(2);
const names = [...packetFloods.keys(), ...otherFloods].filter((name) => name.includes(part));
/**
 * The first row has no flood and serves for comparison. Each flood then gets two rows, so three
 * floods make seven.
 */
const rows = [null, ...names].flatMap((flood) =>
  (flood ? [1, 200] : [0]).map((sockets) => ({ flood, sockets })),
);

/** One of 20,000 players, with 1,000 friends. */
function enrolObserver() {
  const [observer] = enrol(dataFolder, device, 1, { role: 'observer' });
  if (!observer) throw new Error('Nobody was enrolled.');
  addAbsentPlayers(dataFolder, 20_000, observer, 1000);
  return observer;
}

const device = createDevice();
const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-bench-'));
/**
 * A row uses up to four players: two for tic-tac-toe, and for a flood the attacker and his
 * neighbour.
 */
const players = enrol(dataFolder, device, rows.length * 4);
/**
 * Must stay below `device` and `dataFolder`, which the function reads, and above the start of the
 * server, because enrolment writes to the store directly.
 */
const observer = enrolObserver();
const server = await ServerProcess.start(dataFolder);

function nextPair(): TestPlayer[] {
  return players.splice(0, 2).map(({ id, token }) => createPlayer(server, { token, user: { id } }, device));
}

/**
 * Reads the resident memory of the server process from Linux's /proc, which gives it in kB: 204800
 * becomes 200.
 */
const mebibytesNow = () =>
  Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${server.pid}/status`, 'utf8'))?.[1]) / 1024;

/** The other phone shows the move, or it was refused because the round had just ended. */
function outcome(mover: Seat, other: Seat, id: string) {
  return new Promise<boolean>((resolve) => {
    // Takes both listeners off whichever event came first, so that they don't pile up from move to
    // move.
    const finish = (isShown: boolean) => {
      other.socket.off('game:events', hear);
      mover.socket.off('game:rejected', miss);
      resolve(isShown);
    };
    const hear = ({ events }: GameEventsMessage) => events[0]?.actionId === id && finish(true);
    const miss = () => finish(false);
    other.socket.on('game:events', hear);
    mover.socket.on('game:rejected', miss);
  });
}

/** Moves one after another; each takes until the other phone shows it. */
async function keepMoving(seats: Seat[], isOver: () => boolean, times: number[]) {
  while (!isOver()) {
    const move = seats[0]?.state && anyMove(seats[0].state);
    const mover = seats.find(({ player }) => player.id === move?.userId);
    // Without a mover this finds the first seat, so the condition below checks all three.
    const other = seats.find((seat) => seat !== mover);
    if (move && mover && other) {
      const sentAt = performance.now();
      // The move is sent before `outcome` adds its listeners, but nothing is awaited in between,
      // so no answer can be handled too early.
      const isShown = await outcome(mover, other, send(mover, 'tic_tac_toe:place', move.payload));
      // Refused moves are left out of the times.
      if (isShown) times.push(performance.now() - sentAt);
    }
    await wait(100);
  }
}

async function keepCalling(player: TestPlayer, isOver: () => boolean, times: number[]) {
  while (!isOver()) {
    const sentAt = performance.now();
    const { status } = await player.call('GET', '/auth/me');
    if (status !== 200) throw new Error(`A bystander's call was refused: ${status}.`);
    times.push(performance.now() - sentAt);
    await wait(20);
  }
}

/** Seats the attacker beside another player, and returns where he is. */
async function prepare(flood: string) {
  const seats = await openRoom(nextPair(), 'volleyball');
  const [own, other] = seats;
  if (!own || !other) throw new Error('Nobody sits there.');
  // Listens before the message is sent, so that its echo, which carries the id, cannot be missed.
  const written = new Promise<{ id: string }>((resolve) => own.socket.once('chat:new-message', resolve));
  own.socket.emit('chat:send', { roomId: own.roomId, message: 'سلام' });
  const { id: messageId } = await written;
  // Only packet floods whose place is a match need a running one. For the others the attacker
  // stays in the waiting room.
  if (packetFloods.get(flood)?.place === 'match') await start(seats);
  const { matchId, roomId } = own;
  own.socket.close();
  return { attacker: own.player, other, place: { roomId, matchId, messageId, otherId: other.player.id } };
}

async function attack(job: Job, running: ChildProcess[]): Promise<Report> {
  const driver = fork(fileURLToPath(new URL('floods/driver.ts', import.meta.url)));
  running.push(driver);
  driver.send(job);
  // Takes the first message of the driver as its report, and the shape check rejects anything
  // else.
  const [report] = await once(driver, 'message');
  return reportShape.parse(report);
}

/**
 * Kept outside `measure`, so that the `finally` at the end can stop the drivers even when a row
 * throws.
 */
const running: ChildProcess[] = [];

/**
 * Measures one row: a tic-tac-toe pair plays and calls while the flood runs beside it, or for the
 * same few seconds without one.
 */
async function measure({ flood, sockets }: (typeof rows)[number]) {
  const seats = await openRoom(nextPair(), 'tic_tac_toe', { rounds: 10, boardSize: 3, privateRoom: false });
  await start(seats);
  const target = flood ? await prepare(flood) : null;
  // Lost connections are counted for the players and the attacker's neighbour, not for the
  // attacker.
  const others = [...seats, ...(target ? [target.other] : [])];
  let lost = 0;
  for (const { socket } of others) {
    socket.on('disconnect', () => {
      lost += 1;
    });
  }
  let isOver = false;
  let mebibytes = 0;
  const calls: number[] = [];
  const moves: number[] = [];
  const sampling = setInterval(() => {
    mebibytes = Math.max(mebibytes, mebibytesNow());
  }, 100);
  const playing = [
    keepMoving(seats, () => isOver, moves),
    ...seats.map(({ player }) => keepCalling(player, () => isOver, calls)),
  ];
  const report =
    target && flood
      ? await attack(
          {
            url: server.url,
            privateKey: device.privateKey,
            attacker: { id: target.attacker.id, token: target.attacker.token },
            observer,
            flood,
            sockets,
            place: target.place,
            seconds,
          },
          running,
        )
      : await wait(seconds * 1000, null);
  isOver = true;
  // Lets the moves and calls under way finish before their sockets are closed.
  await Promise.all(playing);
  clearInterval(sampling);
  // Copies the count before the sockets close below, since closing them fires 'disconnect' too.
  const result = { lost, heard: target?.other.heard.length ?? 0 };
  for (const { socket } of others) socket.close();
  await wait(pauseMs);
  return { flood, sockets, report, calls, moves, mebibytes, ...result };
}

type Row = Awaited<ReturnType<typeof measure>>;

const sorted = (times: number[]) => [...times].sort((a, b) => a - b);
/**
 * The upper middle of an even number. Without a single time it is infinite, so a row in which
 * nothing got through misses the goals.
 */
const median = (times: number[]) => sorted(times)[times.length >> 1] ?? Number.POSITIVE_INFINITY;
const slowest = (times: number[]) => sorted(times).at(-1) ?? Number.POSITIVE_INFINITY;

function isGood({ calls, lost, mebibytes, moves }: Row): boolean {
  const isQuick = [calls, moves].every(
    (times) => median(times) < allowed.medianMs && slowest(times) < allowed.slowestMs,
  );
  // A single lost connection fails the row, however quick the rest was.
  return isQuick && lost === 0 && mebibytes < allowed.mebibytes;
}

const widths = [42, 8, 8, 8, 14, 14, 7, 8, 6, 4];
/**
 * Names are padded on the right, all other columns on the left so that the numbers line up.
 */
const line = (cells: (string | number)[]) =>
  cells
    .map((cell, index) => (index ? `${cell}`.padStart(widths[index] ?? 0) : `${cell}`.padEnd(42)))
    .join('');

try {
  console.log('Others: median / slowest, in ms. "heard": messages that the attacker\'s neighbour received.');
  console.log(line(['flood', 'sockets', 'sent', 'cut off', 'calls', 'moves', 'heard', 'MB', 'lost', '']));
  let failures = 0;
  for (const row of rows) {
    const result = await measure(row);
    const { calls, flood, heard, lost, mebibytes, moves, report, sockets } = result;
    const pair = (times: number[]) => `${median(times).toFixed(1)} / ${slowest(times).toFixed(0)}`;
    if (!isGood(result)) failures += 1;
    console.log(
      line([
        flood ?? 'none',
        sockets,
        report?.sent ?? 0,
        report?.cutOff ?? 0,
        pair(calls),
        pair(moves),
        heard,
        mebibytes.toFixed(0),
        lost,
        isGood(result) ? '' : ' !',
      ]),
    );
  }
  console.log(failures ? `${failures} rows miss the goals.` : 'Every row meets the goals.');
  // Sets the code without leaving, so that the `finally` still stops the drivers and the server.
  process.exitCode = failures ? 1 : 0;
} finally {
  for (const driver of running) driver.kill();
  await server.close();
}
// Ends with the code set above, even if open handles would keep the process alive.
process.exit();
