import { beamAngleAt, type LaserBeam, laneWidth } from '#rules/laser-runner/course.ts';
import { laneOffsetAt, type RunnerPose, runnerPoseAt } from '#rules/laser-runner/runner.ts';
import type { LaserRunnerRunner } from '#rules/records/realtime.ts';

/** A runner is a box, a little slimmer than he is drawn. */
const halfWidth = 0.25;
const heights: Record<RunnerPose, number> = { run: 1.68, jump: 1.68, slide: 0.72, prone: 0.42 };
const beamRadius = 0.0375;

/** Whether a beam touches the runner at this time, milliseconds since the start. */
function touches(runner: LaserRunnerRunner, beam: LaserBeam, time: number): boolean {
  const { bottom, pose } = runnerPoseAt(runner, time);
  const middle = laneOffsetAt(runner, time) * laneWidth;
  const angle = beamAngleAt(beam, time);
  // Cuts the beam at each pair of the box's sides, moved out by the beam's radius.
  const sides = [
    { middle: beam.x - middle, step: Math.cos(angle), least: -halfWidth, most: halfWidth },
    { middle: beam.y - bottom, step: Math.sin(angle), least: 0, most: heights[pose] },
  ];
  let [from, to] = [-beam.length / 2, beam.length / 2];
  for (const { least, middle, most, step } of sides) {
    const [low, high] = [least - beamRadius - middle, most + beamRadius - middle];
    if (Math.abs(step) < 1e-9) {
      if (low > 0 || high < 0) return false;
      continue;
    }
    from = Math.max(from, Math.min(low / step, high / step));
    to = Math.min(to, Math.max(low / step, high / step));
  }
  return from <= to;
}

export const isHit = (runner: LaserRunnerRunner, beams: readonly LaserBeam[], time: number): boolean =>
  beams.some((beam) => touches(runner, beam, time));
