/**
 * Opens the app in an old Chrome and in the installed one, and puts their pictures side by side:
 *
 *   npx tsx e2e/bench/oldChrome.ts 106 /tmp/old-chrome
 *
 * Fails when the old one reports an error. Its program, from an npm package that has versions since 106, stays in the
 * folder, so that other commands and tests can use it:
 *
 *   CHROMIUM=/tmp/old-chrome/chromium-106 npx tsx e2e/bench/everyGame.ts
 *
 * Needs the built client.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { type Browser, chromium, type Page } from 'playwright-core';
import sharp from 'sharp';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { ServerProcess } from '#server/serverProcess.ts';
import { signIn } from '#server/testPlayer.ts';
import { launchBrowser, openPhone, signInOnPage } from '../kit/browser.ts';
import { openAs } from '../kit/player.ts';

const [version = '106', target = '/tmp/old-chrome'] = process.argv.slice(2);
const folder = resolve(target);

/** Unpacks the program and the libraries with which it draws WebGL; returns its path. */
function fetchChrome(): string {
  const program = join(folder, `chromium-${version}`);
  if (existsSync(program)) return program;
  const run = (command: string, ...args: string[]) =>
    execFileSync(command, args, { cwd: folder, encoding: 'utf8' }).trim();
  const archive = run('npm', 'pack', '--silent', `@sparticuz/chromium@${version}`).split('\n').at(-1) ?? '';
  run('tar', '-xzf', archive);
  const unpack = (name: string) => brotliDecompressSync(readFileSync(join(folder, 'package/bin', name)));
  writeFileSync(join(folder, 'libraries.tar'), unpack('swiftshader.tar.br'));
  run('tar', '-xf', 'libraries.tar');
  writeFileSync(program, unpack('chromium.br'), { mode: 0o755 });
  for (const name of [archive, 'package', 'libraries.tar']) rmSync(join(folder, name), { recursive: true });
  return program;
}

const screen = { deviceScaleFactor: 1 };

async function photograph(page: Page): Promise<Buffer> {
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  // Pictures and movements of the page end.
  await page.waitForTimeout(2500);
  return page.screenshot();
}

/** Pictures of signing in, of what a new player sees then, and of the main pages and a lobby. */
async function visitApp(browser: Browser, server: ServerProcess, seat: number): Promise<Buffer[]> {
  const newcomer = await openPhone(browser, server.url, screen);
  const pictures = [await photograph(newcomer.page)];
  await signInOnPage(newcomer.page, server, `0912555300${seat}`);
  pictures.push(await photograph(newcomer.page));
  await newcomer.close();

  const player = await signIn(server, `0912555310${seat}`, 'آرش');
  const [game] = (await player.call<GameListItem[]>('GET', '/games?vip=false')).body;
  const room = (await player.call<RoomRecord>('POST', `/games/${game?.id}/rooms`, {})).body;
  const { page, close } = await openAs(browser, server, player, '/empty', screen);
  for (const path of ['/games/list', '/shop', '/chat', '/profile', `/rooms/${room.id}`]) {
    await page.goto(server.url + path);
    pictures.push(await photograph(page));
  }
  await close();
  return pictures;
}

mkdirSync(folder, { recursive: true });
const server = await ServerProcess.start();
const browsers = [
  await chromium.launch({ executablePath: fetchChrome(), args: ['--no-sandbox'] }),
  await launchBrowser(),
];
try {
  const rows: Buffer[][] = [];
  for (const [seat, browser] of browsers.entries()) rows.push(await visitApp(browser, server, seat));
  const pairs = rows.flatMap((row, y) => row.map((input, x) => ({ input, left: x * 400, top: y * 854 })));
  const file = join(folder, `chrome-${version}.png`);
  const paper = { width: 400 * rows[0]!.length, height: 1708, channels: 3 as const, background: '#fff' };
  await sharp({ create: paper }).composite(pairs).png().toFile(file);
  console.log(`Chrome ${version} above, the installed one below: ${file}`);
} finally {
  await Promise.all([...browsers, server].map((opened) => opened.close()));
}
