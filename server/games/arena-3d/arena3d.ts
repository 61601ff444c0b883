/*
 * Runs the arena, where people and bots share a platform without scoring. Inputs are only stored
 * when they arrive; the tick turns them into movement through each player's ClaimedPose, and the
 * snapshot reads the result. Bots take the same way: `steer` merely proposes a direction, which
 * has to come back through `input`.
 */
import { gameCatalogue } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RealtimeArenaState, SnapshotContent } from '#rules/records/realtime.ts';
import { arenaSpawnPose } from '#rules/sharedCharacter.ts';
import { characterPlayer } from '../../realtime/characterPlayers.ts';
import type { PlayerInput, RealtimeGame, Tick, World, WorldEnding, WorldStart } from '../../realtime/game.ts';
import { shortPose } from '../../realtime/poses.ts';
import { ClaimedPose } from './claimedPose.ts';
import { Stroll } from './stroll.ts';

interface Walker {
  place: ClaimedPose;
  /**
   * The latest input; null before the first one and after a claimed pose has been used.
   */
  input: PlayerInput | null;
  stroll: Stroll;
}

const scoresOf = (ids: Iterable<string>) => Object.fromEntries(Array.from(ids, (id) => [id, 0]));

/** People and bots walk about freely; nobody wins. */
class Platform implements World {
  private readonly walkers = new Map<string, Walker>();
  private readonly score: Record<string, number>;
  /**
   * Milliseconds, like `now`. It is only reported in snapshots; nothing in this class compares it
   * with the clock.
   */
  private readonly endsAt: number;
  private now: number;

  constructor({ now, random, startsAt, state: { players } }: WorldStart) {
    this.now = now;
    this.endsAt = startsAt + gameCatalogue.arena_3d.matchTimeLimitSeconds * 1000;
    this.score = scoresOf(players.map(({ id }) => id));
    for (const [place, { id }] of players.entries()) {
      const spawn = { id, ...arenaSpawnPose(place, players.length) };
      this.walkers.set(id, { place: new ClaimedPose(spawn, now), input: null, stroll: new Stroll(random) });
    }
  }

  /**
   * A newer input replaces one that no tick has used yet. Input for somebody who has left is
   * ignored.
   */
  input(userId: UserId, input: PlayerInput) {
    const walker = this.walkers.get(userId);
    if (walker) walker.input = input;
  }

  steer(botId: UserId) {
    const walker = this.walkers.get(botId);
    // Uses the time of the last tick, since no time is passed in here. Null for a bot that has
    // left.
    return walker ? walker.stroll.step(walker.place.pose, this.now) : null;
  }

  tick({ now, seconds }: Tick) {
    this.now = now;
    for (const walker of this.walkers.values()) {
      const { input, place } = walker;
      if (input?.pose) {
        place.offer(input.pose, now);
        // Once only: while nothing comes, he may run on unseen.
        walker.input = null;
      } else if (input) {
        // An input without a pose stays and is applied again on every tick until another replaces
        // it, so a bot keeps walking and a silent player keeps resting or falling.
        place.walk({ x: input.moveX, z: input.moveZ }, now, seconds);
      }
    }
  }

  snapshot() {
    const players = Array.from(this.walkers.values(), ({ place }) => shortPose(place.pose));
    return { gameSlug: 'arena_3d', data: { players, endsAt: this.endsAt } } satisfies SnapshotContent;
  }

  leave(userId: UserId) {
    this.walkers.delete(userId);
  }

  ending() {
    // Checked by the number still present: with two players, the first to leave ends the game.
    return this.walkers.size < 2 ? this.onTimeLimit() : null;
  }

  onTimeLimit(): WorldEnding {
    // The score still lists those who left, with 0 like everyone.
    return { winners: [], losers: [], shown: { score: this.score } };
  }
}

export const arena3d = {
  create: ({ players }): RealtimeArenaState => ({
    game: 'arena_3d',
    status: 'playing',
    players: players.map(characterPlayer),
    score: scoresOf(players.map(({ id }) => id)),
  }),
  // Takes only the players from the state; the world makes its own zero scores.
  begin: (start) => new Platform(start),
} satisfies RealtimeGame;
