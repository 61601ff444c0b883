/*
 * Describes the game to the board kit: it loads the board on demand and predicts both kinds of
 * move on the client. Each move handler yields the payload together with the predicted state, or a
 * falsy value when another move is still pending or the prediction is null.
 */
import type { Game } from '#board-kit/game.ts';
import { boardGameMedia } from '#board-kit/gameMedia.ts';
import { markTurn, noLine } from '#board-kit/seats/turnMarks.ts';
import { getServerNow } from '#core/match/clock.ts';
import type { BoardCell } from '#rules/boardCell.ts';
import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import { predictQuoridorMove, predictQuoridorWall, type QuoridorState } from '#rules/quoridor/quoridor.ts';

export type QuoridorMoves = {
  'quoridor:move': [to: BoardCell];
  'quoridor:place_wall': [wall: QuoridorWall];
};

/** The board shows the winner's last step before the result banner covers it. */
const quoridorResultDelayMs = 1050;

/**
 * A null prediction passes straight through, so it never comes with a payload.
 */
const predicted = (payload: object, predictedState: QuoridorState | null) =>
  predictedState && { payload, predictedState };

/**
 * Predicted states are stamped from the server clock, as ISO text.
 */
const serverTime = () => new Date(getServerNow()).toISOString();

export const quoridor: Game<QuoridorState, QuoridorMoves> = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: {
    'quoridor:move': (state, { userId, hasPending }, to) =>
      !hasPending && predicted({ to }, predictQuoridorMove(state, userId, to, serverTime())),
    'quoridor:place_wall': (state, { userId, hasPending }, wall) =>
      !hasPending && predicted(wall, predictQuoridorWall(state, userId, wall, serverTime())),
  },
  media: boardGameMedia('quoridor'),
  isHeavy: false,
  seats: 'versus',
  turnMark: markTurn,
  line: noLine,
  hasTutorial: true,
  ending: {
    kind: 'banner',
    // Only a single winner has a last step to wait for; a draw, with none or several, gets no
    // delay.
    delayMs: (_state, { winners }) => (winners.length === 1 ? quoridorResultDelayMs : 0),
  },
  timeLimitText: 'زمان بازی تمام شد؛ هر کس به مقصد نزدیک‌تر باشد، برنده است',
  settings: [],
  items: null,
};
