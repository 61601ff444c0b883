import { characterChoice } from '#runtime/board/characterChoice.ts';
import type { Game } from '#runtime/board/game.ts';
import { ownMedia, preloadSoundsOf } from '#runtime/board/gameMedia.ts';
import { markNobody, noLine } from '#runtime/board/seats/turnMarks.ts';
import type { DiscoPartyState } from '#runtime/rules/records/discoParty.ts';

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
  items: characterChoice,
};
