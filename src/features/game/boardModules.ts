import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { BoardModule } from '#board-kit/boardProps.ts';
import { isStuck, loadCode } from '#media/patientLoad.ts';
import { findGame } from './games.ts';

const modules = new Map<string, Promise<BoardModule>>();
const givenUp = new Set<string>();

/** Number of failures by game, while its board's code is loading. */
export const boardFailureStore = createStore<Record<string, number>>()(() => ({}));

export const useIsBoardStuck = (slug: string) =>
  useStore(boardFailureStore, (failures) => isStuck(failures[slug]));

/**
 * Caches one promise for each game, as React's `use` requires. A failed load is repeated for a while before it rejects.
 * Null without a board.
 */
export function loadBoardModule(slug: string): Promise<BoardModule> | null {
  const board = findGame(slug)?.board;
  if (!board) return null;
  const known = modules.get(slug);
  if (known) return known;
  const note = (failures: number) => boardFailureStore.setState({ [slug]: failures });
  const module = loadCode<BoardModule>(() => board.load(), note);
  modules.set(slug, module);
  module.then(
    () => note(0),
    () => givenUp.add(slug),
  );
  return module;
}

/** Loads the board's code in the lobby, so that the match can show it at once. */
export function preloadBoard(slug: string) {
  if (givenUp.delete(slug)) modules.delete(slug);
  // The match shows the error.
  loadBoardModule(slug)?.catch(() => {});
}
