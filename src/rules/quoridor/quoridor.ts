/*
 * Decides which pawn moves and walls are legal in a Quoridor state and computes the state that
 * follows from one. Nothing here changes its input: the `predict` functions check the match
 * status, the turn and the legality, and then return a new state, or null when a check fails. The
 * functions that list legal moves do not look at the turn, so they also answer for the player who
 * is waiting. Walls are stored as a list and turned into a grid whenever steps or paths have to be
 * tested.
 */
import { type BoardCell, cellKey, isSameCell } from '../boardCell.ts';
import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';
import {
  buildWallGrid,
  findQuoridorPath,
  getQuoridorGoalRow,
  isInsideQuoridorBoard,
  isStepOpen,
  type QuoridorSide,
  type QuoridorWall,
  quoridorDirections,
  quoridorSlotCount,
} from './paths.ts';

export interface QuoridorPlayer extends GamePlayer {
  side: QuoridorSide;
  position: BoardCell;
  /**
   * Goes down by one with each wall placed; at 0 no placement is offered or accepted.
   */
  wallsRemaining: number;
}

export type QuoridorLastMove =
  | { type: 'move'; userId: UserId; from: BoardCell; to: BoardCell }
  | { type: 'wall'; userId: UserId; wall: QuoridorWall };

export interface QuoridorState extends TurnGameState {
  game: 'quoridor';
  players: QuoridorPlayer[];
  /** In the order of placement. */
  walls: QuoridorWall[];
  lastMove: QuoridorLastMove | null;
  /** "goal" when a pawn reached its goal row. */
  endedBy: string | null;
  /** Match points by user UUID. */
  score: Record<UserId, number>;
}

export const quoridorWallsPerPlayer = 10;
/**
 * Each player starts in the middle of the row that is the other's goal.
 */
export const quoridorStartCells: Record<QuoridorSide, BoardCell> = {
  bottom: { row: 8, col: 4 },
  top: { row: 0, col: 4 },
};

/** Key of a wall, such as "vertical:2:5". */
export function wallKey(wall: QuoridorWall): string {
  return `${wall.orientation}:${wall.row}:${wall.col}`;
}

export function findQuoridorPlayer(state: QuoridorState, userId: UserId): QuoridorPlayer | null {
  return state.players.find((player) => player.id === userId) ?? null;
}

/**
 * Takes the first player with another id. For a user who does not play, that is simply the first
 * player, so callers that need a real opponent must look up the user too.
 */
export function findQuoridorOpponent(state: QuoridorState, userId: UserId): QuoridorPlayer | null {
  return state.players.find((player) => player.id !== userId) ?? null;
}

/**
 * Null for a missing id as well as for somebody who does not play.
 */
export function getQuoridorSide(
  state: QuoridorState,
  userId: UserId | null | undefined,
): QuoridorSide | null {
  return userId ? (findQuoridorPlayer(state, userId)?.side ?? null) : null;
}

/**
 * Counts both pawns, the mover's own included.
 */
export function isCellOccupied(state: QuoridorState, cell: BoardCell): boolean {
  return state.players.some((player) => isSameCell(player.position, cell));
}

/**
 * The result may lie off the board; `isStepOpen` refuses such cells.
 */
const stepFrom = (cell: BoardCell, direction: BoardCell): BoardCell => ({
  row: cell.row + direction.row,
  col: cell.col + direction.col,
});

/**
 * Cells that a pawn may move to: one step, a jump over the opponent, or diagonally past him when the jump is blocked.
 */
export function getLegalPawnMoves(state: QuoridorState, userId: UserId): BoardCell[] {
  const player = findQuoridorPlayer(state, userId);
  const opponent = findQuoridorOpponent(state, userId);
  if (!player || !opponent || state.status !== 'playing') return [];
  const walls = buildWallGrid(state.walls);
  const canEnter = (from: BoardCell, to: BoardCell) =>
    isInsideQuoridorBoard(to) && !isCellOccupied(state, to) && isStepOpen(from, to, walls);

  const targets = new Map<string, BoardCell>();
  for (const direction of quoridorDirections) {
    const next = stepFrom(player.position, direction);
    // Covers the edge of the board as well as walls. An occupied cell passes, because the
    // opponent's pawn is dealt with below.
    if (!isStepOpen(player.position, next, walls)) continue;
    let reachable = [next];
    if (isSameCell(next, opponent.position)) {
      const jump = stepFrom(next, direction);
      // The two directions at right angles to the step: left and right for a vertical step, up and
      // down for a horizontal one.
      const sideSteps = quoridorDirections.filter((side) => (side.row === 0) !== (direction.row === 0));
      // Side steps count only when the straight jump is impossible, because of a wall or the edge.
      // They start from the opponent's cell: from 44 over 34 with a wall behind it, they lead to
      // 33 and 35, unless a wall beside 34 blocks them.
      reachable = canEnter(next, jump)
        ? [jump]
        : sideSteps.map((side) => stepFrom(next, side)).filter((cell) => canEnter(next, cell));
    }
    for (const cell of reachable) {
      // A map keeps the order of insertion, so the cells come out in the order of
      // `quoridorDirections`.
      if (!targets.has(cellKey(cell))) targets.set(cellKey(cell), cell);
    }
  }
  return [...targets.values()];
}

/**
 * Tests the orientation at run time too, since a wall may come from data that the type checker has
 * not seen.
 */
export function isWallInRange(wall: QuoridorWall): boolean {
  const isSlot = (value: number) => Number.isInteger(value) && value >= 0 && value < quoridorSlotCount;
  const isKnownOrientation = wall.orientation === 'horizontal' || wall.orientation === 'vertical';
  return isKnownOrientation && isSlot(wall.row) && isSlot(wall.col);
}

/** True when the wall neither overlaps nor crosses another; ends may touch. */
export function isWallSlotFree(state: QuoridorState, wall: QuoridorWall): boolean {
  if (!isWallInRange(wall)) return false;
  return !state.walls.some(({ orientation, row, col }) => {
    // Walls of different orientation share only their centre, so they collide only in the same
    // slot.
    if (orientation !== wall.orientation) return row === wall.row && col === wall.col;
    // Walls are two cells long, so along their direction slots must differ by at least 2:
    // horizontal walls in columns 4 and 5 of a row overlap, those in 4 and 6 touch.
    return orientation === 'horizontal'
      ? row === wall.row && Math.abs(col - wall.col) <= 1
      : col === wall.col && Math.abs(row - wall.row) <= 1;
  });
}

/**
 * Takes `walls` separately from the state, so that a wall can be tried out before it is placed.
 * False when nobody plays the side.
 */
export function canReachGoalRow(
  state: QuoridorState,
  side: QuoridorSide,
  walls: readonly QuoridorWall[],
): boolean {
  const player = state.players.find((candidate) => candidate.side === side);
  // A pawn already on its goal row gives an empty path, which is not null and therefore counts as
  // reachable.
  return player !== undefined && findQuoridorPath(player.position, side, buildWallGrid(walls)) !== null;
}

/** True when both players can still reach their goal rows with the added wall. */
export function keepsPathsOpen(state: QuoridorState, wall: QuoridorWall): boolean {
  const walls = [...state.walls, wall];
  // The player who places the wall is checked as well: he may not shut himself in either.
  return canReachGoalRow(state, 'bottom', walls) && canReachGoalRow(state, 'top', walls);
}

/** Every wall that the user may place now. */
export function getLegalWallPlacements(state: QuoridorState, userId: UserId): QuoridorWall[] {
  const player = findQuoridorPlayer(state, userId);
  if (!player || state.status !== 'playing' || player.wallsRemaining <= 0) return [];
  const walls: QuoridorWall[] = [];
  for (let row = 0; row < quoridorSlotCount; row += 1) {
    for (let col = 0; col < quoridorSlotCount; col += 1) {
      walls.push({ orientation: 'horizontal', row, col }, { orientation: 'vertical', row, col });
    }
  }
  // The cheap slot test comes first, so that the two path searches run only for free slots.
  return walls.filter((wall) => isWallSlotFree(state, wall) && keepsPathsOpen(state, wall));
}

export function hasReachedGoal(state: QuoridorState, userId: UserId): boolean {
  const player = findQuoridorPlayer(state, userId);
  return player !== null && player.position.row === getQuoridorGoalRow(player.side);
}

/** `now`: ISO time at which the opponent's turn begins. */
export function passQuoridorTurn(state: QuoridorState, moverId: UserId, now: string): QuoridorState {
  // The status and the score stay as they are. Without an opponent nobody has the turn.
  return {
    ...state,
    currentTurnUserId: findQuoridorOpponent(state, moverId)?.id ?? null,
    turnStartedAt: now,
  };
}

/**
 * Leaves `turnStartedAt` alone, since no new turn begins. A winner without a score yet counts from
 * 0.
 */
export function finishQuoridorByGoal(state: QuoridorState, winnerId: UserId): QuoridorState {
  return {
    ...state,
    status: 'finished',
    matchWinnerUserId: winnerId,
    currentTurnUserId: null,
    endedBy: 'goal',
    score: { ...state.score, [winnerId]: (state.score[winnerId] ?? 0) + 1 },
  };
}

/**
 * Copies only the player who changes; the other player object is shared between the old and the
 * new state.
 */
function changePlayer(
  state: QuoridorState,
  userId: UserId,
  change: Partial<QuoridorPlayer>,
): QuoridorPlayer[] {
  return state.players.map((player) => (player.id === userId ? { ...player, ...change } : player));
}

/** The state after the user's pawn move; null when it is not the user's turn or the move is illegal. */
export function predictQuoridorMove(
  state: QuoridorState,
  userId: UserId,
  target: BoardCell,
  now: string,
): QuoridorState | null {
  const player = findQuoridorPlayer(state, userId);
  // The turn has to be checked here, because `getLegalPawnMoves` does not do it.
  if (!player || state.status !== 'playing' || state.currentTurnUserId !== userId) return null;
  if (!getLegalPawnMoves(state, userId).some((cell) => isSameCell(cell, target))) return null;
  // Takes only the two coordinates, so that other fields of `target` and later changes to it stay
  // out of the state.
  const to = { row: target.row, col: target.col };
  const moved: QuoridorState = {
    ...state,
    players: changePlayer(state, userId, { position: to }),
    lastMove: { type: 'move', userId, from: { ...player.position }, to: { ...to } },
  };
  // Must look at `moved`: in `state` the pawn is still on its old cell. A winning move ends the
  // match instead of passing the turn.
  return hasReachedGoal(moved, userId)
    ? finishQuoridorByGoal(moved, userId)
    : passQuoridorTurn(moved, userId, now);
}

/** The state after the user has placed the wall; null when it is not the user's turn or the wall is not allowed. */
export function predictQuoridorWall(
  state: QuoridorState,
  userId: UserId,
  wall: QuoridorWall,
  now: string,
): QuoridorState | null {
  const player = findQuoridorPlayer(state, userId);
  if (!player || state.status !== 'playing' || state.currentTurnUserId !== userId) return null;
  // The path search is the most expensive check and comes last; it also relies on the wall being
  // in range, which `isWallSlotFree` has established by then.
  if (player.wallsRemaining <= 0 || !isWallSlotFree(state, wall) || !keepsPathsOpen(state, wall)) return null;
  const placed: QuoridorWall = { orientation: wall.orientation, row: wall.row, col: wall.col };
  const walled: QuoridorState = {
    ...state,
    players: changePlayer(state, userId, { wallsRemaining: player.wallsRemaining - 1 }),
    walls: [...state.walls, placed],
    lastMove: { type: 'wall', userId, wall: placed },
  };
  // No goal check is needed, because a wall moves no pawn.
  return passQuoridorTurn(walled, userId, now);
}
