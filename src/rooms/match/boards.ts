import type { BoardModule } from '#runtime/board/boardProps.ts';

interface BoardRow {
  /** "page": under everything else of the screen; "play-area": between header and chat bar. */
  place: 'page' | 'play-area';
  /** The board goes on into the next match instead of starting anew. */
  staysMounted?: true;
  load: () => Promise<BoardModule>;
}

const toolBoard: BoardRow = { place: 'play-area', load: () => import('./ToolBoard.tsx') };

/** The board of each game, by slug. */
const boards: Record<string, BoardRow> = {
  tic_tac_toe: { place: 'play-area', load: () => import('#features/game/tic-tac-toe/Board.tsx') },
  chess: { place: 'play-area', load: () => import('#features/game/chess/Board.tsx') },
  quoridor: { place: 'play-area', load: () => import('#features/game/quoridor/Board.tsx') },
  effect_viewer: toolBoard,
  model_viewer: toolBoard,
};

export const findBoard = (gameSlug: string | undefined): BoardRow | undefined =>
  gameSlug === undefined ? undefined : boards[gameSlug];

const modules = new Map<string, Promise<BoardModule>>();

/** One promise a game, as drawing needs; a failed load is tried again. */
export function loadBoardModule(gameSlug: string, { load }: BoardRow): Promise<BoardModule> {
  let module = modules.get(gameSlug);
  if (!module) {
    module = load();
    modules.set(gameSlug, module);
    module.catch(() => modules.delete(gameSlug));
  }
  return module;
}

/** Whoever waits in the lobby sees the board at once when the match begins. */
export function preloadBoard(gameSlug: string) {
  const row = findBoard(gameSlug);
  // A load that fails now is tried again by the match.
  if (row) loadBoardModule(gameSlug, row).catch(() => {});
}
