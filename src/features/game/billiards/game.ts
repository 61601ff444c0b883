/*
 * Registers billiards with the board kit and defines its single move. A shot from the board
 * becomes the move's payload unchanged, without a look at the state or the mover. The result
 * banner waits until the replay is over: if the next turn starts in 2 seconds the delay is 2000
 * ms, and it is 0 once that time has passed or when there was no shot.
 */
import type { Game } from '#board-kit/game.ts';
import { ownMedia } from '#board-kit/gameMedia.ts';
import { markTurn, noLine } from '#board-kit/seats/turnMarks.ts';
import { getGameNow } from '#core/match/clock.ts';
import type { BilliardsShot, BilliardsState } from '#rules/billiards/billiards.ts';

export type BilliardsMoves = { 'billiards:shoot': [shot: BilliardsShot] };

export const billiards: Game<BilliardsState, BilliardsMoves> = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: { 'billiards:shoot': (_state, _mover, shot) => ({ payload: shot }) },
  media: ownMedia('billiards'),
  isHeavy: false,
  seats: null,
  turnMark: markTurn,
  line: noLine,
  aim: () => 'توپ‌های خودت، بعد توپ ۸',
  hasTutorial: true,
  ending: {
    kind: 'banner',
    // The server sets the start of the next turn to the end of the shot's replay.
    delayMs: ({ lastShot, turnStartedAt }) =>
      lastShot && turnStartedAt ? Math.max(0, Date.parse(turnStartedAt) - getGameNow()) : 0,
  },
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه از روی توپ‌هایی که در پاکت افتاده‌اند حساب شد',
  settings: [],
  items: null,
};
