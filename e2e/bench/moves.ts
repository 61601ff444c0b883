/*
 * Plays single steps of the games with random choices, in place of a person at the phone. A caller
 * looks up the function for a game's slug and calls it repeatedly; nothing is remembered between
 * calls, so each one starts from what the phone shows at that moment. Some games read the state
 * that the page keeps in localStorage, check whose turn it is and let the rules list the legal
 * moves. Others only look for elements that can be pressed, or touch and steer without looking.
 */
import type { Page } from 'playwright-core';
import type { ChessState } from '#rules/chess/chess.ts';
import { listChessMoves } from '#rules/chess/match.ts';
import type { FootballState } from '#rules/football/football.ts';
import type { HokmState } from '#rules/hokm/hokm.ts';
import { getLegalPawnMoves, type QuoridorState } from '#rules/quoridor/quoridor.ts';
import { getEmptyCells, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { pullCue } from '../kit/billiardsTable.ts';
import { drawFinger } from '../kit/finger.ts';
import { pullDisc } from '../kit/footballDisc.ts';
import { dragCard } from '../kit/hokmHand.ts';
import { boardOf } from '../kit/matchTable.ts';

/** A phone in a match and the UUID of the player who holds it. */
export interface Holder {
  page: Page;
  id: string;
}

/**
 * `Math.random` stays below 1, so the index stays within the list. An empty list gives undefined,
 * which the callers take as nothing to do.
 */
const pick = <Choice>(choices: readonly Choice[]): Choice | undefined =>
  choices[Math.floor(Math.random() * choices.length)];

/** The state that the phone shows. */
const readState = <State>({ page }: Holder): Promise<State | null> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('nuvaro:active-game') ?? 'null')?.state ?? null);

/** The state, when it is the player's turn. */
async function readTurn<State extends { currentTurnUserId: string | null; turnStartedAt: string | null }>(
  holder: Holder,
): Promise<State | null> {
  const state = await readState<State>(holder);
  // The start of a turn may lie in the future, for example while something is still being shown.
  // Until then, and when no start is set, the player has no turn.
  const hasBegun = state?.turnStartedAt && Date.parse(state.turnStartedAt) <= Date.now();
  return hasBegun && state.currentTurnUserId === holder.id ? state : null;
}

/** Taps the first of these elements that can be pressed. */
async function tapAny(page: Page, selector: string): Promise<boolean> {
  const found = page.locator(selector).first();
  // Neither check waits for the element to appear, so a missing or disabled one gives false at
  // once and the caller can try something else.
  if (!(await found.isVisible()) || !(await found.isEnabled())) return false;
  // What follows a figure's head never stands still.
  await found.dispatchEvent('click');
  return true;
}

/** Taps a place of the board, given as shares of its size. */
async function tapBoard(page: Page, x: number, y: number) {
  // The shares are turned into pixels of the page: 0.5 and 0.5 touch the middle of the board,
  // wherever it lies. A board without a box is not touched.
  const box = await boardOf(page).boundingBox({ timeout: 5000 });
  if (box) await page.touchscreen.tap(box.x + x * box.width, box.y + y * box.height);
}

/**
 * Holds a random direction for 0.7 seconds, then presses the button with this label if it can be
 * pressed. It does not ask whose turn it is.
 */
async function walk({ page }: Holder) {
  const key = pick(['KeyW', 'KeyA', 'KeyS', 'KeyD']) ?? 'KeyW';
  await page.keyboard.down(key);
  await page.waitForTimeout(700);
  await page.keyboard.up(key);
  await tapAny(page, 'button[aria-label="پرش"]');
}

/** One step of a player of each game, as with his fingers; nothing while he has to wait. */
export const moves: Record<string, (holder: Holder) => Promise<unknown>> = {
  async tic_tac_toe(holder) {
    // Outside the player's turn the board counts as empty of cells, so nothing is picked and
    // nothing is tapped.
    const cell = pick(getEmptyCells((await readTurn<TicTacToeState>(holder))?.board ?? []));
    // The three columns cover 0.8 of the board and column 1 is its middle. Column 0 is thus tapped
    // at 0.5 - 0.267 = 0.233 and column 2 at 0.767.
    const side = 0.8 / 3;
    if (cell) await tapBoard(holder.page, 0.5 + side * (cell.col - 1), 0.5 + side * (cell.row - 1));
  },
  async ludo({ page }) {
    // The die is only tried when no token can be moved.
    if (!(await tapAny(page, '.ludo-token[data-movable]'))) await tapAny(page, '.ludo-die');
  },
  async chess(holder) {
    const state = await readTurn<ChessState>(holder);
    const color = state?.players.find(({ id }) => id === holder.id)?.color;
    const move = state && color && pick(listChessMoves(state, color));
    if (!move) return;
    for (const { col, row } of [move.from, move.to]) {
      // Row 0 is the eighth rank, so column 4 and row 6 give e2. The label is compared by its
      // beginning, as more text may follow the square.
      const square = `${'abcdefgh'[col]}${8 - row}`;
      await holder.page.locator(`.chess-square[aria-label^="${square}"]`).tap();
    }
    // Takes the first piece offered when a pawn is promoted; after other moves there is nothing to
    // tap.
    await tapAny(holder.page, '.chess-promotion');
  },
  async hokm_pasoor(holder) {
    // A choice on the screen comes first, as it is not bound to the phase `playing` that the cards
    // below need.
    if (await tapAny(holder.page, '.hokm-choice')) return;
    const state = await readTurn<HokmState>(holder);
    if (state?.phase !== 'playing') return;
    // The last trick is gathered, and the hand opens.
    await holder.page.waitForTimeout(1300);
    await dragCard(holder.page, state.myHand, state.currentTrick);
  },
  async quoridor(holder) {
    const state = await readTurn<QuoridorState>(holder);
    const cell = state && pick(getLegalPawnMoves(state, holder.id));
    const isTop = state?.players.find(({ id }) => id === holder.id)?.side === 'top';
    if (!cell) return;
    // The labels count from 1, and for the player at the top the rows are counted from the other
    // end: row 0 is 9 for him and 1 for the other player. Columns are not turned round.
    const row = isTop ? 9 - cell.row : cell.row + 1;
    await holder.page.getByLabel(`خانه ${row}-${cell.col + 1}`, { exact: true }).tap();
  },
  async football(holder) {
    const { page } = holder;
    if (await tapAny(page, '.football-formations button')) return;
    // The page's own mark of the turn is asked as well as the state, so no disc is pulled before
    // the page shows the turn.
    if ((await page.locator('.football-score[data-my-turn]').count()) === 0) return;
    const state = await readTurn<FootballState>(holder);
    const own = state?.players.find(({ id }) => id === holder.id)?.side;
    const disc = pick(state?.discs.filter(({ side }) => side === own) ?? []);
    if (state && disc) {
      // Between -30 and 30 sideways, while the pull along the other axis stays at 70, so shots
      // vary in direction but not much in strength.
      const x = 60 * (Math.random() - 0.5);
      await pullDisc({ page, player: holder }, state, { discNum: disc.num, x, y: 70 });
    }
  },
  async billiards({ page }) {
    if ((await page.locator('.billiards-ring[data-shown]').count()) === 0) return;
    await pullCue(page, 2 * Math.PI * Math.random(), 60 + 40 * Math.random());
  },
  async table_arena({ page }) {
    if (await tapAny(page, 'button[aria-label^="شلیک به"]')) return;
    // Without a button to press, four points down the middle line are tapped one after another.
    for (const y of [0.48, 0.51, 0.54, 0.57]) await tapBoard(page, 0.5, y);
  },
  hot_potato: ({ page }) => tapAny(page, '.hot-potato-throw'),
  disco_party: ({ page }) => tapBoard(page, 0.5, 0.5),
  async laser_runner({ page }) {
    // Half of a screen 390 wide. The finger moves 100 pixels from here to the left, right, top or
    // bottom.
    const middle = { x: 195, y: 450 };
    const end = pick([
      { x: 95, y: 450 },
      { x: 295, y: 450 },
      { x: 195, y: 350 },
      { x: 195, y: 550 },
    ]);
    if (end) await drawFinger(page, middle, end);
  },
  arena_3d: walk,
  volleyball: walk,
  color_floor: walk,
};
