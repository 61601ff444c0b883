import type { Game } from '#runtime/board/game.ts';
import { noMedia } from '#runtime/board/gameMedia.ts';
import { markNobody, noLine } from '#runtime/board/seats/turnMarks.ts';

/** The artists' tools open like games for one player. */
export const tool: Game = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: {},
  media: noMedia,
  isHeavy: false,
  seats: null,
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'none' },
  settings: [],
  items: null,
};
