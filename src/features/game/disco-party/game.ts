/*
 * Describes the disco party to the board kit as plain data: it has no moves, settings, items or
 * tutorial, and the board's code is imported only when `load` is called.
 */
import type { Game } from '#board-kit/game.ts';
import { ownMedia, preloadSoundsOf } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';
import type { DiscoPartyState } from '#rules/records/discoParty.ts';

export const discoParty: Game<DiscoPartyState> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {},
  media: { ...ownMedia('disco-party'), preload: preloadSoundsOf },
  isHeavy: true,
  seats: 'row',
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'none' },
  settings: [],
  items: null,
};
