/*
 * Describes laser runner to the code that hosts games: its board is loaded on demand, it has no
 * moves, seats or settings, and a match may end without a winner.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { characterGameMedia } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';
import type { LaserRunnerState } from '#rules/records/realtime.ts';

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
