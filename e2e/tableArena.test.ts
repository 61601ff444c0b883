import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ServerState } from '#server/games/table-arena/load.ts';
import { LayableTable, lowerQuality } from './kit/layableTable.ts';
import { boardOf, type Seat, waitFor } from './kit/matchTable.ts';

let game: LayableTable<ServerState>;

beforeAll(async () => {
  game = await LayableTable.open('table_arena', [], lowerQuality);
});
afterAll(() => game?.close());

const stateNow = () => game.match.state as ServerState;

/** Touches the middle of the table from `top` to `bottom` (shares of its height) until something has happened. */
async function touchTable({ page }: Seat, top: number, bottom: number, hasHappened: () => boolean) {
  const box = await boardOf(page).boundingBox();
  if (!box) throw new Error('There is no table');
  let share = top;
  await waitFor('the touch', async () => {
    if (hasHappened()) return true;
    await page.touchscreen.tap(box.x + box.width / 2, box.y + share * box.height);
    share = share + 0.03 > bottom ? top : share + 0.03;
    await page.waitForTimeout(200);
    return hasHappened();
  });
}

it('a player looks at the shell, takes the gun and wins with the last shot', async () => {
  const { table } = game;
  await table.start();
  await waitFor('the first turn', async () => stateNow().turnStartedAt !== null);
  const [shooter, target] = table.seats;
  const heard: string[] = [];
  target.player.connect().onAny((_, message) => heard.push(JSON.stringify(message)));
  await game.lay((state) => ({
    ...state,
    shells: ['live', 'blank'],
    shellsRemaining: 2,
    turnDurationSeconds: 600,
    currentTurnUserId: shooter.player.id,
    players: state.players.map((player) => ({
      ...player,
      lives: 1,
      items: player.id === shooter.player.id ? [{ id: 'glass', kind: 'peek' }] : [],
    })),
  }));

  // The text is gone after three seconds, and a busy machine may draw no frame in that time.
  const told = shooter.page.evaluate(
    (text) =>
      new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (document.body.textContent.includes(text)) resolve();
        });
        observer.observe(document.body, { childList: true, subtree: true, characterData: true });
      }),
    'تیر واقعی',
  );
  await touchTable(shooter, 0.75, 0.95, () => stateNow().lastItemUse !== null);
  await told;
  expect(await target.page.getByText('تیر واقعی').count()).toBe(0);
  expect(heard.join()).toContain('presentationEndsAt');
  expect(heard.join()).not.toMatch(/peekedShell|"shells"|"known"/);

  await touchTable(shooter, 0.48, 0.6, () => stateNow().gunPickedUp);
  // The button follows the head of the player, so it may never stand still on a slow machine.
  await shooter.page.getByRole('button', { name: 'شلیک به سارا' }).dispatchEvent('click');
  await Promise.all([
    shooter.page.getByText('شما بردید').waitFor(),
    target.page.getByText('شما باختید').waitFor(),
  ]);
});
