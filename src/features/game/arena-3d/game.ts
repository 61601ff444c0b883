/*
 * Registers the arena with the board kit as a full-page game whose board loads on demand; it
 * declares no moves, seats, tutorial, settings or ending of its own.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { characterGameMedia } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';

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
