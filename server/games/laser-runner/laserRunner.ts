/*
 * Runs one match in which runners must get past waves of beams, judged by server time. An input
 * changes a runner at once and is logged with the moment it counts from; ticks judge each wave
 * against that log, after the delay that inputs are allowed. For bots, `steer` returns the next
 * action and leaves the runner as he is. Times inside are milliseconds since the start, while `at`
 * in an input is on the clock of `now`. The match ends when fewer than two are running.
 */
import { waveBeams, waveTime } from '#rules/laser-runner/course.ts';
import { actionTravelMs, applyRunnerAction, createRunner } from '#rules/laser-runner/runner.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { LaserRunnerRunner, LaserRunnerState, SnapshotContent } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { characterPlayer } from '../../realtime/characterPlayers.ts';
import type {
  BotInput,
  PlayerInput,
  RealtimeGame,
  Tick,
  World,
  WorldEnding,
  WorldStart,
} from '../../realtime/game.ts';
import { planWave, type Step } from './bot.ts';
import { isHit } from './collision.ts';

/** Tolerance for a page whose clock is ahead. */
const earlyMs = 50;

/**
 * Clients are shown `current`, but waves are judged by `past`. Changes replace the runner object,
 * because the log still refers to the earlier ones.
 */
interface Runner {
  current: LaserRunnerRunner;
  /** After each action since the last judged wave, oldest first. */
  past: { since: number; runner: LaserRunnerRunner }[];
  /** The wave that he fell in; null while he runs, and when he has left. */
  fellIn: number | null;
  /** What a bot is going to do, and before which wave. */
  plan: { wave: number; steps: Step[] };
}

class Course implements World {
  private readonly runners: Map<UserId, Runner>;
  private readonly startsAt: number;
  private readonly seed: number;
  private readonly random: Random;
  /** Milliseconds since the start. */
  private time: number;
  private nextWave = 0;
  private isChanged = false;

  constructor({ now, random, startsAt, state }: WorldStart) {
    this.startsAt = startsAt;
    this.time = now - startsAt;
    this.random = random;
    this.seed = Math.floor(random() * 2 ** 31);
    this.runners = new Map(
      state.players.map(({ id }, track) => {
        // The log opens at minus infinity, so that a wave finds an entry even for a runner who has
        // not acted. Plan wave -1 makes the first `steer` after the start plan wave 0.
        const current = createRunner(id, track);
        const past = [{ since: Number.NEGATIVE_INFINITY, runner: current }];
        return [id, { current, past, fellIn: null, plan: { wave: -1, steps: [] } }];
      }),
    );
  }

  input(userId: UserId, { action, seq }: PlayerInput, now: number) {
    const runner = this.runners.get(userId);
    if (!runner || !action) return;
    const arrival = now - this.startsAt;
    const last = runner.past.at(-1)?.since ?? 0;
    // The page's own time counts within limits, from `actionTravelMs` before the arrival to
    // `earlyMs` after it. With an arrival at 2000, a claim of 2100 becomes 2050.
    const claimed = Math.min(
      arrival + earlyMs,
      Math.max(arrival - actionTravelMs, action.at - this.startsAt),
    );
    // Keeps the log in order of time, which the search in `judge` relies on.
    const time = Math.max(last, claimed);
    if (time < 0) return;
    const next = applyRunnerAction(runner.current, action.action, time, seq);
    // The same object means that nothing changed, so there is nothing to log or send.
    if (next === runner.current) return;
    runner.current = next;
    runner.past.push({ since: time, runner: next });
    this.isChanged = true;
  }

  steer(botId: UserId, difficulty: BotDifficulty): BotInput | null {
    const bot = this.runners.get(botId);
    if (!bot?.current.alive || this.time < 0) return null;
    const { plan } = bot;
    // Once the planned wave is over, its remaining steps are dropped and the next wave is planned,
    // one wave per call.
    if (plan.wave < 0 || waveTime(plan.wave) < this.time) {
      plan.wave += 1;
      plan.steps = planWave(bot.current, { difficulty, seed: this.seed, wave: plan.wave }, this.random);
    }
    const [step] = plan.steps;
    if (!step || step.at > this.time) return null;
    plan.steps.shift();
    return { action: { action: step.action, at: this.startsAt + step.at } };
  }

  tick({ now }: Tick) {
    this.time = now - this.startsAt;
    // An input that arrives within `actionTravelMs` after a wave can still count from before it,
    // so judging waits that long. After a gap between ticks the loop catches up wave by wave, but
    // a sole survivor is not judged further.
    while (this.running.length > 1 && this.time >= waveTime(this.nextWave) + actionTravelMs) {
      this.judge(this.nextWave);
      this.nextWave += 1;
    }
  }

  /** All runners meet a wave at the same moment, so that the last ones can fall together. */
  private judge(wave: number) {
    const time = waveTime(wave);
    for (const runner of this.running) {
      // Finds the entry in force at the wave. With entries at 0, 900 and 1500 and a wave at 1000,
      // the one at 900 is judged. It stays first in the log, as it may still hold at the next
      // wave.
      const place = runner.past.findLastIndex(({ since }) => since <= time);
      runner.past.splice(0, place);
      const [then] = runner.past;
      if (!then || !isHit(then.runner, waveBeams(this.seed, wave, then.runner.track), time)) continue;
      runner.fellIn = wave;
      this.stop(runner);
    }
  }

  private stop(runner: Runner) {
    runner.current = { ...runner.current, alive: false };
    this.isChanged = true;
  }

  private get running() {
    return [...this.runners.values()].filter(({ current }) => current.alive);
  }

  /** Before the start phones get every tick, as they set their clocks by them. */
  needsSnapshot() {
    return this.isChanged || this.time < 0;
  }

  snapshot(): SnapshotContent {
    // Cleared here, so that just a later change asks for another snapshot.
    this.isChanged = false;
    const { seed, startsAt } = this;
    const players = Array.from(this.runners.values(), ({ current }) => current);
    return { gameSlug: 'laser_runner', data: { players, count: players.length, startsAt, seed } };
  }

  isOut(userId: UserId) {
    return this.runners.get(userId)?.current.alive === false;
  }

  leave(userId: UserId) {
    const runner = this.runners.get(userId);
    if (runner) this.stop(runner);
  }

  reconnect(userId: UserId) {
    const runner = this.runners.get(userId);
    if (runner) runner.current = { ...runner.current, seq: 0 };
  }

  ending(): WorldEnding | null {
    const [winner, rival] = this.running;
    return rival ? null : this.endingFor(winner);
  }

  onTimeLimit(): WorldEnding {
    return this.endingFor(undefined);
  }

  private endingFor(winner: Runner | undefined): WorldEnding {
    const runners = [...this.runners.values()];
    // If the last runners fell in waves 4, 4 and 2, the first two are left out of the losers and
    // the third loses.
    const lastWave = Math.max(...runners.map(({ fellIn }) => fellIn ?? -1));
    // Without a winner, those who came furthest have neither won nor lost.
    const losers = runners
      .filter((runner) => runner !== winner && (winner || runner.fellIn !== lastWave))
      .sort((a, b) => (b.fellIn ?? -1) - (a.fellIn ?? -1));
    const winnerId = winner?.current.id ?? null;
    return {
      winners: winnerId ? [winnerId] : [],
      losers: losers.map(({ current }) => current.id),
      shown: { matchWinnerUserId: winnerId },
    };
  }
}

export const laserRunner: RealtimeGame = {
  create({ players }): LaserRunnerState {
    return {
      game: 'laser_runner',
      status: 'playing',
      players: players.map(characterPlayer),
      matchWinnerUserId: null,
    };
  },
  begin: (start) => new Course(start),
};
