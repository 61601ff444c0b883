import type { Game } from '#board-kit/game.ts';
import { noMedia } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';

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
