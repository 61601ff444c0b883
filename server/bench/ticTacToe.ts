/**
 * Any move that is allowed in this state of tic-tac-toe; null between two rounds. Reads only what it needs: a full check
 * of every state would slow the load generators down more than a move takes.
 */
export function anyMove(state: object) {
  const board = 'board' in state && Array.isArray(state.board) ? state.board : [];
  const userId = 'currentTurnUserId' in state ? state.currentTurnUserId : null;
  const cells = board.flatMap((line: unknown[], row) =>
    line.flatMap((cell, col) => (cell === null ? { row, col } : [])),
  );
  const payload = cells[Math.floor(Math.random() * cells.length)];
  return typeof userId === 'string' && payload ? { userId, payload } : null;
}
