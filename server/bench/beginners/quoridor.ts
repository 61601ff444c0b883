import { getLegalWallPlacements, type QuoridorState } from '#rules/quoridor/quoridor.ts';
import { findBestStep, stepsToGoal } from '../../games/quoridor/bot.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

/** Walks the shortest way. Once the opponent is nearer to his goal, every second move is any wall in his way. */
export const quoridorBeginner: SelfPlayer<QuoridorState> = {
  decide(state, userId, random) {
    const opponentId = state.players.find(({ id }) => id !== userId)?.id ?? '';
    const stepsOf = (board: QuoridorState) => stepsToGoal(board, opponentId);
    if (stepsOf(state) < stepsToGoal(state, userId) && random() < 0.2) {
      const walls = getLegalWallPlacements(state, userId).filter(
        (wall) => stepsOf({ ...state, walls: [...state.walls, wall] }) > stepsOf(state),
      );
      const wall = walls[Math.floor(random() * walls.length)];
      if (wall) return { type: 'quoridor:place_wall', payload: wall };
    }
    const to = findBestStep(state, userId);
    return to && { type: 'quoridor:move', payload: { to } };
  },
  pauseMs: () => 5000,
};
