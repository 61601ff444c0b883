/*
 * Makes one move per game while the phone's connection, which runs through a line the test
 * controls, has stopped working properly. Each case says how to lay a position, how to move and
 * how to read the board; the shared test deals with the players, the line and the checks. The
 * position is laid on the server first, then the phone opens it, then the line changes and only
 * then comes the move. The server, line and browser serve all cases.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { GameState } from '#rules/records/match.ts';
import type { HokmServerState } from '#server/games/hokm/hokm.ts';
import { advance, announceState } from '#server/matches/match.ts';
import { openRoom, start } from '#server/rooms/testTable.ts';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { type Holder, moves } from './bench/moves.ts';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { dealHokm, dragCard } from './kit/hokmHand.ts';
import { lowerQuality, turnFrom } from './kit/layableTable.ts';
import { type Line, openLine } from './kit/line.ts';
import { boardOf, waitFor } from './kit/matchTable.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let server: TestServer;
let line: Line;
let browser: Browser;
beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  line = await openLine(server.url);
});
afterAll(async () => {
  await browser?.close();
  await line?.close();
  await server?.close();
});

interface GameCase {
  slug: string;
  players: number;
  /** A position in which this player can move at once. */
  lay?: (state: GameState, userId: string) => GameState;
  /**
   * The state is the server's at the moment before the move, for games whose move depends on what
   * the player holds.
   */
  move: (holder: Holder, state: GameState) => Promise<unknown>;
  /** What the page shows of the move. */
  look: () => string;
}

const games: GameCase[] = [
  {
    slug: 'chess',
    players: 2,
    move: (holder) => moves.chess!(holder),
    // Runs in the page, so it may use only what the page itself has. The labels of all squares in
    // one string change as soon as a piece stands elsewhere.
    look: () => [...document.querySelectorAll('.chess-square')].map(({ ariaLabel }) => ariaLabel).join(),
  },
  {
    slug: 'hokm_pasoor',
    players: 4,
    lay: (state, userId) => dealHokm(state as HokmServerState, userId),
    async move({ id, page }, state) {
      // The hand opens.
      await page.waitForTimeout(2000);
      await dragCard(page, (state as HokmServerState).hands[id] ?? [], []);
    },
    // Reads the trick from the match the page keeps in local storage, not from the drawn cards.
    look: () => JSON.stringify(JSON.parse(localStorage.getItem('nuvaro:active-game')!).state.currentTrick),
  },
  {
    slug: 'billiards',
    players: 2,
    move: (holder) => moves.billiards!(holder),
    look: () => `ring: ${document.querySelector('.billiards-ring')?.hasAttribute('data-shown')}`,
  },
];

/** Starts to note what the page shows; the returned function reads the notes. */
async function watch(page: Page, look: () => string) {
  // The function goes into the page as source text, so it can't reach variables of this module.
  // Noting the look on each animation frame also catches a board that jumps back for only a
  // moment.
  await page.evaluate(`{
    const look = ${look};
    window.seen = new Set();
    const note = () => {
      window.seen.add(look());
      requestAnimationFrame(note);
    };
    note();
  }`);
  return () => page.evaluate<string[]>('[...window.seen]');
}

it.each(games)('$slug: a move made on a dying line stays on the board and is played once', async (game) => {
  const { look, players: count, slug } = game;
  // The game's index and the seat are part of the number, so the cases, which share one server,
  // sign in different players.
  const numbers = Array.from({ length: count }, (_, seat) => `0912888${games.indexOf(game)}00${seat}`);
  const players = await Promise.all(numbers.map((number) => signIn(server, number)));
  const seats = await openRoom(players, slug);
  await start(seats);
  const [player, seat] = [players[0]!, seats[0]!];
  const { context } = server;
  const readMatch = () => context.store.matches.get(seat.matchId)!;
  const laid = game.lay?.(readMatch().state, player.id) ?? readMatch().state;
  // The later spreads win: whatever the laid position says about time and turn, the first player
  // is on turn with a fresh clock.
  const onTurn = { ...laid, ...turnFrom(Date.now()), currentTurnUserId: player.id };
  announceState(context, context.store.matches.put(advance(context, readMatch(), onTurn)), { type: 'test' });

  const phone = await openAs(browser, { url: line.url }, player, '/games');
  // A broken connection makes the browser report network and WebSocket errors, which belong to
  // this test.
  phone.expectedErrors.push(/ERR_|WebSocket/);
  const { page } = phone;
  await lowerQuality(page);
  await page.goto(`${line.url}/rooms/${seat.roomId}/game`);
  await boardOf(page).waitFor();
  await page.waitForTimeout(1000);
  const before = await page.evaluate(look);
  // Read before the line changes and the move is made, as the version is the measure for both
  // checks at the end.
  const { state, version } = readMatch();
  line.changeSilently();
  await game.move({ id: player.id, page }, state);
  // Watching starts after the move, so the old look can turn up in the notes only if the move is
  // missing from the board.
  const readSeen = await watch(page, look);
  await waitFor('the move', async () => readMatch().version > version);
  await page.waitForTimeout(1000);
  expect(await readSeen()).not.toContain(before);
  // Exactly one step: a move sent again and played twice would give version + 2.
  expect(readMatch().version).toBe(version + 1);
  for (const { socket } of seats) socket.close();
  await phone.close();
});
