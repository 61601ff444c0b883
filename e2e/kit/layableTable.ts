import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import type { GameState } from '#rules/records/match.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { gateRecord } from '#server/matches/gate.ts';
import { advance, announceState, proceedNow } from '#server/matches/match.ts';
import { viewOf } from '#server/rooms/records.ts';
import { tellMembers } from '#server/rooms/tell.ts';
import { openAllGames } from '#server/rooms/testTable.ts';
import type { TestServer } from '#server/testPlayer.ts';
import { type Browser, shareBrowser } from './browser.ts';
import { MatchTable, type PreparePage, waitFor } from './matchTable.ts';
import { chooseQuality } from './player.ts';
import { startServerWithoutBots } from './server.ts';

/** Sets the lowest graphics quality, as drawing is slow without a graphics card. */
export const lowerQuality = (page: Page) => chooseQuality(page, 'optimized');

/**
 * Draws a few frames of each second only: without a graphics card a scene that always moves keeps all cores busy. The
 * game itself goes on in every frame.
 */
function drawSeldom() {
  const pauseMs = 150;
  let drawnAt = 0;
  let isDrawn = true;
  const begin = (now: number) => {
    isDrawn = now - drawnAt >= pauseMs;
    if (isDrawn) drawnAt = now;
    requestAnimationFrame(begin);
  };
  requestAnimationFrame(begin);
  const context = WebGL2RenderingContext.prototype as unknown as Record<
    string,
    (...values: unknown[]) => unknown
  >;
  for (const name of [
    'clear',
    'drawArrays',
    'drawElements',
    'drawArraysInstanced',
    'drawElementsInstanced',
  ]) {
    const draw = context[name];
    if (!draw) throw new Error(`WebGL has no ${name}`);
    context[name] = function (this: WebGL2RenderingContext, ...values) {
      const { canvas } = this;
      const isShown = canvas instanceof HTMLCanvasElement && canvas.isConnected;
      if (isDrawn || !isShown) draw.apply(this, values);
    };
  }
}

/** For boards whose scene moves all the time. */
export const drawLess = async (page: Page) => {
  await page.addInitScript(drawSeldom);
  await lowerQuality(page);
};

/** Long enough for a busy machine, on which a normal turn would run out before the move. */
export const turnSeconds = 600;
export const turnFrom = (start: number) => ({
  turnStartedAt: new Date(start).toISOString(),
  turnDurationSeconds: turnSeconds,
});

/** Longer than any test takes. */
const loadingMs = 600_000;

/** React renders a new state before the next frame, a canvas draws it in the one after. */
const drawFrames = (page: Page) =>
  page.evaluate(
    () => new Promise<void>((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve()))),
  );

/** A match whose server runs in the test's process, so that the test can set up positions and delay the server. */
export class LayableTable<State extends GameState> {
  readonly server: TestServer;
  readonly table: MatchTable<State>;
  readonly #browser: Browser;

  private constructor(server: TestServer, browser: Browser, table: MatchTable<State>) {
    this.server = server;
    this.#browser = browser;
    this.table = table;
    table.holdSeats();
    table.onLoading = () => this.#awaitPhones();
  }

  static async open<State extends GameState>(
    gameSlug: string,
    furtherNames: string[] = [],
    prepare?: PreparePage,
    companionNames: string[] = [],
  ): Promise<LayableTable<State>> {
    const [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
    openAllGames(server);
    const table = await MatchTable.open<State>(
      browser,
      server,
      gameSlug,
      '+98912777000',
      furtherNames,
      prepare,
      companionNames,
    );
    return new LayableTable(server, browser, table);
  }

  /** The phone of the first player, then the other. */
  get pages(): [Page, Page] {
    const [first, second] = this.table.seats;
    return [first.page, second.page];
  }

  /** A match begins when every phone has loaded the game, however long that takes. */
  #awaitPhones() {
    const { context } = this.server;
    const { match } = this;
    const room = context.store.rooms.get(match.roomId);
    // Companions never report that they have loaded it.
    if (!match.gate || !room || this.table.companions.length > 0) return;
    const gate = { ...match.gate, deadlineAt: context.now() + loadingMs };
    const waiting = context.store.matches.put({ ...match, gate });
    tellMembers(context, room, socketEvents.gameLoadingState, gateRecord(context, waiting));
    proceedNow(context, waiting.id);
  }

  get match() {
    const { matches, rooms } = this.server.context.store;
    const match = matches.get(rooms.get(this.table.roomId)?.matchId ?? '');
    if (!match) throw new Error('No match is running');
    return match;
  }

  /** Changes the state of the running match and waits until all phones show it. */
  async lay(change: (state: State) => State) {
    const { context } = this.server;
    const changed = advance(context, this.match, change(this.match.state as State));
    announceState(context, context.store.matches.put(changed), { type: 'test.position' });
    await this.settle();
  }

  /** Waits until every phone has drawn the server's state. */
  async settle() {
    const { matches, rooms } = this.server.context.store;
    await waitFor('the same state on every phone', async () => {
      const room = rooms.get(this.table.roomId);
      const playing = this.table.seats.filter(({ player }) =>
        room?.members.some(({ userId }) => userId === player.id),
      );
      const shown = await Promise.all(playing.map((seat) => this.table.readShown(seat)));
      const match = matches.get(room?.matchId ?? '');
      // A match that has ended is no longer shown.
      if (!match) return true;
      const sent = playing.map(({ player }) => JSON.parse(JSON.stringify(viewOf(match, player.id))));
      return isDeepStrictEqual(shown, sent);
    });
    await Promise.all(this.table.seats.map(({ page }) => drawFrames(page)));
  }

  /** Changes the match without telling the phones, so that their next move is outdated. */
  changeSilently() {
    const { match } = this;
    this.server.context.store.matches.put({ ...match, version: match.version + 1 });
  }

  async close() {
    await this.table.close();
    await this.#browser.close();
    await this.server.close();
  }
}
