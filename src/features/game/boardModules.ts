import type { BoardModule } from '#board-kit/boardProps.ts';
import { findGame } from './games.ts';

const modules = new Map<string, Promise<BoardModule>>();

/** Caches one promise for each game, as React's `use` requires; a failed load is repeated. Null without a board. */
export function loadBoardModule(slug: string): Promise<BoardModule> | null {
  const board = findGame(slug)?.board;
  if (!board) return null;
  let module = modules.get(slug);
  if (!module) {
    module = board.load();
    modules.set(slug, module);
    module.catch(() => modules.delete(slug));
  }
  return module;
}

/** Loads the board's code in the lobby, so that the match can show it at once. */
export function preloadBoard(slug: string) {
  // The match repeats a failed load.
  loadBoardModule(slug)?.catch(() => {});
}
