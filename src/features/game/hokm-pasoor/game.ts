/*
 * Describes the game to the board kit in one object: board, moves, media, card themes and team
 * name colours. Each move function checks the current state and returns a payload, or a falsy
 * value if the move is not allowed. Playing a card also returns a predicted state. The board
 * component is imported when load() is called, not with this object.
 */
import type { Game } from '#board-kit/game.ts';
import { ownMedia, preloadSoundsOf } from '#board-kit/gameMedia.ts';
import { isOnTurn, markTurn, noLine } from '#board-kit/seats/turnMarks.ts';
import { getServerNow } from '#core/match/clock.ts';
import { preloadImage } from '#core/preloadMedia.ts';
import { prepareCardAtlas } from '#cosmetics/cardAtlas.ts';
import { defaultItemImage } from '#cosmetics/itemImages.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { HokmCardId, HokmSuit } from '#rules/hokm/cards.ts';
import { type HokmState, predictHokmPlay } from '#rules/hokm/hokm.ts';
import { seatOf, teamNameClass } from '../lobbySeats.ts';

/**
 * The argument lists here type the extra parameters of the functions under the same keys in
 * `moves`.
 */
export type HokmMoves = {
  'hokm_pasoor:choose_trump': [suit: HokmSuit];
  'hokm_pasoor:play': [cardId: HokmCardId];
};

export const hokmBackgroundUrl = gameMediaUrl('src/features/game/hokm-pasoor/download/images/background.jpg');

/**
 * Resolves when the sounds, the card atlas and the background are all done, and rejects as soon as
 * one of them fails.
 */
const preloadHokmAssets = (urls: readonly string[]) =>
  Promise.all([preloadSoundsOf(urls), prepareCardAtlas(), preloadImage(hokmBackgroundUrl)]);

export const hokm: Game<HokmState, HokmMoves> = {
  board: { place: 'page', staysMounted: true, load: () => import('./Board.tsx') },
  moves: {
    'hokm_pasoor:choose_trump': (state, { userId }, suit) =>
      state.phase === 'choosing_trump' && isOnTurn(state, userId) && { payload: { suit } },
    'hokm_pasoor:play'(state, { userId, hasPending }, cardId) {
      const now = new Date(getServerNow()).toISOString();
      // While another move is pending no card can be played, so predictions do not stack up. A
      // null prediction refuses the move as well.
      const predictedState = hasPending ? null : predictHokmPlay(state, userId, cardId, now);
      return predictedState && { payload: { cardId }, predictedState };
    },
  },
  media: { ...ownMedia('hokm-pasoor'), preload: preloadHokmAssets },
  isHeavy: false,
  seats: null,
  turnMark: markTurn,
  line: noLine,
  aim: () => 'زودتر از حریف 7 دست بگیر',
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
