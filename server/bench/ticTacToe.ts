import { z } from 'zod';

const stateShape = z.object({
  board: z.array(z.array(z.unknown())),
  currentTurnUserId: z.string().nullish(),
});

/** Any move that is allowed in this state of tic-tac-toe; null between two rounds. */
export function anyMove(state: object) {
  const { board, currentTurnUserId: userId } = stateShape.parse(state);
  const cells = board.flatMap((line, row) =>
    line.flatMap((cell, col) => (cell === null ? { row, col } : [])),
  );
  const payload = cells[Math.floor(Math.random() * cells.length)];
  return userId && payload ? { userId, payload } : null;
}
