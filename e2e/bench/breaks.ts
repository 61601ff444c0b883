/**
 * Two players open, join and leave rooms and start matches while the line of whoever taps breaks for 3 s:
 *
 *   npx tsx e2e/bench/breaks.ts
 *   npx tsx e2e/bench/breaks.ts rounds=5 milliseconds=8000 latency=200
 *
 * Needs the built client. Fails when somebody is stuck, in two rooms, or on another page than that of his room.
 */
import type { Locator, Page } from 'playwright-core';
import { cancelMatch } from '#server/rooms/leave.ts';
import { findGame, openAllGames } from '#server/rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer } from '#server/testPlayer.ts';
import { launchBrowser } from '../kit/browser.ts';
import { type Line, openLine } from '../kit/line.ts';
import { boardOf } from '../kit/matchTable.ts';
import { openAs } from '../kit/player.ts';

const settings = new URLSearchParams(process.argv.slice(2).join('&'));
const rounds = Number(settings.get('rounds') ?? 20);
const breakMs = Number(settings.get('milliseconds') ?? 3000);
const latency = Number(settings.get('latency') ?? 50);
/** The break begins up to this long before or after the tap. */
const spreadMs = 400;
/** Who sees no effect for so long taps again. */
const tapAgainMs = 10_000;
const patienceMs = 60_000;

interface Seat {
  name: string;
  player: TestPlayer;
  line: Line;
  page: Page;
}

interface Step {
  name: string;
  seat: Seat;
  /** What the player taps. */
  target: (page: Page) => Locator;
  isDone: () => Promise<boolean>;
}

const server = await startTestServer();
const { context } = server;
const { rooms } = context.store;
openAllGames(server);
const browser = await launchBrowser();
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function sit(name: string, phoneNumber: string): Promise<Seat> {
  const player = await signIn(server, phoneNumber, name);
  const line = await openLine(server.url, { latency });
  const { page } = await openAs(
    browser,
    line,
    player,
    `/games/${(await findGame(player, 'tic_tac_toe')).id}/rooms`,
  );
  return { name, player, line, page };
}

const owner = await sit('owner', '09123334401');
const guest = await sit('guest', '09123334402');
const seats = [owner, guest];

const roomsOf = ({ player }: Seat) => rooms.find('member', player.id);
const pathOf = ({ page }: Seat) => new URL(page.url()).pathname;
const isInLobby = (seat: Seat) => {
  const [room] = roomsOf(seat);
  return room !== undefined && pathOf(seat) === `/rooms/${room.id}`;
};
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

const steps: Step[] = [
  {
    name: 'open',
    seat: owner,
    target: (page) => button(page, 'Create room'),
    isDone: async () => isInLobby(owner) && (await button(owner.page, 'Start game').isVisible()),
  },
  {
    name: 'join',
    seat: guest,
    target: (page) => page.locator('li button').first(),
    isDone: async () => isInLobby(guest) && roomsOf(guest)[0] === roomsOf(owner)[0],
  },
  {
    name: 'get ready',
    seat: guest,
    target: (page) => button(page, 'من آماده‌ام!'),
    isDone: () => button(guest.page, 'نه! منصرف شدم').isVisible(),
  },
  {
    name: 'start',
    seat: owner,
    target: (page) => button(page, 'Start game'),
    isDone: async () => (await boardOf(owner.page).isVisible()) && boardOf(guest.page).isVisible(),
  },
  ...seats.map((seat) => ({
    name: `leave (${seat.name})`,
    seat,
    target: (page: Page) => button(page, 'Back'),
    isDone: async () => roomsOf(seat).length === 0 && (await button(seat.page, 'Create room').isVisible()),
  })),
];

async function until(what: string, isTrue: () => boolean | Promise<boolean>, retry = async () => {}) {
  for (const end = Date.now() + patienceMs; !(await isTrue()); await pause(50)) {
    await retry();
    if (Date.now() < end) continue;
    const places = seats.map(
      (seat) => `${seat.name} sees ${pathOf(seat)}, is in ${roomsOf(seat).map(({ id }) => id)}`,
    );
    throw new Error(`${what}: ${places.join('; ')}`);
  }
}

async function closeResult({ page }: Seat) {
  const result = page.getByRole('dialog');
  await result.waitFor();
  await result.getByRole('button', { name: 'بستن' }).tap();
  await result.waitFor({ state: 'detached' });
}

/** Takes a step during a break. Returns how long the player waited, and how often he tapped. */
async function take({ isDone, name, seat, target }: Step) {
  await until(name, () => target(seat.page).isEnabled());
  const offset = spreadMs * (2 * Math.random() - 1);
  const breaking = pause(Math.max(0, offset)).then(() => seat.line.breakFor(breakMs));
  await pause(Math.max(0, -offset));
  const startedAt = Date.now();
  let taps = 0;
  let tapAt = startedAt;
  await until(name, isDone, async () => {
    if (Date.now() < tapAt) return;
    const isTapped = await target(seat.page)
      .tap({ timeout: 1000 })
      .then(
        () => true,
        () => false,
      );
    if (isTapped) [taps, tapAt] = [taps + 1, Date.now() + tapAgainMs];
  });
  const waitedMs = Date.now() - startedAt;
  await breaking;
  const crowded = seats.find((other) => roomsOf(other).length > 1);
  if (crowded) throw new Error(`${name}: ${crowded.name} is in two rooms`);
  return { taps, waitedMs };
}

const results = new Map<string, { taps: number; waitedMs: number }[]>(steps.map(({ name }) => [name, []]));
let faults = 0;
for (let round = 1; round <= rounds; round += 1) {
  try {
    for (const step of steps) {
      results.get(step.name)?.push(await take(step));
      if (step.name !== 'start') continue;
      const [room] = roomsOf(owner);
      if (room) cancelMatch(context, room);
      await until('back to the lobby', () => seats.every(isInLobby));
      await Promise.all(seats.map(closeResult));
    }
  } catch (error) {
    faults += 1;
    console.log(`FAULT in round ${round}: ${error instanceof Error ? error.message : error}`);
    for (const { name, page } of seats) await page.screenshot({ path: `/tmp/breaks-${round}-${name}.png` });
    break;
  }
}
for (const [name, taken] of results) {
  const waits = taken.map(({ waitedMs }) => waitedMs / 1000).sort((a, b) => a - b);
  const again = taken.filter(({ taps }) => taps > 1).length;
  const [median = 0, slowest = 0] = [waits[Math.floor(waits.length / 2)], waits.at(-1)];
  console.log(
    `${name}: ${waits.length} times, ${median.toFixed(1)} s (median), ${slowest.toFixed(1)} s (slowest), ${again} tapped again`,
  );
}
await browser.close();
for (const { line } of seats) await line.close();
await server.close();
process.exitCode = faults;
