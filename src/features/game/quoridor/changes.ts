import { isSameCell } from '#rules/boardCell.ts';
import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import { findQuoridorPlayer, type QuoridorState, wallKey } from '#rules/quoridor/quoridor.ts';

const holdsWall = ({ walls }: QuoridorState, wall: QuoridorWall) =>
  walls.some((other) => wallKey(other) === wallKey(wall));

/**
 * What the last move has changed since the displayed state. Null when the server only confirms or reverts a predicted
 * move.
 */
export function getQuoridorChange(
  before: QuoridorState,
  state: QuoridorState,
): 'step' | 'jump' | 'wall' | null {
  const { lastMove } = state;
  if (!lastMove) return null;
  if (lastMove.type === 'wall') return holdsWall(before, lastMove.wall) ? null : 'wall';
  const { from, to, userId } = lastMove;
  const stood = findQuoridorPlayer(before, userId)?.position;
  if (!stood || isSameCell(stood, to)) return null;
  return Math.abs(to.row - from.row) + Math.abs(to.col - from.col) > 1 ? 'jump' : 'step';
}

/** A wall disappears only when the server has refused it. */
export const findRefusedWall = (before: QuoridorState, state: QuoridorState): QuoridorWall | null =>
  before.walls.find((wall) => !holdsWall(state, wall)) ?? null;
