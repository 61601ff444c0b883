import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import { plainPlayer } from '../turns.ts';

/** A page for one person that opens like a match and ends when he leaves. */
export function createTool(slug: string): GameModule {
  return {
    create: ({ players }) => ({ game: slug, status: 'playing', players: players.map(plainPlayer) }),
    begin: (state) => state,
    apply() {
      throw new Refusal('Invalid game action');
    },
    dueAt: () => null,
    onDue: (state) => state,
    onTimeLimit: (state) => state,
    leave: (state) => ({ ...state, status: 'finished' }),
    postpone: (state) => state,
    ending: ({ status }) => (status === 'finished' ? { winners: [], losers: [] } : null),
    botTurn: () => null,
    botMove: () => null,
  };
}
