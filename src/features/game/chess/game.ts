/*
 * Describes chess to the shared board kit in one object: its board, moves, media, turn mark,
 * spoken line, ending and shop items. The board is imported only when `load` is called, so its
 * code stays out of this module's static imports.
 */
import type { Game } from '#board-kit/game.ts';
import { boardGameMedia } from '#board-kit/gameMedia.ts';
import { isOnTurn, markTurn, noLine } from '#board-kit/seats/turnMarks.ts';
import { defaultItemImage, itemImages } from '#cosmetics/itemImages.ts';
import type { ChessState } from '#rules/chess/chess.ts';
import type { ChessMove } from '#rules/chess/match.ts';
import { chessDefaultItem } from '#rules/items.ts';
import { checkmateCinematicMs } from './checkmateCinematic.ts';
import { describeChess } from './spokenLine.ts';

export type ChessMoves = { 'chess:move': [move: ChessMove] };

/**
 * A move made out of turn gives `false` instead of a payload. Otherwise just the three named
 * fields are sent on.
 */
export const chess: Game<ChessState, ChessMoves> = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: {
    'chess:move': (state, { userId }, { from, to, promotion }) =>
      isOnTurn(state, userId) && { payload: { from, to, promotion } },
  },
  media: boardGameMedia('chess'),
  isHeavy: false,
  seats: 'versus',
  turnMark: markTurn,
  line: noLine,
  spokenLine: describeChess,
  hidesRunningMark: true,
  hasTutorial: true,
  ending: {
    kind: 'banner',
    // After a checkmate the banner waits 1650 + 50 = 1700 ms, until the animation is over. Other
    // endings, or a mate without a last move to animate, wait 0 ms.
    delayMs: ({ endedBy, lastMove }) => (endedBy === 'checkmate' && lastMove ? checkmateCinematicMs + 50 : 0),
  },
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه با ارزش مهره‌های مانده مشخص شد',
  settings: [],
  items: {
    label: 'آیتم‌های بازی',
    choices: [
      {
        slot: 'skin',
        title: 'انتخاب ظاهر شطرنج',
        defaultName: chessDefaultItem.name,
        defaultImage: itemImages[chessDefaultItem.id] ?? defaultItemImage('skin'),
      },
    ],
    shopHint: null,
  },
};
