import type { BoardCell } from '#rules/boardCell.ts';
import {
  buildWallGrid,
  findQuoridorPath,
  getQuoridorGoalRow,
  type QuoridorWall,
  quoridorSlotCount,
} from '#rules/quoridor/paths.ts';
import {
  findQuoridorOpponent,
  findQuoridorPlayer,
  getLegalPawnMoves,
  predictQuoridorMove,
  predictQuoridorWall,
  type QuoridorPlayer,
  type QuoridorState,
} from '#rules/quoridor/quoridor.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { GameAction } from '../module.ts';

interface Skill {
  /** Also considers the opponent's best reply. */
  looksAhead: boolean;
  /** Largest random error in the rating of a position, in steps. */
  misjudgement: number;
  /** Probability that it considers walls at all. */
  wallInterest: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { looksAhead: false, misjudgement: 4, wallInterest: 0.25 },
  medium: { looksAhead: false, misjudgement: 0.5, wallInterest: 0.35 },
  hard: { looksAhead: true, misjudgement: 0.2, wallInterest: 1 },
};

/** Value of an unplaced wall, in steps. */
const wallWorth = 0.35;
const won = 1000;
/** Looking ahead is slow, so only the best-rated options get it. */
const consideredOptions = 8;

function pathOf(state: QuoridorState, { position, side }: QuoridorPlayer): BoardCell[] {
  return findQuoridorPath(position, side, buildWallGrid(state.walls)) ?? [];
}

export function stepsToGoal(state: QuoridorState, userId: UserId): number {
  const player = findQuoridorPlayer(state, userId);
  return player ? pathOf(state, player).length : Infinity;
}

/** The legal step with the shortest remaining path; null when the other pawn blocks every step. */
export function findBestStep(state: QuoridorState, userId: UserId): BoardCell | null {
  const player = findQuoridorPlayer(state, userId);
  if (!player) return null;
  const lengthFrom = (position: BoardCell) =>
    position.row === getQuoridorGoalRow(player.side) ? 0 : pathOf(state, { ...player, position }).length;
  const rated = getLegalPawnMoves(state, userId).map((cell) => ({ cell, length: lengthFrom(cell) }));
  return rated.sort((a, b) => a.length - b.length)[0]?.cell ?? null;
}

/** How many steps the user is ahead when the other player is to move. */
function leadOf(state: QuoridorState, userId: UserId): number {
  if (state.matchWinnerUserId) return state.matchWinnerUserId === userId ? won : -won;
  const player = findQuoridorPlayer(state, userId);
  const opponent = findQuoridorOpponent(state, userId);
  if (!player || !opponent) return 0;
  const steps = pathOf(state, opponent).length - pathOf(state, player).length;
  return steps + wallWorth * (player.wallsRemaining - opponent.wallsRemaining);
}

/** Walls that block a step of this shortest path: no other wall can lengthen it. */
function wallsAcross(start: BoardCell, path: BoardCell[]): QuoridorWall[] {
  const isSlot = (value: number) => value >= 0 && value < quoridorSlotCount;
  return path.flatMap((to, index) => {
    const from = path[index - 1] ?? start;
    const row = Math.min(from.row, to.row);
    const col = Math.min(from.col, to.col);
    const walls: QuoridorWall[] =
      from.row === to.row
        ? [row - 1, row].map((slot) => ({ orientation: 'vertical', row: slot, col }))
        : [col - 1, col].map((slot) => ({ orientation: 'horizontal', row, col: slot }));
    return walls.filter((wall) => isSlot(wall.row) && isSlot(wall.col));
  });
}

interface Option {
  action: GameAction;
  state: QuoridorState;
}

function listOptions(state: QuoridorState, userId: UserId, withWalls: boolean): Option[] {
  const { turnStartedAt } = state;
  const now = turnStartedAt ?? '';
  const step = findBestStep(state, userId);
  const opponent = findQuoridorOpponent(state, userId);
  const stepped = step && predictQuoridorMove(state, userId, step, now);
  const options: Option[] =
    step && stepped ? [{ action: { type: 'quoridor:move', payload: { to: step } }, state: stepped }] : [];
  if (!opponent || !withWalls) return options;
  for (const wall of wallsAcross(opponent.position, pathOf(state, opponent))) {
    const walled = predictQuoridorWall(state, userId, wall, now);
    if (walled) options.push({ action: { type: 'quoridor:place_wall', payload: wall }, state: walled });
  }
  return options;
}

/** The user's lead after the opponent's best reply. */
function leadAfterAnswer(state: QuoridorState, userId: UserId): number {
  const opponent = findQuoridorOpponent(state, userId);
  if (!opponent || state.matchWinnerUserId) return leadOf(state, userId);
  const answers = listOptions(state, opponent.id, true);
  return Math.min(...answers.map((answer) => leadOf(answer.state, userId)));
}

/** Steps along the shortest path, or blocks the opponent's path where that gains more. */
export function chooseQuoridorAction(
  state: QuoridorState,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): GameAction | null {
  const { looksAhead, misjudgement, wallInterest } = skills[difficulty];
  const rateBy = (rate: typeof leadOf, options: Option[]) =>
    options
      .map((option) => ({ ...option, lead: rate(option.state, userId) + random() * misjudgement }))
      .sort((a, b) => b.lead - a.lead);
  const options = rateBy(leadOf, listOptions(state, userId, random() < wallInterest));
  const best = looksAhead ? rateBy(leadAfterAnswer, options.slice(0, consideredOptions)) : options;
  return best[0]?.action ?? null;
}
