import type { Browser, Page } from 'playwright-core';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { GameState } from '#rules/records/match.ts';
import { advance, announceState } from '#server/matches/match.ts';
import { startTestServer, type TestServer } from '#server/testPlayer.ts';
import { launchBrowser } from './browser.ts';
import { MatchTable } from './matchTable.ts';
import { chooseQuality } from './player.ts';

/** A match whose server runs in the test's process, so that the test can set up positions and delay the server. */
export class LayableTable<State extends GameState> {
  readonly server: TestServer;
  readonly table: MatchTable<State>;
  readonly #browser: Browser;

  private constructor(server: TestServer, browser: Browser, table: MatchTable<State>) {
    this.server = server;
    this.#browser = browser;
    this.table = table;
  }

  static async open<State extends GameState>(
    gameSlug: string,
    furtherNames: string[] = [],
  ): Promise<LayableTable<State>> {
    const [browser, server] = await Promise.all([launchBrowser(), startTestServer()]);
    const { games, playSettings } = server.context.store;
    // Bots would take the free seats.
    const bots = { ...botDefaults, autoJoinEnabled: false };
    playSettings.put({ id: 'play', freeDailyGameLimit: 1000, bots });
    // Opens the games for subscribers to everybody.
    for (const game of [...games.all()]) games.put({ ...game, vip: false, superVip: false });
    const table = await MatchTable.open<State>(browser, server, gameSlug, '+98912777000', furtherNames);
    return new LayableTable(server, browser, table);
  }

  /** The phone of the first player, then the other. */
  get pages(): [Page, Page] {
    const [first, second] = this.table.seats;
    return [first.page, second.page];
  }

  get match() {
    const { matches, rooms } = this.server.context.store;
    const match = matches.get(rooms.get(this.table.roomId)?.matchId ?? '');
    if (!match) throw new Error('No match is running');
    return match;
  }

  /** Sets the lowest graphics quality on all phones, as software rendering is slow, and reloads their pages. */
  async lowerQuality(prepare?: (page: Page) => Promise<unknown>) {
    for (const { page } of this.table.seats) {
      await chooseQuality(page, 'optimized');
      await prepare?.(page);
      await page.reload();
    }
  }

  /** Changes the state of the running match and sends it to all phones. */
  lay(change: (state: State) => State) {
    const { context } = this.server;
    const changed = advance(context, this.match, change(this.match.state as State));
    announceState(context, context.store.matches.put(changed), { type: 'test.position' });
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
