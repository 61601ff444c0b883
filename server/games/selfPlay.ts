/*
 * Plays whole matches in memory on a simulated clock that jumps straight to the next move or
 * deadline, so nothing really waits. One random source made from the seed serves the setup, the
 * pauses, the decisions and the rules. The order of the draws therefore matters: one additional
 * draw changes the rest of a match.
 */
import { getGameDefinition } from '#rules/catalogue.ts';
import { createRandom, type Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { botPauseMs } from './botPause.ts';
import type { GameAction, GameModule } from './module.ts';
import { plainSeat } from './plainSeat.ts';

/** Somebody who plays by himself in tests and measurements. */
export interface SelfPlayer<State extends GameState> {
  decide(state: State, userId: UserId, random: Random): GameAction | null;
  /** Time before his move, in milliseconds. */
  pauseMs(state: State, userId: UserId, random: Random): number;
}

export const botPlayer = <State extends GameState>(
  module: GameModule<State>,
  difficulty: BotDifficulty,
): SelfPlayer<State> => ({
  decide: (state, userId, random) => module.botMove(state, userId, difficulty, random),
  pauseMs: (state, userId, random) => botPauseMs(module, state, userId, difficulty, random),
});

/**
 * These are the user ids by place. There are four, so a match seats at most four players.
 */
const names = ['ann', 'bob', 'cem', 'dan'];

export function beginMatch<State extends GameState>(
  module: GameModule<State>,
  playerCount: number,
  random: Random,
  settings: RoomSettings = {},
): State {
  const players = names.slice(0, playerCount).map(plainSeat);
  // The clocks start at 0, so every time in the match is in milliseconds since its beginning.
  return module.begin(module.create({ players, ownerId: 'ann', settings, random }), 0);
}

/**
 * Plays a whole match of a turn-based game, in the time of its own clocks. The players "ann", "bob", "cem" and "dan" sit
 * in this order.
 */
export function playMatch<State extends GameState>(
  module: GameModule<State>,
  seed: number,
  players: readonly SelfPlayer<State>[],
  settings?: RoomSettings,
) {
  const random = createRandom(seed);
  let state = beginMatch(module, players.length, random, settings);
  const { matchTimeLimitSeconds } = getGameDefinition(state.game) ?? {};
  // Without a time limit this is infinite, and only the game itself can end the match.
  const endsAt = 1000 * (matchTimeLimitSeconds ?? Number.POSITIVE_INFINITY);
  let now = 0;
  let ending = module.ending(state);
  for (let actions = 0; !ending; actions += 1) {
    // Turns that run out count here too, so a match in which nobody ever acts is also caught.
    if (actions > 5000) throw new Error(`Match ${seed} does not end`);
    const current = state;
    const dueAt = module.dueAt(current) ?? Number.POSITIVE_INFINITY;
    // If several players could move, the first in seat order does, not the quickest.
    const [mover] = players.flatMap((player, place) => {
      const userId = names[place] ?? '';
      const turnAt = module.botTurn(current, userId);
      if (turnAt === null) return [];
      return [{ player, userId, at: Math.max(now, turnAt) + player.pauseMs(current, userId, random) }];
    });
    // A move must come before the deadline: with `dueAt` 15000, a player ready at 16000 is not
    // even asked. Without an action the clock goes on to `dueAt`.
    const action = mover && mover.at < dueAt ? mover.player.decide(current, mover.userId, random) : null;
    // The clock never runs backwards, even if a deadline has already passed, and stops at the time
    // limit.
    now = Math.min(endsAt, Math.max(now, action && mover ? mover.at : dueAt));
    if (now === Number.POSITIVE_INFINITY) throw new Error(`Match ${seed} hangs`);
    const moment = { now, random };
    // The time limit comes first, so a move that would land on it or later is dropped.
    if (now === endsAt) state = module.onTimeLimit(current, moment);
    else if (action && mover) state = module.apply(current, mover.userId, action, moment);
    else state = module.onDue(current, moment);
    ending = module.ending(state);
  }
  return { state, ending, minutes: now / 60_000 };
}
