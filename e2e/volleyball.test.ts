/*
 * Plays volleyball on two phones and compares what they show with the server's own court object,
 * which the tests read and also write to reach a score quickly. One game and its pages are opened
 * once and shared, so the order of the tests counts: the release test ends the first match and
 * starts the next, the draw test ends that one, and the last test starts another.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { Court } from '#server/games/volleyball/court.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { boardOf, waitFor } from './kit/matchTable.ts';

let game: LayableTable<RealtimeArenaState>;
let pages: Page[];

beforeAll(async () => {
  game = await LayableTable.open('volleyball', [], drawLess);
  pages = game.pages;
});
afterAll(() => game?.close());

/** The running simulation; null until all phones have loaded the scene. */
function findCourt(): Court | null {
  const world = game.server.context.live.matches.get(game.match.id)?.world;
  return world instanceof Court ? world : null;
}

async function start() {
  await game.table.start();
  return waitFor('the match', async () => findCourt());
}

const endNow = () => {
  // A copy that ends now replaces the stored match, so the match runs out of time with the score
  // it has.
  game.server.context.store.matches.put({ ...game.match, endsAt: Date.now() });
};

const stickOf = (page: Page) => page.getByRole('group', { name: 'جویاستیک حرکت' });
const seeScore = (text: string) => Promise.all(pages.map((page) => page.getByText(text).first().waitFor()));

it('is played by two phones: they run, jump and see the same score, also after a reload', async () => {
  const court = await start();
  const [owner, guest] = game.table.seats;
  const [first, second] = [court.players.get(owner.player.id), court.players.get(guest.player.id)];
  if (!first || !second) throw new Error('A player is missing.');

  const stick = await stickOf(owner.page).boundingBox();
  if (!stick) throw new Error('There is no stick.');
  const [x, y] = [stick.x + stick.width / 2, stick.y + stick.height / 2];
  await owner.page.mouse.move(x, y);
  await owner.page.mouse.down();
  await owner.page.mouse.move(x, y - 60);
  // Up is towards the net for both teams.
  await waitFor('a run to the net', async () => Math.abs(first.at.x) < 1);
  await owner.page.mouse.up();

  let highest = 0;
  const watching = setInterval(() => {
    // A jump can rise and fall between two polls, so the peak is kept rather than the height of
    // the moment.
    highest = Math.max(highest, second.at.y);
  }, 20);
  await guest.page.getByRole('button', { name: 'پرش' }).tap();
  await waitFor('a jump', async () => highest > 0.5);
  clearInterval(watching);

  // The ball goes on scoring.
  const setting = setInterval(() => court.points.splice(0, 2, 7, 4), 20);
  // Entry 0 of the points is red and entry 1 is blue, hence 7 and 4 here and after the reload.
  await seeScore('قرمز 7');
  await guest.page.reload();
  await boardOf(guest.page).waitFor();
  await seeScore('آبی 4');
  clearInterval(setting);
});

it('releases the scene of an ended match', async () => {
  const { page } = game.table.seats[0];
  const devtools = await page.context().newCDPSession(page);
  await page.evaluate(() => {
    // A weak reference does not keep the canvas alive, as a plain variable in this closure would.
    const scene = new WeakRef(document.querySelector('.arena-3d-board canvas') ?? {});
    Object.assign(window, { isSceneHeld: () => scene.deref() !== undefined });
  });
  endNow();
  // The next match starts on the same page; a reload would drop the window function asked below.
  await start();
  await waitFor('the garbage collector', async () => {
    await devtools.send('HeapProfiler.collectGarbage');
    return page.evaluate(() => !(window as unknown as { isSceneHeld: () => boolean }).isSceneHeld());
  });
});

it('tells a draw as a draw', async () => {
  findCourt()?.points.fill(3);
  endNow();
  await Promise.all(pages.map((page) => page.getByText('مساوی').first().waitFor()));
});

it('is won by the team that is still there', async () => {
  const court = await start();
  const [owner, guest] = game.table.seats;
  // For side 1 this fills index 1 alone: the guest's team has 9 points when it leaves, so the
  // owner's win comes from staying.
  court.points.fill(9, court.players.get(guest.player.id)?.side, 2);
  await game.table.command(guest.player, ['game:leave', { matchId: game.match.id }]);
  await owner.page.getByText('شما بردید').waitFor();
  expect(findCourt).toThrow();
});
