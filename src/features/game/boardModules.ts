import type { BoardModule } from '#runtime/board/boardProps.ts';
import { findGame } from './games.ts';

const modules = new Map<string, Promise<BoardModule>>();

/** One promise a game, as drawing needs; a failed load is tried again. Null without a board. */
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

/** Whoever waits in the lobby sees the board at once when the match begins. */
export function preloadBoard(slug: string) {
  // A load that fails now is tried again by the match.
  loadBoardModule(slug)?.catch(() => {});
}
