/*
 * Describes tic-tac-toe to the game shell: how to load its board, which moves are legal, whose
 * turn to mark, what to say after a round and which settings a room offers. A move is checked
 * against the rules before it becomes a payload, and the rest is derived from the state on demand.
 * The board is imported lazily, so its code loads only when needed.
 */
import type { Game } from '#board-kit/game.ts';
import { boardGameMedia } from '#board-kit/gameMedia.ts';
import { markTurn } from '#board-kit/seats/turnMarks.ts';
import type { BoardCell } from '#rules/boardCell.ts';
import { ticTacToeBoardSizes } from '#rules/records/room.ts';
import { canPlayCell, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';

export type TicTacToeMoves = { 'tic_tac_toe:place': [cell: BoardCell] };

function ticTacToeResultLine({ lastRoundResult, players, status }: TicTacToeState): string | null {
  // No line before the first result, nor once the match is finished.
  if (!lastRoundResult || status === 'finished') return null;
  const { isDraw, round, winnerUserId } = lastRoundResult;
  if (isDraw) return `Round ${round} ended in a draw.`;
  const winner = players.find(({ id }) => id === winnerUserId);
  return `${winner?.userId ?? 'A player'} won round ${round}.`;
}

/** Null between rounds. */
export const markTicTacToeTurn = (state: TicTacToeState) =>
  state.roundTransitionAt || state.matchTransitionAt ? null : markTurn(state);

export const ticTacToe: Game<TicTacToeState, TicTacToeMoves> = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: {
    'tic_tac_toe:place': (state, { userId }, { row, col }) =>
      canPlayCell(state, userId, row, col) && { payload: { row, col } },
  },
  media: boardGameMedia('tic-tac-toe'),
  isHeavy: false,
  seats: 'versus',
  turnMark: markTicTacToeTurn,
  line: ticTacToeResultLine,
  lineDirection: 'ltr',
  // Null unless a transition between rounds is running. With 3 rounds, a result for round 1 gives
  // 2; one for round 3 gives min(4, 3) = 3, so the number never passes the total.
  nextRound({ currentRound, lastRoundResult, roundTransitionAt, rounds, status }) {
    if (!roundTransitionAt || status === 'finished') return null;
    const next = (lastRoundResult?.round ?? currentRound) + 1;
    return { currentRound: Math.min(next, rounds), rounds };
  },
  hasTutorial: true,
  ending: { kind: 'banner' },
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه با تعداد راندهای برده‌شده مشخص شد',
  settings: [
    { kind: 'number', key: 'rounds', label: 'تعداد راندها', min: 1, max: 10, initial: 3 },
    {
      kind: 'fixed',
      key: 'boardSize',
      label: 'Board size',
      hint: 'Only 3 x 3 is enabled for now.',
      value: 3,
      options: ticTacToeBoardSizes.map((size) => ({ value: size, label: `${size} x ${size}` })),
    },
  ],
  items: null,
};
