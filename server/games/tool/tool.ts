import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import { plainPlayer } from '../turns.ts';

/** A "match" for one person that ends when he leaves: the app's tools open like games. */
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
