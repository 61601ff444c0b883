/*
 * Turns what clients send into Quoridor moves and walls. An action is checked for its form, then
 * for the turn, and then goes to the shared rules, which return the next state or nothing; nothing
 * becomes a refusal. The bot's path search also serves the clocks: it picks the step when a turn
 * runs out and measures the distances when the whole match does.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import {
  findQuoridorPlayer,
  isWallSlotFree,
  passQuoridorTurn,
  predictQuoridorMove,
  predictQuoridorWall,
  type QuoridorState,
  quoridorStartCells,
  quoridorWallsPerPlayer,
} from '#rules/quoridor/quoridor.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import { duel, finishByPoints, isoTime, plainPlayer, refuseOutOfTurn } from '../turns.ts';
import { chooseQuoridorAction, findBestStep, stepsToGoal } from './bot.ts';

/**
 * Checks only that row and column are whole numbers; no board limits are applied at this stage.
 */
const moveShape = z.object({ to: z.object({ row: z.int(), col: z.int() }) });
const wallShape = z.object({
  orientation: z.enum(['horizontal', 'vertical']),
  row: z.int(),
  col: z.int(),
});

function movePawn(state: QuoridorState, userId: UserId, payload: unknown, now: number): QuoridorState {
  const move = moveShape.safeParse(payload).data;
  if (!move) throw new Refusal('Invalid game action');
  refuseOutOfTurn(state, userId);
  const moved = predictQuoridorMove(state, userId, move.to, isoTime(now));
  if (!moved) throw new Refusal('Illegal move');
  return moved;
}

/**
 * The order of the checks decides which message the player gets. What `predictQuoridorWall` still
 * turns down after them is reported as a blocked path, so a new rule about walls needs its own
 * check before that call.
 */
function placeWall(state: QuoridorState, userId: UserId, payload: unknown, now: number): QuoridorState {
  const wall = wallShape.safeParse(payload).data;
  if (!wall) throw new Refusal('Invalid game action');
  refuseOutOfTurn(state, userId);
  if (!findQuoridorPlayer(state, userId)?.wallsRemaining) throw new Refusal('No walls remaining');
  if (!isWallSlotFree(state, wall)) throw new Refusal('Invalid wall placement');
  const walled = predictQuoridorWall(state, userId, wall, isoTime(now));
  if (!walled) throw new Refusal('Wall blocks all paths');
  return walled;
}

/**
 * The functions below come after the spread of `duel` and so replace its own where both have one.
 */
export const quoridor: GameModule<QuoridorState> = {
  ...duel,
  create: ({ players }) => ({
    game: 'quoridor',
    status: 'playing',
    players: players.map((player, index) => {
      // The first player in seat order starts at the bottom, the other at the top.
      const side = index === 0 ? 'bottom' : 'top';
      const position = quoridorStartCells[side];
      return { ...plainPlayer(player), side, position, wallsRemaining: quoridorWallsPerPlayer };
    }),
    walls: [],
    lastMove: null,
    endedBy: null,
    score: Object.fromEntries(players.map(({ id }) => [id, 0])),
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: gameCatalogue.quoridor.turn.durationSeconds ?? 0,
    matchWinnerUserId: null,
  }),
  apply(state, userId, { payload, type }, { now }) {
    if (type === 'quoridor:move') return movePawn(state, userId, payload, now);
    if (type === 'quoridor:place_wall') return placeWall(state, userId, payload, now);
    throw new Refusal('Invalid game action');
  },
  // A late player's pawn takes the step with the shortest remaining path; the turn passes only if
  // no such step can be made.
  onDue(state, { now }) {
    const userId = state.currentTurnUserId ?? '';
    const step = findBestStep(state, userId);
    const moved = step && predictQuoridorMove(state, userId, step, isoTime(now));
    return moved ?? passQuoridorTurn(state, userId, isoTime(now));
  },
  // Negated because fewer steps are better: 3 steps left give -3, which is more than the -5 of a
  // player with 5 left.
  onTimeLimit: (state) => finishByPoints(state, (userId) => -stepsToGoal(state, userId), 'time_limit'),
  botMove: chooseQuoridorAction,
};
