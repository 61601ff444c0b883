import type { GameModule } from '../module.ts';
import { plainPlayer } from '../turns.ts';
import { withoutMoves } from '../withoutMoves.ts';

/** A "match" for one person that ends when he leaves: the app's tools open like games. */
export function createTool(slug: string): GameModule {
  return {
    ...withoutMoves,
    create: ({ players }) => ({ game: slug, status: 'playing', players: players.map(plainPlayer) }),
    leave: (state) => ({ ...state, status: 'finished' }),
    ending: ({ status }) => (status === 'finished' ? { winners: [], losers: [] } : null),
  };
}
