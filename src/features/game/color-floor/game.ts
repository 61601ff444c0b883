/*
 * Describes the game to the surrounding app: how its board is loaded, how it ends, and which
 * settings and items it offers. It has no moves, seats or turn marks.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { characterGameMedia } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';

/**
 * The board is imported dynamically, so its 3D code is fetched only when `load` is called.
 */
export const colorFloor: Game<RealtimeArenaState> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {},
  media: characterGameMedia('arena-3d', 'color-floor'),
  isHeavy: true,
  seats: null,
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'own', durationMs: 2200 },
  mayEndWithoutWinner: true,
  settings: [
    {
      kind: 'switch',
      key: 'fallingTiles',
      label: 'حالت کاشی‌های سقوط‌کننده',
      hint: 'کاشی‌ها سفید شروع می‌شوند و هر کاشی پس از ۳ ثانیه لرزش و قرمز شدن می‌افتد.',
      summary: { on: 'حالت کاشی‌های سقوط‌کننده فعال است', off: 'حالت معمولی کف رنگی فعال است' },
    },
  ],
  items: characterChoice,
};
