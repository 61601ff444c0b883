import { waveBeams, waveTime } from '#rules/laser-runner/course.ts';
import { applyRunnerAction, laneChangeMs } from '#rules/laser-runner/runner.ts';
import type { Random } from '#rules/random.ts';
import type { LaserRunnerRunner, RunnerAction, RunnerLane } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { isHit } from './collision.ts';

/** An action and its time, milliseconds since the start. */
export interface Step {
  action: RunnerAction['action'];
  at: number;
}

/** Chance to fail at the first wave, and what each further wave adds. */
const failure: Record<BotDifficulty, { first: number; more: number }> = {
  easy: { first: 0.03, more: 0.012 },
  medium: { first: 0.02, more: 0.008 },
  hard: { first: 0.01, more: 0.005 },
};

/** Lane changes begin this long before the wave. */
const lead = { least: 400, most: 900 };
const dodges: readonly RunnerAction['action'][] = ['jump', 'slide', 'prone'];
/** From here on a jump is high enough, and somebody who lies still lies. */
const dodgeLeadMs = 380;

const lanes: readonly RunnerLane[] = [-1, 0, 1];

function stepsTo(lane: RunnerLane, { lane: from }: LaserRunnerRunner, start: number): Step[] {
  const action = lane < from ? 'left' : 'right';
  return Array.from({ length: Math.abs(lane - from) }, (_, place) => ({
    action,
    at: start + place * (laneChangeMs + 20),
  }));
}

const follow = (runner: LaserRunnerRunner, steps: readonly Step[]) =>
  steps.reduce(
    (moved, { action, at }, place) => applyRunnerAction(moved, action, at, runner.seq + place + 1),
    runner,
  );

/** How a bot meets a wave: now and then he chooses badly, the more often the longer he has run. */
export function planWave(
  runner: LaserRunnerRunner,
  { difficulty, seed, wave }: { difficulty: BotDifficulty; seed: number; wave: number },
  random: Random,
): Step[] {
  const time = waveTime(wave);
  const beams = waveBeams(seed, wave, runner.track);
  const start = time - lead.least - random() * (lead.most - lead.least);
  const plans = [
    ...lanes.map((lane) => stepsTo(lane, runner, start)),
    ...dodges.map((action) => [{ action, at: time - dodgeLeadMs }]),
  ];
  const { first, more } = failure[difficulty];
  const fails = random() < first + more * wave;
  const fitting = plans.filter((steps) => isHit(follow(runner, steps), beams, time) === fails);
  return fitting[Math.floor(random() * fitting.length)] ?? [];
}
