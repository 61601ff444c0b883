import { characterChoice } from '#runtime/board/characterChoice.ts';
import type { Game } from '#runtime/board/game.ts';
import { characterGameMedia } from '#runtime/board/gameMedia.ts';
import { markNobody, noLine } from '#runtime/board/seats/turnMarks.ts';
import type { LaserRunnerState } from '#runtime/rules/records/realtime.ts';

export const laserRunner: Game<LaserRunnerState> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {},
  media: characterGameMedia(),
  isHeavy: true,
  seats: null,
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'own', durationMs: 4000 },
  mayEndWithoutWinner: true,
  settings: [],
  items: characterChoice,
};
