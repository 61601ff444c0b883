/*
 * Renders the board from the given state alone: a tap only reports the cell, and its mark appears
 * when the next state brings it.
 */
import { canPlayCell } from '#rules/tic-tac-toe/ticTacToe.ts';
import type { TicTacToeBoardProps } from './Board.tsx';

/** Plain buttons, for devices on which the canvas fails. */
export function TicTacToeFallbackBoard({ state, currentUserId, onCellClick }: TicTacToeBoardProps) {
  // Left to right keeps column 0 on the left on a right-to-left page. Labels count cells from 1:
  // row 1, column 2 is 1 * 3 + 2 + 1 = 6.
  return (
    <div dir="ltr" className="grid size-full grid-cols-3 gap-2 bg-slate-900 p-2">
      {state.board.flatMap((cells, row) =>
        cells.map((mark, col) => (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
            key={`${row}-${col}`}
            type="button"
            aria-label={`خانه ${row * 3 + col + 1}${mark ? `: ${mark}` : ''}`}
            disabled={!canPlayCell(state, currentUserId, row, col)}
            onClick={() => onCellClick(row, col)}
            className={`aspect-square rounded-xl bg-slate-50 text-6xl font-black ${mark === 'O' ? 'text-red-500' : 'text-slate-900'}`}
          >
            {mark}
          </button>
        )),
      )}
    </div>
  );
}
