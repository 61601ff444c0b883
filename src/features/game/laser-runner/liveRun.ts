import { actionTravelMs, applyRunnerAction, createRunner } from '#rules/laser-runner/runner.ts';
import type { UserId } from '#rules/records/ids.ts';
import type {
  LaserRunnerRunner,
  LaserRunnerSnapshotData,
  RunnerAction,
  SnapshotOf,
} from '#rules/records/realtime.ts';

/** The camera stays this long where the user has fallen. */
const showFallMs = 700;

interface PendingRunnerAction extends RunnerAction {
  seq: number;
}

/** The runners as the board shows them: the latest snapshot with the user's own actions on top. */
export class LiveRun {
  data: LaserRunnerSnapshotData;
  private readonly userId: UserId | null;
  private lastTick = -1;
  private showFallUntil = 0;
  private sent: PendingRunnerAction[] = [];

  constructor(players: readonly { id: UserId }[], userId: UserId | null) {
    this.userId = userId;
    this.data = {
      players: players.map(({ id }, track) => createRunner(id, track)),
      count: players.length,
      startsAt: Number.POSITIVE_INFINITY,
      seed: 0,
    };
  }

  get own(): LaserRunnerRunner | undefined {
    return this.data.players.find(({ id }) => id === this.userId);
  }

  /** The user's runner, or another one when he is out; undefined when nobody runs any more. */
  get watched(): LaserRunnerRunner | undefined {
    const { own } = this;
    const isShown = own?.alive || performance.now() < this.showFallUntil;
    return isShown ? own : this.data.players.find(({ alive }) => alive);
  }

  /** The channel has connected again: the next snapshot counts, whatever its number. */
  restart() {
    this.lastTick = -1;
    this.sent = [];
  }

  /** Returns false for a snapshot that is not newer than the last one. */
  take({
    data,
    serverTime,
    tick,
  }: Pick<SnapshotOf<'laser_runner'>, 'data' | 'serverTime' | 'tick'>): boolean {
    if (tick <= this.lastTick) return false;
    this.lastTick = tick;
    const players = data.players.map((runner) => {
      if (runner.id !== this.userId) return runner;
      this.sent = this.sent.filter(
        ({ at, seq }) => runner.alive && seq > runner.seq && serverTime - at < actionTravelMs,
      );
      return this.sent.reduce(
        (moved, { action, at, seq }) => applyRunnerAction(moved, action, at - data.startsAt, seq),
        runner,
      );
    });
    const wasRunning = this.own?.alive;
    this.data = { ...data, players };
    if (wasRunning && !this.own?.alive) this.showFallUntil = performance.now() + showFallMs;
    return true;
  }

  canAct(now: number): boolean {
    return this.own?.alive === true && now >= this.data.startsAt;
  }

  /** Shows an action at once. */
  act(action: PendingRunnerAction) {
    this.sent.push(action);
    const { players, startsAt } = this.data;
    this.data = {
      ...this.data,
      players: players.map((runner) =>
        runner.id === this.userId
          ? applyRunnerAction(runner, action.action, action.at - startsAt, action.seq)
          : runner,
      ),
    };
  }
}
