/*
 * Checks how loading a board's code copes with failures, using fake timers to skip the pauses
 * between tries. Each test takes a different game, because boardModules.ts keeps its promises and
 * failure counts from one test to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { BoardModule } from '#board-kit/boardProps.ts';
import { boardFailureStore, loadBoardModule, preloadBoard } from './boardModules.ts';
import { findGame } from './games.ts';

const module: BoardModule = { Board: () => null };

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function failingLoads(slug: string) {
  const board = findGame(slug)?.board;
  if (!board) throw new Error(`${slug} has no board`);
  return vi.spyOn(board, 'load').mockRejectedValue(new Error('404'));
}

it('loads a board again after growing pauses, however often it is rendered', async () => {
  const load = failingLoads('chess');
  const shown = loadBoardModule('chess');
  // 100 renders at 100 ms cover 10 seconds, which includes the tries at 0, 1, 3 and 7 seconds. The
  // next one falls into the 8 seconds advanced further down, when the load succeeds.
  for (let render = 0; render < 100; render += 1) {
    await vi.advanceTimersByTimeAsync(100);
    expect(loadBoardModule('chess')).toBe(shown);
  }
  // After 0, 1, 3 and 7 seconds.
  expect(load).toHaveBeenCalledTimes(4);
  expect(boardFailureStore.getState().chess).toBe(4);
  load.mockResolvedValue(module);
  await vi.advanceTimersByTimeAsync(8000);
  expect(await shown).toBe(module);
  expect(boardFailureStore.getState().chess).toBe(0);
});

it('gives up a file that is gone until the next lobby', async () => {
  const load = failingLoads('ludo');
  preloadBoard('ludo');
  await vi.advanceTimersByTimeAsync(300_000);
  // By now the tries are used up. Asking again returns the cached rejection without a new load;
  // only another preload forgets it and starts over.
  const tries = load.mock.calls.length;
  expect(tries).toBeLessThan(12);
  await expect(loadBoardModule('ludo')).rejects.toThrow('404');
  expect(load).toHaveBeenCalledTimes(tries);
  load.mockResolvedValue(module);
  preloadBoard('ludo');
  expect(await loadBoardModule('ludo')).toBe(module);
});
