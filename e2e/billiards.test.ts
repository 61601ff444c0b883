/*
 * Plays billiards on real pages, one for each of two players, and compares what they show with the
 * match on the server. A test lays the balls it needs, pulls the cue on a page and then waits for
 * the recorded shot, the turn or the result. The tests share one table, and a new match starts
 * when the previous test has left none. Laying the balls also clears the last shot, so a shot
 * found afterwards comes from the test's own pull.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type BilliardsBall, type BilliardsState, createBilliardsRack } from '#rules/billiards/billiards.ts';
import { pullCue, showsBalls } from './kit/billiardsTable.ts';
import { LayableTable, turnFrom } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

let game: LayableTable<BilliardsState>;
let seats: Seat[];

beforeAll(async () => {
  game = await LayableTable.open('billiards');
  seats = game.table.seats;
});
// The table is missing if opening it failed, and closing must not hide that error.
afterAll(() => game?.close());
beforeEach(async () => {
  if (!(await game.table.readMatch())) await game.table.start();
});

const ball = (number: number, x: number, y: number): BilliardsBall => ({ number, x, y, vx: 0, vy: 0 });
/**
 * Reads the state anew at each call; a result kept in a variable would miss later shots.
 */
const shownState = () => game.match.state as BilliardsState;
const ringOf = ({ page }: Seat) => page.locator('.billiards-ring[data-shown]');

/** Puts the balls on the table; it is this player's turn at once. */
async function setUp(mover: number, balls: BilliardsBall[]) {
  // `mover` picks both the player in the state and the seat, so the two lists have to be in the
  // same order.
  await game.lay((state) => ({
    ...state,
    balls,
    lastShot: null,
    currentTurnUserId: state.players[mover]?.id ?? null,
    ...turnFrom(Date.now()),
  }));
  // The ring shows that the page knows of its turn; a pull before that could be lost.
  await ringOf(seats[mover]!).waitFor({ state: 'attached' });
}

/**
 * Y grows downwards, so a negative angle points up: from (140, 400) it leads to the ball at (140,
 * 200).
 */
const toTop = -Math.PI / 2;

it('lets no touch through an open dialog', async () => {
  await setUp(0, createBilliardsRack());
  const { page } = seats[0]!;
  await page.getByRole('button', { name: 'منوی بازی' }).tap();
  await page.getByRole('menuitem', { name: /آموزش/ }).tap();
  const dialog = page.getByRole('dialog', { name: 'آموزش بیلیارد' });
  await dialog.waitFor();
  await pullCue(page, toTop, 90);
  // A shot that must not come can't be waited for, so this gives a wrong one time to reach the
  // server.
  await page.waitForTimeout(300);
  expect(shownState().lastShot).toBeNull();
  await dialog.getByRole('button', { name: 'بستن' }).tap();
  await dialog.waitFor({ state: 'detached' });
});

it('gives both players the same table after a break and a foul, and the turn to the other', async () => {
  for (const [mover, { page }] of seats.entries()) {
    const rival = seats[1 - mover]!;
    await setUp(
      mover,
      mover === 0 ? createBilliardsRack() : [ball(0, 140, 400), ball(1, 140, 200), ball(9, 30, 30)],
    );
    // The ring belongs to the player whose turn it is, so the rival has none until the shot is
    // over.
    expect(await ringOf(rival).count()).toBe(0);
    const aim = page.getByText('توپ‌های خودت، بعد توپ ۸');
    await aim.waitFor();
    await pullCue(page, toTop, 90);
    await waitFor('the shot', async () => shownState().lastShot);
    await aim.waitFor({ state: 'detached' });
    const { angle, power } = shownState().lastShot!;
    // 90/110 is about 0.82. One digit lets the power differ by less than 0.05, two digits let the
    // angle differ by less than 0.005.
    expect([angle, power]).toEqual([expect.closeTo(toTop, 2), expect.closeTo(90 / 110, 1)]);
    await ringOf(rival).waitFor({ state: 'attached' });
    for (const seat of seats) {
      await waitFor('the same balls', () => showsBalls(seat.page, shownState().balls));
    }
  }
});

it('drops a pull when the turn runs out, and shoots again after a refused shot', async () => {
  const [arash] = seats as [Seat, Seat];
  await setUp(0, createBilliardsRack());
  // The turn passes to the rival during the pull, so letting go must no longer shoot.
  await pullCue(arash.page, toTop, 90, () => setUp(1, createBilliardsRack()));
  await setUp(0, createBilliardsRack());
  expect(shownState().lastShot).toBeNull();

  game.changeSilently();
  await pullCue(arash.page, toTop, 90);
  // After the refusal the cue has to be gone and the ring back, which shows that the player may
  // aim again.
  await waitFor('the table without a cue', async () => {
    const isAtRest = (await arash.page.locator('.billiards-stick[data-shown]').count()) === 0;
    return isAtRest && (await ringOf(arash).count()) === 1;
  });
  expect(shownState().lastShot).toBeNull();
  await pullCue(arash.page, toTop, 90);
  await waitFor('the shot', async () => shownState().lastShot);
});

it('is lost by who pots the black ball too early', async () => {
  // The cue ball at (60, 60) and the black one at (30, 30) lie on a diagonal towards the top left,
  // which is the angle of -135 degrees used below. Balls 1 and 9 are still on the table, so the
  // black one falls too early.
  await setUp(1, [ball(0, 60, 60), ball(8, 30, 30), ball(1, 140, 300), ball(9, 140, 400)]);
  await pullCue(seats[1]!.page, (-3 * Math.PI) / 4, 50);
  await seats[0]!.page.getByText('شما بردید').first().waitFor();
  await Promise.all(seats.map(({ page }) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
  await seats[1]!.page.getByText('شما باختید').first().waitFor();
});
