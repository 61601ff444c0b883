import type { GameState } from '#runtime/rules/records/match.ts';
import type { GameModule, MatchEnding } from '../games/module.ts';
import { Refusal } from '../refusal.ts';
import type { RealtimeGame, WorldEnding } from './game.ts';

interface RealtimeState extends GameState {
  /** Of the world; players hear it as the match's result. */
  ending: MatchEnding | null;
}

/** The match's state after its world has ended. */
export function concludedState(state: GameState, { shown, ...ending }: WorldEnding): RealtimeState {
  return { ...state, ...shown, status: 'finished', ending };
}

/** What the match runner sees of a real-time game: a state that changes when somebody leaves and at the end. */
export function matchModuleOf(game: RealtimeGame): GameModule<RealtimeState> {
  return {
    acceptsSeats: (seats) => game.acceptsSeats?.(seats) !== false,
    create: (setup) => ({ ...game.create(setup), ending: null }),
    begin: (state) => state,
    apply() {
      throw new Refusal('Invalid game action');
    },
    dueAt: () => null,
    onDue: (state) => state,
    onTimeLimit: (state) => state,
    leave: (state) => state,
    postpone: (state) => state,
    view: ({ ending: _, ...shown }) => shown,
    ending: ({ ending }) => ending,
    botTurn: () => null,
    botMove: () => null,
  };
}
