import type { UserId } from '../records/ids.ts';
import type { LaserRunnerRunner, RunnerAction, RunnerLane } from '../records/realtime.ts';
import { trackWidth } from './course.ts';

/** Times here are milliseconds since the start of the run. */
export const laneChangeMs = 155;
export const jumpMs = 760;
const proneMs = 950;
/**
 * An action may need this long to the server: a wave is judged only then, and phones show an action for so long without
 * an answer.
 */
export const actionTravelMs = 550;
const jumpHeight = 1.4;

export type RunnerPose = LaserRunnerRunner['pose'];

export const createRunner = (id: UserId, track: number): LaserRunnerRunner => ({
  id,
  track,
  alive: true,
  lane: 0,
  from: 0,
  movedAt: -1000,
  pose: 'run',
  posedAt: -1000,
  seq: 0,
});

/** The middle of a track. All tracks lie side by side around x = 0. */
export const trackCenterX = (track: number, count: number) => (track - (count - 1) / 2) * trackWidth;

/** Distance from the middle of the track, in lanes. */
export function laneOffsetAt({ from, lane, movedAt }: LaserRunnerRunner, time: number): number {
  return from + (lane - from) * Math.min(1, Math.max(0, (time - movedAt) / laneChangeMs));
}

/** The pose at this time, and the height of the feet above the road. */
export function runnerPoseAt({ pose, posedAt }: LaserRunnerRunner, time: number) {
  const age = time - posedAt;
  const isOver = age < 0 || age >= (pose === 'prone' ? proneMs : jumpMs);
  if (isOver) return { pose: 'run' as const, bottom: 0 };
  return { pose, bottom: pose === 'jump' ? jumpHeight * Math.sin((Math.PI * age) / jumpMs) : 0 };
}

const clampLane = (lane: number): RunnerLane => (lane < 0 ? -1 : lane > 0 ? 1 : 0);

/** The runner after an action. One that comes while the last one of its kind goes on only counts as heard. */
export function applyRunnerAction(
  runner: LaserRunnerRunner,
  action: RunnerAction['action'],
  time: number,
  seq: number,
): LaserRunnerRunner {
  if (!runner.alive || seq <= runner.seq) return runner;
  const { lane, movedAt } = runner;
  if (action === 'left' || action === 'right') {
    if (time - movedAt < laneChangeMs) return { ...runner, seq };
    const next = clampLane(lane + (action === 'left' ? -1 : 1));
    return { ...runner, seq, from: lane, lane: next, movedAt: time };
  }
  if (runnerPoseAt(runner, time).pose !== 'run') return { ...runner, seq };
  return { ...runner, seq, pose: action, posedAt: time };
}
