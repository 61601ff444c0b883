/*
 * Moves characters over an empty plane, as the smallest game that the real-time server can run. An
 * input is only stored when it arrives; the next tick turns it into a new pose, and a snapshot
 * shows the poses as the last tick left them. Steering a bot moves nobody either: it returns a
 * direction, which takes effect only once it is handed back as an input. The match is over when
 * fewer than two walkers are left or its time is up, and whoever is still there wins.
 */
import { integrateArenaPose } from '#rules/arenaMotion.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose, SnapshotContent } from '#rules/records/realtime.ts';
import { arenaSpawnPose } from '#rules/sharedCharacter.ts';
import { plainPlayer } from '../games/turns.ts';
import type { PlayerInput, RealtimeGame, Tick, World, WorldStart } from '../realtime/game.ts';
import { CheckedPose, shortPose } from '../realtime/poses.ts';

const size = 8;

interface Walker {
  checked: CheckedPose;
  /**
   * The latest input, which each tick uses again until another replaces it; null before the first.
   */
  input: PlayerInput | null;
  goal: { x: number; z: number };
}

class Plane implements World {
  readonly walkers = new Map<string, Walker>();
  private readonly random: () => number;

  constructor({ now, random, state }: WorldStart) {
    this.random = random;
    for (const [seat, { id }] of state.players.entries()) {
      const pose: ArenaPlayerPose = { id, ...arenaSpawnPose(seat, state.players.length) };
      this.walkers.set(id, { checked: new CheckedPose(pose, now), input: null, goal: { x: 0, z: 0 } });
    }
  }

  input(userId: UserId, input: PlayerInput) {
    const walker = this.walkers.get(userId);
    if (walker) walker.input = input;
  }

  steer(botId: UserId) {
    const walker = this.walkers.get(botId);
    if (!walker) return null;
    const { goal } = walker;
    const { x, z } = walker.checked.pose;
    const distance = Math.hypot(goal.x - x, goal.z - z);
    // Close enough to pick a new goal. This also keeps the division below from 0 / 0 when the bot
    // stands exactly on its goal.
    if (distance < 0.2) {
      // A random number of 0.75 gives (1.5 - 1) * 8 = 4, one of 0.25 gives -4.
      walker.goal = { x: (this.random() * 2 - 1) * size, z: (this.random() * 2 - 1) * size };
      return { moveX: 0, moveZ: 0 };
    }
    // A direction of length 1: from the centre to a goal at (3, 4) the distance is 5, which gives
    // 0.6 and 0.8.
    return { moveX: (goal.x - x) / distance, moveZ: (goal.z - z) / distance };
  }

  tick({ now, seconds }: Tick) {
    for (const { checked, input } of this.walkers.values()) {
      // A pose that the player sends himself is only offered to the check; from a mere direction
      // the new pose is worked out here, with the length of the tick.
      if (input?.pose) checked.offer(input.pose, now);
      else if (input) {
        const move = { x: input.moveX, z: input.moveZ };
        checked.put(integrateArenaPose(checked.pose, checked.pose, move, seconds, true), now);
      }
    }
  }

  snapshot(): SnapshotContent {
    const players = Array.from(this.walkers.values(), ({ checked }) => shortPose(checked.pose));
    // Nothing here moves a ball or scores, so these fixed values merely fill the form of a
    // volleyball snapshot.
    const ball = { x: 0, y: 0, z: 0 };
    const data = { players, inputLagsMs: [], ball, scoringSide: null, sounds: [], endsAt: 0 };
    return { gameSlug: 'volleyball', data: { ...data, points: [0, 0] } };
  }

  leave(userId: UserId) {
    this.walkers.delete(userId);
  }

  ending() {
    return this.walkers.size < 2 ? this.onTimeLimit() : null;
  }

  onTimeLimit() {
    return { winners: [...this.walkers.keys()], losers: [], shown: { score: {} } };
  }
}

/** Minimal real-time game: characters walk on a plane. Only for tests and benchmarks. */
export const walkers = {
  create: ({ players }) => ({ game: 'volleyball', status: 'playing', players: players.map(plainPlayer) }),
  begin: (start) => new Plane(start),
} satisfies RealtimeGame;
