import type { SelfPlayer } from '../../games/selfPlay.ts';
import type { ServerState } from '../../games/table-arena/load.ts';
import { tableArena } from '../../games/table-arena/tableArena.ts';

/** Uses items like an easy bot, and shoots an opponent unless only blanks are left. */
export const tableArenaBeginner: SelfPlayer<ServerState> = {
  decide(state, userId, random) {
    const { gunPickedUp, players, shells } = state;
    if (!gunPickedUp) return tableArena.botMove(state, userId, 'easy', random);
    const isSafe = !shells.includes('live');
    const opponent = players.find(({ id, isAlive }) => isAlive && id !== userId);
    return {
      type: 'table_arena:shoot',
      payload: { targetUserId: isSafe ? userId : opponent?.id },
    };
  },
  pauseMs: () => 3000,
};
