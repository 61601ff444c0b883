/*
 * Plays both kinds of the colour floor with two players and checks who wins. The floor is made
 * predictable by giving the server one constant random number, which start looks for by trying the
 * server's own generators until the floor suits the test. The tests share one table, and readFloor
 * looks into the server's live match for what the pages do not tell.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { colorFloorSpawnPose, colorFloorTileIndexAt } from '#rules/sharedCharacter.ts';
import { createStage } from '#server/games/color-floor/colorStages.ts';
import { createDropTimes } from '#server/games/color-floor/fallingTiles.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { type Seat, waitFor } from './kit/matchTable.ts';

const colorNames = { red: 'قرمز', blue: 'آبی', yellow: 'زرد', green: 'سبز' };

let game: LayableTable<RealtimeArenaState>;
let arash: Seat;
let sara: Seat;

beforeAll(async () => {
  game = await LayableTable.open('color_floor', [], drawLess);
  [arash, sara] = game.table.seats;
});
afterAll(() => game?.close());

/**
 * Gives null until the match has a snapshot of this game, which lets waitFor wait for the first
 * one.
 */
function readFloor() {
  const snapshot = game.server.context.live.matches.get(game.match.id)?.snapshot;
  return snapshot?.gameSlug === 'color_floor' ? snapshot.data : null;
}

const titleOf = ({ page }: Seat) => page.locator('.arena-3d-board output');
const seeTitle = (seat: Seat, text: string) => titleOf(seat).getByText(text).waitFor();

/** The tiles on which the two players start. */
const [ownTile = 0, otherTile = 0] = [0, 1].map((place) => {
  const { x, z } = colorFloorSpawnPose(place, 2);
  return colorFloorTileIndexAt(x, z);
});

/** Starts a match whose random numbers are all the same one, chosen so that the floor fits the test. */
async function start(fallingTiles: boolean, fits: (random: () => number) => boolean) {
  // Tries 0, 0.001, 0.002 and so on up to 0.999, and takes the first number that gives a suitable
  // floor.
  const number = [...Array(1000).keys()].map((step) => step / 1000).find((value) => fits(() => value));
  if (number === undefined) throw new Error('There is no such floor.');
  // Has to be set before the start, as the floor is drawn from it. It stays until the next start
  // replaces it.
  game.server.context.random = () => number;
  await game.table.start({ fallingTiles });
  return waitFor('the first snapshot', async () => readFloor());
}

it('lets who stands on the announced colour win', async () => {
  const { round } = await start(false, (random) => {
    const { target, tiles } = createStage(1, random);
    // The first player already stands on the right colour and the second does not, so the round is
    // decided without a step.
    return tiles[ownTile] === target && tiles[otherTile] !== target;
  });
  const name = colorNames[round.target];
  await Promise.all([seeTitle(arash, name), seeTitle(sara, name)]);
  await Promise.all([seeTitle(arash, 'برنده شدی!'), seeTitle(sara, 'بازی را باختی')]);
  await arash.page.getByText('شما بردید').waitFor();
  await sara.page.getByText('شما باختید').waitFor();
});

it('lets players walk between falling tiles, and who is left alone wins', async () => {
  await start(true, (random) => {
    const times = createDropTimes(random);
    // Both starting tiles have to last beyond 20,000, so nobody falls while the test is walking. A
    // tile without a time counts as 0 and rules the number out.
    return Math.min(times[ownTile] ?? 0, times[otherTile] ?? 0) > 20_000;
  });
  await seeTitle(sara, 'کاشی‌های سقوط‌کننده');
  const place = () => readFloor()?.players.find(({ id }) => id === sara.player.id)?.z ?? 0;
  const before = place();
  await sara.page.keyboard.down('KeyW');
  // Either direction counts, as the test does not depend on where she faces.
  await waitFor('her to walk', async () => Math.abs(place() - before) > 0.3);
  await sara.page.keyboard.up('KeyW');
  await game.table.command(sara.player, ['game:leave', { matchId: game.match.id }]);
  await seeTitle(arash, 'برنده شدی!');
  await arash.page.waitForURL(`**/rooms/${game.table.roomId}`);
  // A missing snapshot would only give null. The throw shows that the table has no match left to
  // ask for.
  expect(readFloor).toThrow();
});
