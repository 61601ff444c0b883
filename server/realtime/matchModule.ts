import type { GameState } from '#rules/records/match.ts';
import { runGame } from '../games/failure.ts';
import type { GameModule, MatchEnding } from '../games/module.ts';
import { withoutMoves } from '../games/withoutMoves.ts';
import type { RealtimeGame, WorldEnding } from './game.ts';

interface RealtimeState extends GameState {
  /** Set from the simulation's result; null while it runs. */
  ending: MatchEnding | null;
}

/** The match's state after its simulation has ended. */
export function concludedState(state: GameState, { shown, ...ending }: WorldEnding): RealtimeState {
  return { ...state, ...shown, status: 'finished', ending };
}

/** Adapts a real-time game to the match runner: the state changes only when a player leaves and at the end. */
export function matchModuleOf(game: RealtimeGame): GameModule<RealtimeState> {
  return {
    ...withoutMoves,
    settings: game.settings,
    acceptsSeats: (seats) => game.acceptsSeats?.(seats) !== false,
    create: (setup) => runGame(() => ({ ...game.create(setup), ending: null })),
    leave: (state) => state,
    view: ({ ending: _, ...shown }) => shown,
    ending: ({ ending }) => ending,
  };
}
