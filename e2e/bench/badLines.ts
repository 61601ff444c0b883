/**
 * Two phones play every game, with bots on the other seats, over bad lines: 150 to 400 ms each way, and every 20 s a break. Says how each match ends on
 * both phones and fails when they disagree or a page reports an error. Needs a build.
 *
 *   node --import ./server/runTypeScript.mjs e2e/bench/badLines.ts
 *   node --import ./server/runTypeScript.mjs e2e/bench/badLines.ts games=chess,ludo seconds=60 latency=150 jitter=250 every=20 folder=/tmp/bad-lines
 *
 * `seconds`: what has not ended by then ends as by the match's time limit.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { standingOf } from '#rooms/lobby/result/resultPlayers.ts';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { GameDefinition } from '#rules/gameDefinition.ts';
import { waveBeams, waveTime } from '#rules/laser-runner/course.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { proceedNow } from '#server/matches/match.ts';
import { openAllGames } from '#server/rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer } from '#server/testPlayer.ts';
import { launchBrowser, type Phone } from '../kit/browser.ts';
import { drawLess } from '../kit/layableTable.ts';
import { type Line, openLine } from '../kit/line.ts';
import { boardOf, waitFor } from '../kit/matchTable.ts';
import { openAs, skipTutorials } from '../kit/player.ts';
import { type Holder, moves } from './moves.ts';

const settings = new URLSearchParams(process.argv.slice(2).join('&'));
const numberOf = (name: string, usual: number) => Number(settings.get(name) ?? usual);
const seconds = numberOf('seconds', 90);
const everySeconds = numberOf('every', 20);
const quality = { latency: numberOf('latency', 150), jitter: numberOf('jitter', 250) };
const folder = settings.get('folder') ?? '/tmp/bad-lines';
const wanted = settings.get('games')?.split(',');
const games = Object.values<GameDefinition>(gameCatalogue).filter(
  ({ slug, status, type }) => type === 'game' && status === 'active' && (!wanted || wanted.includes(slug)),
);

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

mkdirSync(folder, { recursive: true });
const server = await startTestServer();
const browser = await launchBrowser();
const { context } = server;
const { store } = context;
openAllGames(server, true);

interface Seat extends Holder {
  phone: Phone;
  line: Line;
  player: TestPlayer;
}

async function sit(player: TestPlayer, roomId: string): Promise<Seat> {
  const line = await openLine(server.url, quality);
  const phone = await openAs(browser, line, player, '/empty', { deviceScaleFactor: 1 });
  // What browsers say about requests that a break has cut.
  phone.expectedErrors.push(/net::ERR_|WebSocket connection|\[NuVaro\]/);
  await skipTutorials(phone.page, player.id);
  await drawLess(phone.page);
  await phone.page.goto(`${line.url}/rooms/${roomId}`);
  return { id: player.id, page: phone.page, phone, line, player };
}

const titles = { won: 'شما بردید', lost: 'شما باختید', draw: 'مساوی شد', none: 'نتیجه بازی' };

const breaks = [
  { name: 'silent change', make: (line: Line) => line.changeSilently() },
  {
    name: 'stall of 3 s',
    make: async (line: Line) => {
      line.stall();
      await pause(3000);
      line.move();
    },
  },
  { name: 'no network for 3 s', make: (line: Line) => line.breakFor(3000) },
];

/** Leads a runner past every wave by what the server knows of the course. */
async function runFaultlessly({ id, page }: Seat, matchId: string, isOver: () => boolean) {
  const readCourse = async () => {
    const snapshot = context.live.matches.get(matchId)?.snapshot;
    return snapshot?.gameSlug === 'laser_runner' && snapshot.data;
  };
  const { players, seed, startsAt } = await waitFor('the course', readCourse);
  const track = players.find((runner) => runner.id === id)?.track ?? 0;
  let lane = 0;
  for (let wave = 0; !isOver(); wave += 1) {
    const blocked = waveBeams(seed, wave, track).map(({ x }) => Math.sign(x));
    const free = [-1, 0, 1].find((place) => !blocked.includes(place)) ?? 0;
    await pause(startsAt + waveTime(wave) - 700 - Date.now());
    for (; lane !== free; lane += Math.sign(free - lane)) {
      await page.keyboard.press(free < lane ? 'ArrowLeft' : 'ArrowRight');
      await pause(180);
    }
  }
}

async function play(slug: string, seats: Seat[], roomId: string) {
  const [owner, guest] = seats.map(({ player }) => player.connect());
  const readRoom = () => store.rooms.get(roomId);
  await waitFor('the guest', async () => {
    guest?.emit(socketEvents.roomReady, { roomId });
    owner?.emit(socketEvents.roomStartGame, { roomId });
    await pause(500);
    return readRoom()?.matchId;
  });
  const matchId = readRoom()?.matchId ?? '';
  // From now on only the phones hold their seats.
  for (const socket of [owner, guest]) socket?.disconnect();
  await Promise.all(seats.map(({ page }) => boardOf(page).waitFor()));
  const isOver = () => readRoom()?.matchId !== matchId;
  const move = moves[slug];
  const playing = seats.map(async (seat) => {
    if (slug === 'laser_runner') return runFaultlessly(seat, matchId, isOver);
    while (!isOver()) {
      await move?.(seat).catch(() => undefined);
      await pause(300);
    }
  });
  const end = Date.now() + seconds * 1000;
  const told: string[] = [];
  for (let turn = 0; !isOver(); turn += 1) {
    await Promise.race([pause(everySeconds * 1000), Promise.all(playing)]);
    const match = store.matches.get(matchId);
    if (match && Date.now() > end) {
      store.matches.put({ ...match, endsAt: context.now() });
      proceedNow(context, matchId);
      await pause(5000);
      continue;
    }
    const chosen = breaks[turn % breaks.length];
    const unlucky = seats[Math.floor(turn / breaks.length) % seats.length];
    if (isOver() || !chosen || !unlucky) continue;
    told.push(chosen.name);
    await chosen.make(unlucky.line);
  }
  await Promise.all(playing);
  return told;
}

async function tryGame({ slug }: GameDefinition, number: number): Promise<string> {
  const [owner, guest] = [
    await signIn(server, `0912555${1000 + 2 * number}`, 'آرش'),
    await signIn(server, `0912555${1001 + 2 * number}`, 'سارا'),
  ];
  const list = (await owner.call<GameListItem[]>('GET', '/games?vip=false')).body;
  const gameId = list.find((game) => game.slug === slug)?.id;
  const { id: roomId } = (await owner.call<RoomRecord>('POST', `/games/${gameId}/rooms`, {})).body;
  await guest.call('POST', `/rooms/${roomId}/join`, {});
  const seats = [await sit(owner, roomId), await sit(guest, roomId)];
  try {
    const told = await play(slug, seats, roomId);
    const finish = store.rooms.get(roomId)?.lastFinish?.message;
    if (!finish) throw new Error('The match has no result');
    const shown = await Promise.all(
      seats.map(async ({ id, page }) => {
        const title = await page.getByRole('dialog', { name: 'نتیجه‌ی بازی' }).locator('h3').innerText();
        const expected = titles[standingOf(finish, id)];
        if (title !== expected) throw new Error(`A phone shows «${title}» instead of «${expected}»`);
        return title;
      }),
    );
    return `${shown.join(' / ')} (${told.join(', ') || 'no break'})`;
  } catch (error) {
    for (const [seat, { page }] of seats.entries()) {
      await page.screenshot({ path: join(folder, `${slug}-${seat}.png`) }).catch(() => undefined);
    }
    process.exitCode = 1;
    return `FAULT ${error instanceof Error ? error.message : error}`;
  } finally {
    for (const { line, phone } of seats) {
      await phone.close().catch((error) => {
        process.exitCode = 1;
        console.log(`${slug}: ${error.message}`);
      });
      await line.close();
    }
  }
}

for (const [number, game] of games.entries()) console.log(`${game.slug}: ${await tryGame(game, number)}`);
await browser.close();
await server.close();
