import { Refusal } from '../refusal.ts';

const keep = <State>(state: State) => state;
const never = () => null;

/** Shared parts of the modules whose state is changed by no move, clock or bot. */
export const withoutMoves = {
  begin: keep,
  apply(): never {
    throw new Refusal('Invalid game action');
  },
  dueAt: never,
  onDue: keep,
  onTimeLimit: keep,
  postpone: keep,
  botTurn: never,
  botMove: never,
};
