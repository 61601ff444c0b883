// Photographs the running app on four phones, for README.md: npx tsx art/make.ts phones
// Needs Chromium and the built client. "phones home hokm" photographs only these anew. The processor draws the 3D scene,
// so it takes some minutes.
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { createHokmDeck, getPlayableHokmCards } from '#rules/hokm/cards.ts';
import { getNextHokmPlayer } from '#rules/hokm/hokm.ts';
import { shuffle } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import { type State as ChessMatch, chess } from '#server/games/chess/chess.ts';
import { type HokmServerState, hokm } from '#server/games/hokm/hokm.ts';
import { Court } from '#server/games/volleyball/court.ts';
import { advance, announceState } from '#server/matches/match.ts';
import { signIn, startTestServer } from '#server/testPlayer.ts';
import { startWithBots } from '../../e2e/kit/botMatch.ts';
import { launchBrowser } from '../../e2e/kit/browser.ts';
import { chooseQuality, openAs } from '../../e2e/kit/player.ts';

const target = fileURLToPath(new URL('phones.webp', import.meta.url));
const sheets = fileURLToPath(new URL('../sheets/phones/', import.meta.url));
const screen = { width: 360, height: 779 };
const cornerRadius = 34;
const frameWidth = 11;
const gap = 26;
/** Until pictures are loaded, scenes drawn and animations over, also on a busy machine. */
const restMs = 15_000;

const server = await startTestServer();
const browser = await launchBrowser();
const { context } = server;
const { matches, users } = context.store;

// The players have this bot's picture and take its place.
const model = users.find('role', 'bot').find(({ fullName }) => fullName === 'Arash');
if (!model) throw new Error('There is no such bot');
const { avatarUrl } = model;
users.delete(model.id);
let players = 0;

/** Each phone has a player of its own, who has been here for some weeks. */
async function createPlayer() {
  players += 1;
  const player = await signIn(server, `+98912000000${players}`, 'آرش');
  server.give(player, { avatarUrl, xp: 5400, gem: 640, castleLevel: 4, xpMinerLevel: 2, gemMinerLevel: 2 });
  return player;
}

async function photograph(page: Page): Promise<Buffer> {
  await page.waitForTimeout(restMs);
  const picture = await page.screenshot({ timeout: 300_000 });
  await page.context().close();
  return picture;
}

async function photographHome(): Promise<Buffer> {
  const { page } = await openAs(browser, server, await createPlayer(), '/games');
  await page.getByRole('button', { name: 'START' }).waitFor();
  return photograph(page);
}

async function startMatch(slug: string) {
  const player = await createPlayer();
  const prepare = (page: Page) => chooseQuality(page, 'high');
  return { player, ...(await startWithBots(browser, server, player, { slug, prepare })) };
}

/** `change` turns the first state of the match into the one to show. */
async function photographMatch<State extends GameState>(
  slug: string,
  change: (state: State, userId: UserId) => State,
) {
  const { page, player, readMatch } = await startMatch(slug);
  const match = readMatch();
  if (!match) throw new Error(`No match of ${slug} is running`);
  const shown = advance(context, match, change(match.state as State, player.id));
  announceState(context, matches.put(shown), { type: 'test.position' });
  return photograph(page);
}

const momentNow = () => ({ now: Date.now(), random: Math.random });

/** The Italian game. */
const opening = 'e2e4 e7e5 g1f3 b8c6 f1c4 f8c5 c2c3 g8f6 d2d4 e5d4 c3d4 c5b4 b1c3 f6e4';

function playOpening(state: ChessMatch): ChessMatch {
  const cellOf = (square: string) => ({ row: 8 - Number(square[1]), col: square.charCodeAt(0) - 97 });
  return opening.split(' ').reduce((position, move) => {
    const payload = { from: cellOf(move.slice(0, 2)), to: cellOf(move.slice(2)) };
    const mover = position.players.find(({ id }) => id === position.currentTurnUserId);
    if (!mover) throw new Error('Nobody is on turn');
    return chess.apply(position, mover.id, { type: 'chess:move', payload }, momentNow());
  }, state);
}

function deal(state: HokmServerState): HokmServerState {
  const deck = shuffle(createHokmDeck(), Math.random);
  return {
    ...state,
    phase: 'playing',
    trumpSuit: 'diamonds',
    hands: Object.fromEntries(state.players.map(({ id }) => [id, deck.splice(0, 13)])),
    players: state.players.map((player) => ({ ...player, handCount: 13 })),
    deck: [],
    deckCount: 0,
    currentTrick: [],
    tricks: [],
    tricksWonByTeam: { red: 0, blue: 0 },
  };
}

/** Three tricks are over, and the player may end the fourth with any of his cards, so that none of them is grey. */
function playTricks(state: HokmServerState, userId: UserId): HokmServerState {
  let played = deal(state);
  while (played.tricks.length < 3) played = hokm.onDue(played, momentNow());
  const leaderId = getNextHokmPlayer(played.players, userId);
  played = { ...played, currentTurnUserId: leaderId, trickLeaderUserId: leaderId };
  while (played.currentTurnUserId !== userId) played = hokm.onDue(played, momentNow());
  const hand = played.hands[userId] ?? [];
  const isFree = getPlayableHokmCards(hand, played.currentTrick).length === hand.length;
  return isFree ? played : playTricks(state, userId);
}

/** Stops the match while the ball flies between the player and the net. */
async function photographVolleyball(): Promise<Buffer> {
  const { page, player, readMatch } = await startMatch('volleyball');
  const matchId = readMatch()?.id ?? '';
  const court = context.live.matches.get(matchId)?.world;
  if (!(court instanceof Court)) throw new Error('No volleyball is being played');
  const own = court.players.get(player.id);
  await page.waitForTimeout(restMs);
  const isInSight = () => {
    const { x, y, z } = court.ball.at;
    const isAhead = own && x * own.at.x > 0 && Math.abs(x) < Math.abs(own.at.x) - 1;
    return isAhead && !court.isHeld && y > 2 && y < 3.5 && Math.abs(z - own.at.z) < 2;
  };
  await new Promise<void>((resolve) => {
    const watch = setInterval(() => {
      if (!isInSight()) return;
      clearInterval(watch);
      context.live.ticker.stop(matchId);
      resolve();
    }, 5);
  });
  return photograph(page);
}

const plate = (width: number, height: number, radius: number, color: string) =>
  Buffer.from(
    `<svg width="${width}" height="${height}"><rect width="100%" height="100%" rx="${radius}" fill="${color}"/></svg>`,
  );

/** A screenshot in a phone's dark frame with round corners. */
async function frame(picture: Buffer): Promise<Buffer> {
  const { height, width } = screen;
  const shown = await sharp(picture)
    .resize(width, height)
    .composite([{ input: plate(width, height, cornerRadius, '#fff'), blend: 'dest-in' }])
    .png()
    .toBuffer();
  const body = plate(width + 2 * frameWidth, height + 2 * frameWidth, cornerRadius + frameWidth, '#171a26');
  return sharp(body)
    .composite([{ input: shown, left: frameWidth, top: frameWidth }])
    .png()
    .toBuffer();
}

const shots: Record<string, () => Promise<Buffer>> = {
  home: photographHome,
  chess: () => photographMatch('chess', playOpening),
  volleyball: photographVolleyball,
  hokm: () => photographMatch('hokm_pasoor', playTricks),
};
const wanted = process.argv.slice(2);
await mkdir(sheets, { recursive: true });
const phones: Buffer[] = [];
for (const [name, shoot] of Object.entries(shots)) {
  const path = `${sheets}${name}.png`;
  if (wanted.length === 0 || wanted.includes(name)) await writeFile(path, await shoot());
  phones.push(await readFile(path));
}
const step = screen.width + 2 * frameWidth + gap;
const placed = phones.map(async (phone, place) => ({
  input: await frame(phone),
  left: place * step,
  top: 0,
}));
await sharp({
  create: {
    width: phones.length * step - gap,
    height: screen.height + 2 * frameWidth,
    channels: 4,
    background: { r: 0, g: 0, b: 0, alpha: 0 },
  },
})
  .composite(await Promise.all(placed))
  .webp({ quality: 84 })
  .toFile(target);
await browser.close();
await server.close();
process.exit();
