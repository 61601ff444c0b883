/*
 * Plays ludo on two phones that share one table with two phoneless players. Most tests lay a
 * position over the running match, tap or just wait, then compare the state in `game.match` with
 * what the pages draw. The table and its match pass from test to test, so a test must lay what it
 * depends on. Taps reach the state with a delay, which is why results are awaited with `waitFor`.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type LudoState, ludoBaseProgress } from '#rules/ludo/ludo.ts';
import { announceState } from '#server/matches/match.ts';
import { LayableTable, turnFrom, turnSeconds } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

/**
 * In seat order: the first two belong to the phones, the rest are handed to the table as the
 * players without one.
 */
const names = ['آرش', 'سارا', 'مینا', 'رضا'];
const yard = ludoBaseProgress;

let game: LayableTable<LudoState>;
/** Arash's and Sara's; the other two players have no phones. */
let seats: [Seat, Seat];

beforeAll(async () => {
  game = await LayableTable.open('ludo', [], undefined, names.slice(2));
  const [arash, sara] = game.table.seats;
  seats = [arash, sara];
});
afterAll(() => game?.close());
beforeEach(async () => {
  // A test that plays to the end leaves no match behind; otherwise the running one is used again.
  if (!(await game.table.readMatch())) await game.table.start();
});

interface Position {
  /** Progress of every token, by seat; missing ones are in their yards. */
  tokens: number[][];
  /** Seat of the player on turn. */
  mover?: number;
  /** Shown by the die, to be moved now; missing: the player rolls. */
  dice?: number;
  /**
   * In milliseconds; a time further back than a turn lasts makes the turn overdue at once.
   */
  turnStartedAt?: number;
  /** Seats by which everybody's colour and yard move on. */
  shift?: number;
}

/**
 * Replaces tokens, colours, phase, die and turn, and keeps whatever else the state holds, such as
 * `rollSequence`. Tokens [[20], [5, 30]] put one token of seat 0 on 20 and two of seat 1 on 5 and
 * 30. With shift 2 the seats 0 to 3 get the colours 2, 3, 0 and 1.
 */
async function setUp({ tokens, mover = 0, dice, turnStartedAt = Date.now(), shift = 0 }: Position) {
  await game.lay((state) => ({
    ...state,
    players: state.players.map((player, seat) => ({
      ...player,
      colorIndex: (seat + shift) % names.length,
      tokens: player.tokens.map(({ index }) => ({ index, progress: tokens[seat]?.[index] ?? yard })),
    })),
    phase: dice ? 'moving' : 'rolling',
    diceValue: dice ?? null,
    currentTurnUserId: state.players[mover]?.id ?? null,
    ...turnFrom(turnStartedAt),
  }));
}

const shownState = () => game.match.state as LudoState;
const progressOf = (seat: number) => shownState().players[seat]?.tokens.map(({ progress }) => progress);

/** Positions of all tokens on a phone's board, in units from its centre, ordered by colour and index. */
const readTokens = (page: Page) =>
  page.evaluate(() => {
    const board = document.querySelector('.ludo-board')?.getBoundingClientRect();
    const tokens = [...document.querySelectorAll('.ludo-token')];
    // Null makes `waitFor` ask again, so positions are not read halfway through an animation.
    const isMoving = tokens.some((token) => token.getAnimations().length > 0);
    if (!board || isMoving) return null;
    return tokens.map((token) => {
      const { height, left, top, width } = token.getBoundingClientRect();
      // The board counts as 688 units wide, whatever its size in pixels. On a board of 344 pixels
      // a unit is half a pixel, and a token centred 86 pixels from the left edge gets x = 86 / 0.5
      // - 344 = -172.
      const unit = board.width / 688;
      const x = (left + width / 2 - board.left) / unit - 344;
      const y = (top + height / 2 - board.top) / unit - 344;
      return { color: token.getAttribute('aria-label'), x: Math.round(x), y: Math.round(y) };
    });
  });

it('shows everybody the own yard below left, and lets only the player on turn roll', async () => {
  // With shifts 0 and 2 the two phones go through all four colours.
  for (const [shift, mover] of [
    [0, 0],
    [0, 1],
    [2, 0],
    [2, 1],
  ] as const) {
    await setUp({ tokens: [], mover, shift });
    const { page } = seats[mover];
    const die = page.locator('.ludo-die');
    await waitFor('the own turn', () => die.isEnabled());
    expect(await seats[1 - mover]?.page.locator('.ludo-die').isEnabled()).toBe(false);
    // Screen y grows downwards, so below left means negative x and positive y. For mover 1 the
    // slice takes the tokens 4 to 7.
    const own = (await waitFor('rest', () => readTokens(page))).slice(4 * mover, 4 * mover + 4);
    expect(own.every(({ x, y }) => x < -100 && y > 100)).toBe(true);
    const { rollSequence } = shownState();
    // The die and the button under the board do the same.
    if (mover === 0) await die.tap();
    else await page.getByRole('button', { name: 'تاس بریز' }).tap();
    await waitFor('the roll', async () => shownState().rollSequence === rollSequence + 1);
  }
});

it('moves a token past the others, who see it capture, and survives a reload on the way', async () => {
  const [arash, sara] = seats;
  // Five squares ahead of blue's first token stands red's.
  await setUp({ tokens: [[20], [5, 30]], mover: 1, dice: 5 });
  const movable = sara.page.locator('.ludo-token[data-movable]');
  // A 5 can move the tokens on 5 and 30, but brings none out of the yard.
  await waitFor('two tokens to choose from', async () => (await movable.count()) === 2);
  await movable.first().tap();
  // Progress counts from each player's own start: blue's 5 + 5 = 10 is the same square as red's
  // 20.
  await waitFor('the capture', async () => progressOf(0)?.[0] === yard);
  await arash.page.reload();
  expect(progressOf(1)).toEqual([10, 30, yard, yard]);
  const tokens = await Promise.all(seats.map(({ page }) => waitFor('rest', () => readTokens(page))));
  const reds = tokens.map((drawn) => drawn.slice(0, 4).map(({ x, y }) => Math.hypot(x, y)));
  // The captured token is in its yard on all phones.
  for (const distances of reds) for (const distance of distances) expect(distance).toBeGreaterThan(200);
  // Neither the capture nor a 5 earns another roll, so the turn goes on to seat 2.
  expect(shownState()).toMatchObject({ phase: 'rolling', currentTurnUserId: shownState().players[2]?.id });
});

it('has a large board on the narrowest phone, too', async () => {
  const [{ page }] = seats;
  // Later tests use the same page, so its size is kept here and put back at the end.
  const size = page.viewportSize();
  await page.setViewportSize({ width: 320, height: 568 });
  await expect
    .poll(async () => (await page.locator('.ludo-board').boundingBox())?.width)
    .toBeGreaterThan(220);
  if (size) await page.setViewportSize(size);
});

it('plays on for who is too slow', async () => {
  // The turn is half a second overdue when it is laid, so the token goes from 3 to 3 + 2 = 5
  // without a tap.
  await setUp({ tokens: [[3]], dice: 2, turnStartedAt: Date.now() - 1000 * turnSeconds - 500 });
  await waitFor('the automatic move', async () => progressOf(0)?.[0] === 5);
});

it('lets nothing through an open dialog', async () => {
  await setUp({ tokens: [] });
  const [{ page }] = seats;
  // Measured before the dialog covers it. A tap on bare coordinates hits whatever lies on top,
  // while a locator's tap would wait until the die is uncovered.
  const die = await page.locator('.ludo-die').boundingBox();
  if (!die) throw new Error('There is no die');
  const { rollSequence } = shownState();
  await page.getByRole('button', { name: 'منوی بازی' }).tap();
  await page.getByRole('menuitem', { name: /آموزش/ }).tap();
  await page.getByText('آموزش منچ - مرحله ۱').waitFor();
  await page.touchscreen.tap(die.x + die.width / 2, die.y + die.height / 2);
  // That nothing happens cannot be polled for, so a roll let through by mistake gets time to show.
  await page.waitForTimeout(300);
  expect(shownState().rollSequence).toBe(rollSequence);
  // Escape leads to the next step and closes the dialog only after step 4.
  for (const step of ['۲', '۳', '۴']) {
    await page.keyboard.press('Escape');
    await page.getByText(`آموزش منچ - مرحله ${step}`).waitFor();
  }
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

it('ends with the last token home: everybody sees who has won before the lobby comes', async () => {
  // 38 + 2 = 40 joins 41, 42 and 43, which completes the four tokens at home.
  await setUp({ tokens: [[43, 42, 41, 38], [12]], dice: 2 });
  await seats[0].page.locator('.ludo-token[data-movable]').last().tap();
  await Promise.all(seats.map(({ page }) => page.getByText('آرش برنده شد.').waitFor()));
  await Promise.all(seats.map(({ page }) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
});

it('tells why a match that ran out of time ended so', async () => {
  await setUp({ tokens: [[3], [20, 41], [30], []] });
  const { context } = game.server;
  // Seat 1 is ahead when time runs out: 20 + 41 = 61 against 3, 30 and nothing.
  const late = context.store.matches.put({ ...game.match, endsAt: Date.now() });
  announceState(context, late, { type: 'test.late' });
  await seats[0].page.getByText('سارا برنده شد.').waitFor();
  await Promise.all(seats.map(({ page }) => page.getByText(/^زمان بازی تمام شد/).waitFor()));
  await Promise.all(seats.map(({ page }) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
});

it('goes on without who has left, whose name and tokens stay', async () => {
  const [arash, sara] = seats;
  // Nothing brings her back to the table, so tests that need her phone have to come before this
  // one.
  await game.table.command(sara.player, ['room:leave', {}]);
  await sara.page.waitForURL('**/games/**');
  await setUp({ tokens: [[3], [7]], mover: 1, dice: 4 });
  await waitFor('the move of the bot in her seat', async () => progressOf(1)?.[0] === 11);
  expect(await arash.page.locator('.ludo-name').allTextContents()).toEqual(names);
});
