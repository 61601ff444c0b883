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

/**
 * Finds what the user can touch on the vertical middle line, between `top` and `bottom` (shares of the height): over it
 * the mouse pointer becomes a hand. The camera may still move.
 */
const findTouchable = ({ page }: Seat, top: number, bottom: number) =>
  boardOf(page).evaluate(
    (canvas, { top, bottom }) => {
      const box = canvas.getBoundingClientRect();
      const x = box.x + box.width / 2;
      const places: number[] = [];
      for (let y = box.y + top * box.height; y < box.y + bottom * box.height; y += 4) {
        canvas.dispatchEvent(new PointerEvent('pointermove', { clientX: x, clientY: y }));
        if (canvas.style.cursor === 'pointer') places.push(y);
      }
      const y = places[Math.floor(places.length / 2)];
      return y === undefined ? null : { x, y };
    },
    { top, bottom },
  );

/** The camera still moves when a turn begins, and a tap could fall on something else. */
const mostMovement = 8;

/** Touches the thing between `top` and `bottom`, once it stands still, until something has happened. */
async function touchTable(seat: Seat, top: number, bottom: number, hasHappened: () => boolean) {
  let before = Number.NaN;
  await waitFor('the touch', async () => {
    if (hasHappened()) return true;
    const place = await findTouchable(seat, top, bottom);
    if (place && Math.abs(place.y - before) <= mostMovement)
      await seat.page.touchscreen.tap(place.x, place.y);
    before = place?.y ?? Number.NaN;
    await seat.page.waitForTimeout(200);
    return hasHappened();
  });
}

it('a player looks at the shell, takes the gun and wins with the last shot', async () => {
  const { table } = game;
  await table.start();
  await waitFor('the first turn', async () => stateNow().turnStartedAt !== null);
  const [shooter, target] = table.seats;
  const heard: string[] = [];
  const listener = target.player.connect();
  listener.onAny((_, message) => heard.push(JSON.stringify(message)));
  await waitFor('the listener', async () => listener.connected);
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
