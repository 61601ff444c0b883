import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

let game: LayableTable<RealtimeArenaState>;

beforeAll(async () => {
  game = await LayableTable.open('arena_3d', [], drawLess);
});
afterAll(() => game?.close());
beforeEach(async () => {
  if (!(await game.table.readMatch())) await game.table.start();
  await waitFor('the first snapshot', async () => readPoses() !== null);
  // On a slow machine the tests take longer than a match.
  game.server.context.store.matches.put({ ...game.match, endsAt: null });
});

function readPoses() {
  const snapshot = game.server.context.live.matches.get(game.match.id)?.snapshot;
  return snapshot?.gameSlug === 'arena_3d' ? snapshot.data.players : null;
}

function poseOf({ player }: Seat) {
  const pose = readPoses()?.find(({ id }) => id === player.id);
  if (!pose) throw new Error('The player is not in the snapshot');
  return pose;
}

it('leads a player with the stick to where he points; the other one sees it', async () => {
  const [arash, sara] = game.table.seats;
  const stick = arash.page.getByRole('group', { name: 'جویاستیک حرکت' });
  const box = await stick.boundingBox();
  if (!box) throw new Error('There is no stick');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  const label = sara.page.locator('.arena-3d-board').getByText('آرش');
  const before = await label.boundingBox();
  const start = poseOf(arash);
  const { mouse } = arash.page;
  await mouse.move(x, y);
  await mouse.down();
  // The first player looks against the z axis, so his right is along x.
  await mouse.move(x + 60, y);
  await waitFor('him to walk', async () => poseOf(arash).x > start.x + 1);
  await mouse.up();
  await waitFor('him to stand', async () => poseOf(arash).motion === 'idle');
  expect(poseOf(arash).z).toBeCloseTo(start.z, 1);
  await waitFor('his name to move', async () => {
    const now = await label.boundingBox();
    return before && now && Math.abs(now.x - before.x) > 10;
  });
});

it('stands still behind a dialog, and goes on after a reload where he stood', async () => {
  const [, sara] = game.table.seats;
  const { page } = sara;
  const start = poseOf(sara);
  await page.keyboard.down('KeyW');
  await waitFor('her to walk', async () => poseOf(sara).z > start.z + 0.5);
  await page.getByRole('button', { name: 'منوی بازی' }).tap();
  await page.getByRole('menuitem', { name: /تنظیمات/ }).tap();
  await page.getByRole('dialog').waitFor();
  // Steps that were still on their way come late on a busy machine.
  const { x, z } = await waitFor('her to stand', async () => {
    const before = poseOf(sara);
    await page.waitForTimeout(500);
    const now = poseOf(sara);
    return now.motion === 'idle' && now.z === before.z && now;
  });
  await page.reload();
  await page.getByRole('group', { name: 'جویاستیک حرکت' }).waitFor();
  expect(poseOf(sara)).toMatchObject({ x, z });
  await page.keyboard.down('KeyW');
  await waitFor('her to walk on', async () => poseOf(sara).z > z + 0.3);
  await page.keyboard.up('KeyW');
  expect(Math.abs(poseOf(sara).x - x)).toBeLessThan(0.1);
});

it('ends without winners and losers', async () => {
  const { context } = game.server;
  context.store.matches.put({ ...game.match, endsAt: Date.now() });
  await Promise.all(game.pages.map((page) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
  const { lastFinish } = context.store.rooms.get(game.table.roomId) ?? {};
  expect(lastFinish?.message.result).toMatchObject({ winners: [], losers: [] });
});
