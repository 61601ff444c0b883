/*
 * Plays one laser runner match on two phones, where one player swipes and the other does nothing.
 * The course is picked beforehand and forced through the server's random source, so the outcome
 * depends on the swipe and not on luck.
 */
import { afterAll, beforeAll, it } from 'vitest';
import { waveBeams } from '#rules/laser-runner/course.ts';
import type { LaserRunnerState } from '#rules/records/realtime.ts';
import { drawFinger } from './kit/finger.ts';
import { drawLess, LayableTable } from './kit/layableTable.ts';
import { waitFor } from './kit/matchTable.ts';

let game: LayableTable<LaserRunnerState>;

beforeAll(async () => {
  game = await LayableTable.open('laser_runner', [], drawLess);
});
// The game is undefined if opening it failed.
afterAll(() => game?.close());

/** A random number that gives a course whose first wave blocks the middle of both tracks, but not the left of the first. */
function chooseCourse(): number {
  const blocked = (seed: number, track: number) => waveBeams(seed, 0, track).map(({ x }) => Math.sign(x) + 0);
  for (let number = 0; number < 1; number += 0.001) {
    // The course tried here is the one played only if the game makes its seed from the random
    // number by the same formula. For example, 0.001 gives 2147483.
    const seed = Math.floor(number * 2 ** 31);
    const [first, second] = [blocked(seed, 0), blocked(seed, 1)];
    if (!first.includes(-1) && second.includes(0)) return number;
  }
  throw new Error('There is no such course.');
}

it('a swipe saves the runner, who then wins', async () => {
  const { server, table } = game;
  const [runner, idler] = table.seats;
  const number = chooseCourse();
  server.context.random = () => number;
  const introduction = ['۲ دونده در مسابقه', 'به لیزرها نخور؛ آخرین نفر برنده است'];
  // Waiting begins before the start so that a briefly shown introduction is not missed.
  const introduced = Promise.all(introduction.map((text) => idler.page.getByText(text).waitFor()));
  await table.start();
  const { startsAt } = await waitFor('the start', async () => {
    const snapshot = server.context.live.matches.get(game.match.id)?.snapshot;
    return snapshot?.gameSlug === 'laser_runner' && snapshot.data;
  });
  // Swipes 200 ms after the start, or at once if that moment has passed.
  await runner.page.waitForTimeout(Math.max(0, startsAt + 200 - Date.now()));
  // 100 pixels to the left, with a slight slope as a real finger has.
  await drawFinger(runner.page, { x: 250, y: 400 }, { x: 150, y: 410 });
  await introduced;

  await Promise.all([
    runner.page.getByText('برنده شدی').waitFor(),
    idler.page.getByText('مسابقه تمام شد').waitFor(),
  ]);
  await runner.page.getByText('شما بردید').waitFor();
  await idler.page.getByText('شما باختید').waitFor();
});
