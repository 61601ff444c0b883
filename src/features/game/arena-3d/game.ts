import { characterChoice } from '#runtime/board/characterChoice.ts';
import type { Game } from '#runtime/board/game.ts';
import { characterGameMedia } from '#runtime/board/gameMedia.ts';
import { markNobody, noLine } from '#runtime/board/seats/turnMarks.ts';
import type { RealtimeArenaState } from '#runtime/rules/records/realtime.ts';

export const arena3d: Game<RealtimeArenaState> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {},
  media: characterGameMedia('arena-3d'),
  isHeavy: true,
  seats: null,
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'none' },
  settings: [],
  items: characterChoice,
};
