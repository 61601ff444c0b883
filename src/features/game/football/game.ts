/*
 * Describes football to the board that hosts it: how its page is loaded, which moves are open to a
 * player, whose turn is marked, how a match ends and which items can be chosen. A move function
 * checks the current state and the user, then gives the payload to send, or a falsy value when the
 * move is not open. Pictures and sounds are delegated to the media module.
 */
import type { Game } from '#board-kit/game.ts';
import { ownMedia } from '#board-kit/gameMedia.ts';
import { isOnTurn, markTurn, noLine } from '#board-kit/seats/turnMarks.ts';
import { defaultItemImage } from '#cosmetics/itemImages.ts';
import type { FootballShotInput, FootballState } from '#rules/football/football.ts';
import { clearFootballImages, preloadFootballAssets, primeFootballAudio } from './media.ts';

export type FootballMoves = {
  'football:shoot': [shot: FootballShotInput];
  'football:choose_formation': [formationId: string];
};

const footballGoalBannerDelayMs = 2000;

export const football: Game<FootballState, FootballMoves> = {
  board: { place: 'page', staysMounted: true, load: () => import('./Board.tsx') },
  moves: {
    'football:shoot': (state, { userId }, { discNum, dirX, dirY, power }) =>
      state.phase === 'playing' && isOnTurn(state, userId) && { payload: { discNum, dirX, dirY, power } },
    'football:choose_formation': (
      { awayFormationId, homeFormationId, phase, players, status },
      { userId },
      formationId,
    ) => {
      const player = players.find(({ id }) => id === userId);
      if (!player || status !== 'playing' || phase !== 'choosing_formation') return null;
      // Each side chooses once. With homeFormationId "2-2" and no awayFormationId, the home player
      // gets null here while the away player still gets a payload.
      const chosen = player.side === 'home' ? homeFormationId : awayFormationId;
      return chosen ? null : { payload: { formationId } };
    },
  },
  media: { ...ownMedia('football'), preload: preloadFootballAssets, release: clearFootballImages },
  isHeavy: true,
  seats: null,
  turnMark(state) {
    const { startsAt, turnStartedAt } = state;
    // The turn may be stamped before the match is due. With turnStartedAt 12:00:05 and startsAt
    // 12:00:10, the mark counts from 12:00:10; with the two swapped, the mark stays as markTurn
    // made it.
    const isKickoffLater = startsAt && (!turnStartedAt || Date.parse(startsAt) > Date.parse(turnStartedAt));
    return isKickoffLater ? { ...markTurn(state), startedAt: startsAt } : markTurn(state);
  },
  line: noLine,
  hasTutorial: false,
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه با تعداد گل‌ها مشخص شد',
  ending: {
    kind: 'banner',
    // A goal in the last shot keeps the banner back for 2000 ms, which leaves time for the goal to
    // be seen.
    delayMs: ({ lastShot }) => (lastShot?.scoredSide ? footballGoalBannerDelayMs : 0),
  },
  settings: [],
  items: {
    label: 'آیتم‌های بازی',
    choices: [
      {
        slot: 'disc',
        title: 'انتخاب مهره',
        defaultName: 'مهره پیش‌فرض',
        defaultImage: defaultItemImage('disc'),
      },
      {
        slot: 'pitch',
        title: 'انتخاب زمین',
        defaultName: 'زمین پیش‌فرض',
        defaultImage: defaultItemImage('pitch'),
      },
    ],
    shopHint: 'از فروشگاه می‌توانید مهره و زمین بخرید.',
  },
  unlockAudio: primeFootballAudio,
};
