/**
 * Starts the platform as a newcomer does, signs in and plays every game for a minute with bots:
 *
 *   npx tsx e2e/bench/everyGame.ts
 *   npx tsx e2e/bench/everyGame.ts games=chess,ludo seconds=20 phones=1 screen=360x640 folder=/tmp/played
 *   npx tsx e2e/bench/everyGame.ts games=chess until=result seconds=300
 *
 * `until=result` plays one match to its end, however long it takes; `seconds` then only spaces the pictures.
 *
 * The folder gets pictures and the server's output. Fails when a game cannot be played or a page reports an error.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { GameDefinition } from '#rules/gameDefinition.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { signIn, type TestPlayer } from '#server/testPlayer.ts';
import { launchBrowser, openPhone, signInOnPage } from '../kit/browser.ts';
import { boardOf, waitFor } from '../kit/matchTable.ts';
import { chooseQuality, skipTutorials } from '../kit/player.ts';
import { type Holder, moves } from './moves.ts';

const root = fileURLToPath(new URL('../..', import.meta.url));
/**
 * The arguments are joined into one query string, so `games=chess seconds=20` is read as
 * `games=chess&seconds=20`, and their order does not matter.
 */
const settings = new URLSearchParams(process.argv.slice(2).join('&'));
const folder = settings.get('folder') ?? '/tmp/every-game';
const seconds = Number(settings.get('seconds') ?? 60);
const phoneCount = Number(settings.get('phones') ?? 2);
/**
 * `screen=360x640` becomes 360 and 640. Without the setting the list is empty and both defaults
 * apply.
 */
const [width = 390, height = 844] = settings.get('screen')?.split('x').map(Number) ?? [];
const playable = Object.values<GameDefinition>(gameCatalogue).filter(
  ({ status, type }) => type === 'game' && status === 'active',
);
const wanted = settings.get('games')?.split(',');
/**
 * Without `games=` every playable game is taken. A slug that is not among the playable ones
 * matches nothing.
 */
const games = playable.filter(({ slug }) => !wanted || wanted.includes(slug));
const untilResult = settings.get('until') === 'result';
/** Drawing without a graphics card takes its time. */
const patienceMs = 120_000;
/**
 * Lies inside the folder that is emptied at the start, so each run begins without the accounts of
 * the last one.
 */
const dataFolder = join(folder, 'data');

async function startServer() {
  // Port 0 lets the system choose a free port. The address is therefore known only from what the
  // server prints.
  const flags = ['--port', '0', '--host', '127.0.0.1', '--data', dataFolder];
  const server = spawn('npm', ['start', '--', ...flags], { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] });
  let output = '';
  for (const stream of [server.stdout, server.stderr]) {
    stream.on('data', (text) => {
      // The whole output is kept, not only the latest piece, because a line may arrive in several
      // pieces and may be searched for long after it was printed.
      output += text;
      writeFileSync(join(folder, 'server.log'), output);
    });
  }
  // Polls the collected output and returns the first group of the earliest match. The pattern must
  // have a group, and must be narrow enough that no older line fits it.
  const readLog = (pattern: RegExp, limitMs?: number) =>
    waitFor(`${pattern} of the server`, async () => output.match(pattern)?.[1], limitMs);
  const url = await readLog(/is ready: (http\S+)/, 600_000);
  // The leading zero is dropped and `\S*` takes any prefix, so 09121234567 is also found when it
  // is printed as +989121234567. Since the earliest match wins, a second code for the same number
  // would not be seen.
  const readCode = (phone: string) =>
    readLog(new RegExp(`code for \\S*${phone.replace(/^0/, '')}: (\\d{6})`));
  return { url, readCode, process: server };
}

type Server = Awaited<ReturnType<typeof startServer>>;

/** An administrator, who lets the players into the games for subscribers. */
async function createAdministrator(server: Server): Promise<TestPlayer> {
  const phone = '09121110000';
  const administrator = await signIn(server, phone, 'مدیر');
  // The event `close` passes the exit code first. Waiting for it makes sure that the command has
  // finished before anybody acts as administrator.
  const [code] = await once(
    spawn('npm', ['run', '--silent', 'make-admin', '--', phone, '--data', dataFolder], { cwd: root }),
    'close',
  );
  if (code !== 0) throw new Error('make-admin failed');
  return administrator;
}

/**
 * The player must have signed in before, or he is not in the list. Numbers are compared without
 * their first digit, so a country code in the record does not matter. The returned id is what the
 * phone later uses to recognise its own turn.
 */
async function openEveryGame(administrator: TestPlayer, phone: string): Promise<string> {
  const { body } = await administrator.call<AdminUserRecord[]>('GET', '/admin/users');
  const id = body.find((user) => user.phone?.endsWith(phone.slice(1)))?.id;
  if (!id) throw new Error(`${phone} is in no list`);
  await administrator.call('PATCH', `/admin/users/${id}/super-vip`, { superVip: true });
  await administrator.call('POST', `/admin/users/${id}/subscription`, { days: 1 });
  return id;
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

/** Goes from the home page into a match. */
async function openMatch(page: Page, { name, superVip }: GameDefinition) {
  await button(page, superVip ? 'VIP' : 'START').tap();
  await page.locator('.game-card', { hasText: name }).tap();
  await button(page, 'Create room').tap();
  await start(page);
}

/** Waits in the lobby for bots and starts. */
async function start(page: Page) {
  await button(page, 'Start game').tap();
  await boardOf(page).waitFor();
  await page.getByText('در حال آماده‌سازی بازی').waitFor({ state: 'hidden' });
}

/** Plays until the board has been shown for long enough, if need be in several matches. */
async function play(player: Holder, { slug }: GameDefinition) {
  const { page } = player;
  const move = moves[slug];
  if (!move) throw new Error('Nobody knows how to play it');
  const takePicture = (name: string) => page.screenshot({ path: join(folder, `${slug}-${name}.png`) });
  // Time without a visible board is not counted as played, so a second limit is needed. With 60
  // seconds it is 5 * 60 + 120 = 420 seconds; a match played to its result gets an hour.
  const giveUpAt = Date.now() + (untilResult ? 3_600_000 : 5 * seconds * 1000 + patienceMs);
  let [matches, pictures, played] = [1, 0, 0];
  while (untilResult || played < seconds * 1000) {
    if (Date.now() > giveUpAt) throw new Error(`The board was shown for ${Math.round(played / 1000)} s only`);
    const begin = Date.now();
    if (await boardOf(page).isVisible()) {
      // Spaces the pictures by a fifth of the wanted time: with 60 seconds they are due at 0, 12,
      // 24, 36 and 48 seconds of play. With `until=result` they go on every 12 seconds.
      if (played >= (pictures * seconds * 1000) / 5) {
        pictures += 1;
        await takePicture(String(pictures));
      }
      await move(player).catch(async (error) => {
        // The match may end in the middle of a move.
        if (await boardOf(page).isVisible()) throw error;
      });
      await page.waitForTimeout(300);
      // Counts the move and the pause after it, but only for rounds that began with a visible
      // board.
      played += Date.now() - begin;
    } else if (await button(page, 'Back to lobby').isVisible()) {
      console.log(`${slug}: the page missed the end of a match`);
      await button(page, 'Back to lobby').tap();
    } else if (page.url().endsWith('/game')) {
      // The match page is open but shows no board yet. This wait is not counted as played;
      // `giveUpAt` ends it if the board never comes.
      await page.waitForTimeout(300);
    } else {
      await page.waitForTimeout(1500);
      await takePicture(`result-${matches}`);
      // After a match the page has to be back at its room, such as /rooms/ab-12. Any other address
      // means that no further match can be started from here.
      if (!/\/rooms\/[\w-]+$/.test(page.url())) throw new Error('He lost his seat');
      if (untilResult) return matches;
      await page.keyboard.press('Escape');
      await start(page);
      matches += 1;
    }
  }
  await takePicture('last');
  return matches;
}

async function tryGame(browser: Browser, server: Server, administrator: TestPlayer, game: GameDefinition) {
  // The index comes from all playable games, not from the chosen ones, so a game has the same
  // number whichever games are asked for, and phones that play at once never share an account.
  // Index 3 gives 09122221003.
  const phoneNumber = `0912222${1000 + playable.indexOf(game)}`;
  const phone = await openPhone(browser, server.url, { deviceScaleFactor: 1, viewport: { width, height } });
  const { page } = phone;
  page.setDefaultTimeout(patienceMs);
  try {
    await signInOnPage(page, server, phoneNumber, 'آرش');
    const id = await openEveryGame(administrator, phoneNumber);
    await skipTutorials(page, id);
    await chooseQuality(page, 'optimized');
    await page.goto(`${server.url}/games`);
    await openMatch(page, game);
    const matches = await play({ page, id }, game);
    await phone.close();
    return `played, ${matches} matches`;
  } catch (error) {
    // A page that is already broken may refuse the picture. That error is dropped so that the
    // first one is reported.
    await page.screenshot({ path: join(folder, `${game.slug}-fault.png`) }).catch(() => {});
    await page.context().close();
    // The fault is returned as text, not thrown: a rejection would end the `Promise.all` below
    // while other games are still being played.
    return `FAULT ${error instanceof Error ? error.message : error}`;
  }
}

// Deletes everything in the folder that `folder=` names, so it must not hold anything else of
// value.
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
const server = await startServer();
const browser = await launchBrowser();
const administrator = await createAdministrator(server);
/**
 * The queue that all phones share. `shift` runs without a pause in between, so no game is taken
 * twice, and a phone that finishes early takes the next one.
 */
const waiting = [...games];
await Promise.all(
  Array.from({ length: phoneCount }, async () => {
    for (let game = waiting.shift(); game; game = waiting.shift()) {
      const outcome = await tryGame(browser, server, administrator, game);
      console.log(`${game.slug}: ${outcome}`);
      // Only sets the exit code, so that the remaining games are still played and the browser and
      // server are closed.
      if (outcome.startsWith('FAULT')) process.exitCode = 1;
    }
  }),
);
await browser.close();
server.process.kill('SIGTERM');
// `close` comes after the output streams have ended, so the log is complete by then.
await once(server.process, 'close');
console.log(`Pictures and the server's output: ${folder}`);
