import { prepareCardAtlas } from '#cosmetics/cardAtlas.ts';
import { defaultItemImage } from '#cosmetics/itemImages.ts';
import type { Game } from '#runtime/board/game.ts';
import { ownMedia, preloadSoundsOf } from '#runtime/board/gameMedia.ts';
import { isOnTurn, markTurn, noLine } from '#runtime/board/seats/turnMarks.ts';
import type { TurnGameState } from '#runtime/rules/records/match.ts';
import { seatOf, teamNameClass } from '../lobbySeats.ts';

interface HokmState extends TurnGameState {
  phase: string;
}

export type HokmMoves = { 'hokm_pasoor:choose_trump': [suit: string]; 'hokm_pasoor:play': [cardId: string] };

export const hokm: Game<HokmState, HokmMoves> = {
  board: null,
  moves: {
    'hokm_pasoor:choose_trump': (state, { userId }, suit) =>
      state.phase === 'choosing_trump' && isOnTurn(state, userId) && { payload: { suit } },
    'hokm_pasoor:play': (state, { userId, hasPending }, cardId) =>
      !hasPending && state.phase === 'playing' && isOnTurn(state, userId) && { payload: { cardId } },
  },
  media: {
    ...ownMedia('hokm-pasoor'),
    preload: (urls) => Promise.all([preloadSoundsOf(urls), prepareCardAtlas()]),
  },
  isHeavy: false,
  seats: null,
  turnMark: markTurn,
  line: noLine,
  hasTutorial: true,
  ending: { kind: 'none' },
  settings: [],
  items: {
    label: 'آیتم‌های بازی',
    choices: [
      {
        slot: 'cards',
        title: 'انتخاب تم کارت',
        defaultName: 'دسته پیش‌فرض',
        defaultImage: defaultItemImage('cards'),
      },
    ],
    shopHint: 'از فروشگاه می‌توانید تم کارت بخرید.',
  },
  nameClass: (room, member) => teamNameClass(seatOf(room, member)),
  hasTeams: true,
};
