import {
  type BilliardsBall,
  type BilliardsLastShot,
  type BilliardsPocketListener,
  type BilliardsSimState,
  type BilliardsSoundListener,
  type BilliardsState,
  billiardsStepsPerSecond,
  createBilliardsShot,
  stepBilliards,
} from '#rules/billiards/billiards.ts';

const stepsToMs = (steps: number) => (steps * 1000) / billiardsStepsPerSecond;
/** Exact for whole milliseconds, so that the last step is due when the turn starts. */
const msToSteps = (ms: number) => (ms * billiardsStepsPerSecond) / 1000;
/** A board that is late by more steps catches up without their sounds. */
const audibleSteps = 12;
/** A strike later than this is not heard. */
const strikeSoundMs = 100;

/** The last shot, simulated again. Times are game times in milliseconds. */
export interface BilliardsReplay {
  shot: BilliardsLastShot;
  /** When the cue hits the ball. */
  startsAt: number;
  sim: BilliardsSimState;
  stepsDone: number;
  /** The balls before the latest step. */
  before: ReadonlyMap<number, Readonly<BilliardsBall>>;
}

/** The next turn starts when the shot's replay ends. */
export function createBilliardsReplay({ lastShot, turnStartedAt }: BilliardsState): BilliardsReplay | null {
  if (!lastShot || !turnStartedAt) return null;
  return {
    shot: lastShot,
    startsAt: Date.parse(turnStartedAt) - Math.ceil(stepsToMs(lastShot.steps)),
    sim: createBilliardsShot(lastShot.balls, lastShot),
    stepsDone: 0,
    before: new Map(),
  };
}

interface ReplayListeners {
  /** The cue has hit the ball. */
  onStrike(): void;
  onSound: BilliardsSoundListener;
  /** `droppedAt`: game time. */
  onPocket(droppedAt: number, ...dropped: Parameters<BilliardsPocketListener>): void;
}

/** Simulates the steps that are due. Sounds of the first `heardSteps` steps were played earlier. */
export function advanceBilliardsReplay(
  replay: BilliardsReplay,
  now: number,
  heardSteps: number,
  { onStrike, onSound, onPocket }: ReplayListeners,
) {
  const { shot, sim, startsAt } = replay;
  const due = Math.min(shot.steps, Math.floor(msToSteps(now - startsAt)));
  const isFirst = due > 0 && replay.stepsDone === 0 && heardSteps === 0;
  if (isFirst && now - startsAt < strikeSoundMs) onStrike();
  while (replay.stepsDone < due) {
    const step = replay.stepsDone;
    const isAudible = step >= heardSteps && due - step <= audibleSteps;
    if (step === due - 1) replay.before = new Map(sim.balls.map((ball) => [ball.number, { ...ball }]));
    stepBilliards(sim, isAudible ? onSound : undefined, (ball, pocket) =>
      onPocket(startsAt + stepsToMs(step + 1), ball, pocket),
    );
    replay.stepsDone += 1;
  }
}

export const isReplayDone = ({ shot, stepsDone }: BilliardsReplay) => stepsDone >= shot.steps;

/**
 * The balls of a running replay between the latest two steps, because screens and simulation have different rates: whole
 * steps would look uneven.
 */
export function readReplayBalls({ before, sim, startsAt, stepsDone }: BilliardsReplay, now: number) {
  const share = Math.min(1, Math.max(0, msToSteps(now - startsAt) - stepsDone));
  return sim.balls.map((ball) => {
    const last = before.get(ball.number) ?? ball;
    return { ...ball, x: last.x + (ball.x - last.x) * share, y: last.y + (ball.y - last.y) * share };
  });
}
