import type { Page } from 'playwright-core';
import type { Socket } from 'socket.io-client';
import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type { GameState } from '#rules/records/match.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord, RoomSettings } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { type Reachable, signIn, type TestPlayer } from '#server/testPlayer.ts';
import { type Browser, type Phone, patienceMs } from './browser.ts';
import { openAs } from './player.ts';

export interface Seat {
  player: TestPlayer;
  phone: Phone;
  page: Page;
}

/** The running match in the server's store. */
export interface ServerMatch<State> {
  matchId: string;
  version: number;
  state: State;
}

/** Each game's canvas or its squares; avatars have canvases too. */
const boards = [
  '.board-game-stage canvas:not(.quoridor-board *, .ludo-board *)',
  '.chess-board',
  '.quoridor-board',
  '.ludo-board',
  '.hokm-canvas canvas',
  '.football-canvas > canvas',
  '.arena-3d-board canvas',
  '.laser-runner-board canvas',
  '.disco-party-board canvas',
  '.table-arena-board canvas',
  '.billiards-balls',
  '.hot-potato-board canvas',
];

export const boardOf = (page: Page) => page.locator(boards.join(', '));

/** Shown over the board until everybody is ready. */
const loadingSign = (page: Page) => page.getByText('در حال آماده‌سازی بازی');

/** Repeats the call until it returns a value. */
export async function waitFor<Value>(
  what: string,
  ask: () => Promise<Value | null | undefined | false>,
  limitMs = patienceMs,
): Promise<Value> {
  const end = Date.now() + limitMs;
  while (Date.now() < end) {
    const value = await ask();
    if (value !== null && value !== undefined && value !== false) return value;
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  throw new Error(`Waited ${limitMs} ms in vain for ${what}`);
}

/** Called with each phone's page before the app starts, on an empty page of the same origin. The owner has seat 0. */
export type PreparePage = (page: Page, seat: number) => Promise<unknown>;

/** Keeps the player's seat until the socket is closed, even while his phone has no connection. */
function holdSeat(player: TestPlayer, roomId: string): Socket {
  const socket = player.connect();
  socket.on('connect', () => socket.emit(socketEvents.roomJoin, { roomId, existingMemberOnly: true }));
  return socket;
}

/** A player whose client has no screen: the test sends his moves with `command`. */
interface Companion {
  player: TestPlayer;
  /** Keeps his seat. */
  socket: Socket;
}

/** Players who play matches of one game in one room, most of them with a phone. */
export class MatchTable<State extends GameState> {
  readonly roomId: string;
  /** The owner is first. */
  readonly seats: [Seat, Seat, ...Seat[]];
  /** They sit behind those with a phone. */
  readonly companions: Companion[];
  /** Called when the server has started a match, while the phones load the game. */
  onLoading = () => {};
  #holders: Socket[] = [];

  private constructor(roomId: string, seats: [Seat, Seat, ...Seat[]], companions: Companion[]) {
    this.roomId = roomId;
    this.seats = seats;
    this.companions = companions;
  }

  /**
   * Creates new players for every table, whose phone numbers start with `phonePrefix` (ten digits). Those of
   * `companionNames` get no phone.
   */
  static async open<State extends GameState>(
    browser: Browser,
    server: Reachable,
    gameSlug: string,
    phonePrefix: string,
    furtherNames: string[] = [],
    prepare?: PreparePage,
    companionNames: string[] = [],
  ): Promise<MatchTable<State>> {
    const owner = await signIn(server, `${phonePrefix}1`, 'آرش');
    const guest = await signIn(server, `${phonePrefix}2`, 'سارا');
    const others: TestPlayer[] = [];
    for (const [index, name] of [...furtherNames, ...companionNames].entries()) {
      others.push(await signIn(server, `${phonePrefix}${index + 3}`, name));
    }
    const games = (await owner.call<GameListItem[]>('GET', '/games?vip=false')).body;
    const gameId = games.find(({ slug }) => slug === gameSlug)?.id;
    const { id: roomId } = (await owner.call<RoomRecord>('POST', `/games/${gameId}/rooms`, {})).body;
    for (const player of [guest, ...others]) await player.call('POST', `/rooms/${roomId}/join`, {});
    // The phones may need long to start.
    const holders = [owner, guest, ...others].map((player) => ({ player, socket: holdSeat(player, roomId) }));
    const companions = holders.splice(2 + furtherNames.length);
    // One sharp screen shows faults of scaling; the software renderer needs a quarter of the time for the others.
    const sit = async (player: TestPlayer, seat: number): Promise<Seat> => {
      const screen = seat === 0 ? {} : { deviceScaleFactor: 1 };
      const phone = await openAs(browser, server, player, '/empty', screen);
      await prepare?.(phone.page, seat);
      await phone.page.goto(`${server.url}/rooms/${roomId}/game`);
      return { player, phone, page: phone.page };
    };
    const [first, second, ...further] = await Promise.all([
      sit(owner, 0),
      sit(guest, 1),
      ...others.slice(0, furtherNames.length).map((player, index) => sit(player, index + 2)),
    ]);
    for (const { socket } of holders) socket.close();
    return new MatchTable<State>(roomId, [first, second, ...further], companions);
  }

  /** Starts a match with the lobby's messages, and waits until all phones show a board. */
  async start(settings: RoomSettings = {}) {
    const [owner, ...guests] = this.seats;
    // The page of the last match stays on the screen until the lobby is rendered.
    await Promise.all(this.seats.map(({ page }) => boardOf(page).waitFor({ state: 'detached' })));
    await this.command(owner.player, [socketEvents.roomUpdateSettings, { name: 'میز', settings }]);
    for (const { player } of [...guests, ...this.companions])
      await this.command(player, [socketEvents.roomReady, {}]);
    await waitFor('all phones in the room', async () => (await this.readRoom()).canStart);
    await this.command(owner.player, [socketEvents.roomStartGame, {}]);
    this.onLoading();
    await Promise.all(this.seats.map(({ page }) => boardOf(page).waitFor()));
    // Heavy games have tests of what happens while the phones load them.
    if (firstTutorialOf((await this.readRoom()).game.slug)) {
      await Promise.all(this.seats.map(({ page }) => loadingSign(page).waitFor({ state: 'hidden' })));
    }
  }

  /** Sends messages over a new socket; resolves once the server has handled them. */
  async command(player: TestPlayer, ...messages: [event: string, message: object][]) {
    const { roomId } = this;
    const socket = player.connect();
    await new Promise<void>((resolve) => socket.once('connect', resolve));
    for (const [event, message] of messages) socket.emit(event, { roomId, ...message });
    // The server handles messages in order, so the acknowledgement of this one, about a room that does not exist, comes
    // last.
    await socket.emitWithAck(socketEvents.roomLeave, { roomId: 'none' });
    socket.disconnect();
  }

  async readRoom(): Promise<RoomRecord> {
    return (await this.seats[0].player.call<RoomRecord>('GET', `/rooms/${this.roomId}`)).body;
  }

  async readMatch(): Promise<ServerMatch<State> | null> {
    const { activeMatch } = await this.readRoom();
    if (!activeMatch?.state) return null;
    const { matchId, version = 0, state } = activeMatch;
    return { matchId, version, state: state as State };
  }

  /** The state that a phone's board shows; null without a board and while the page is loading. */
  async readShown({ page }: Seat): Promise<State | null> {
    const record = await page.evaluate(() => localStorage.getItem('nuvaro:active-game')).catch(() => null);
    return record ? JSON.parse(record).state : null;
  }

  /**
   * From now on nobody loses his seat for a missing connection. A phone on a busy machine may be silent for longer than
   * the server waits, since its page stands still while the software renderer compiles a scene's shaders.
   */
  holdSeats() {
    this.#holders = this.seats.map(({ player }) => holdSeat(player, this.roomId));
  }

  async close() {
    for (const { socket } of this.companions) socket.close();
    for (const socket of this.#holders) socket.close();
    for (const { phone } of this.seats) await phone.close();
  }
}
