/*
 * Describes the table arena to the board kit: how the board is loaded, which moves exist, what
 * media it needs and when it is over. A move handler turns the player's action into a payload, or
 * gives false when it isn't his turn or the turn's timing doesn't allow it yet.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { ownMedia, preloadSoundsOf } from '#board-kit/gameMedia.ts';
import { isOnTurn, markTurn, winnerLine } from '#board-kit/seats/turnMarks.ts';
import { getGameNow } from '#core/match/clock.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaState } from '#rules/table-arena/state.ts';
import { hasTurnStarted, isPickupOpen } from '#rules/table-arena/timing.ts';
import { getTableArenaEndDelayMs } from './endDelay.ts';

/**
 * The tuples are the arguments that a handler below receives after the state and the player.
 */
export type TableArenaMoves = {
  'table_arena:pickup': [];
  'table_arena:shoot': [targetUserId: UserId];
  'table_arena:use_item': [itemId: string];
};

export const tableArena: Game<TableArenaState, TableArenaMoves> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {
    'table_arena:pickup': () => ({}),
    'table_arena:shoot': (state, { userId }, targetUserId) =>
      isOnTurn(state, userId) &&
      hasTurnStarted(state.turnStartedAt, getGameNow()) && { payload: { targetUserId } },
    'table_arena:use_item': (state, { userId }, itemId) =>
      isOnTurn(state, userId) && isPickupOpen(state.turnStartedAt, getGameNow()) && { payload: { itemId } },
  },
  media: {
    ...ownMedia('table-arena'),
    bundles: ['game:table_arena', 'game:shared_character'],
    preload: preloadSoundsOf,
  },
  isHeavy: true,
  seats: 'small-row',
  turnMark: markTurn,
  line: winnerLine,
  // The number of extra shots is shown in the same place.
  aim({ extraShotsRemaining, players }, userId) {
    // Spectators and players who are out get no aim text.
    const isPlaying = players.some(({ id, isAlive }) => id === userId && isAlive);
    return isPlaying && extraShotsRemaining === 0 ? 'به بقیه شلیک کنید؛ آخرین بازمانده برنده است' : null;
  },
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه با تعداد جان‌های باقی‌مانده مشخص شد',
  hasTutorial: false,
  ending: {
    kind: 'banner',
    // The banner waits for the last shot and one more second if somebody won: a closing shot of
    // 3000 ms gives 4000, a win without one gives 1000, and no winner with no such shot gives 0.
    delayMs: (state) =>
      state.status === 'finished' ? getTableArenaEndDelayMs(state) + (state.matchWinnerUserId ? 1000 : 0) : 0,
    isOver: ({ status }) => status === 'finished',
  },
  settings: [],
  items: characterChoice,
};
