/*
 * Checks the runner's rules and the generated course with exact times and values. The runner tests
 * feed timed actions through `applyRunnerAction` and compare the final state, while the course
 * tests sample speeds, hashes and waves.
 */
import { describe, expect, it } from 'vitest';
import type { LaserRunnerRunner, RunnerAction } from '../records/realtime.ts';
import { mixHash32, runnerDistance, waveBeams, waveSpacing, waveTime } from './course.ts';
import { applyRunnerAction, createRunner, laneOffsetAt, runnerPoseAt, trackCenterX } from './runner.ts';

type Step = [action: RunnerAction['action'], at: number];

/**
 * Numbers the actions from 1, as an action is ignored unless its number is above the runner's
 * `seq`. A new runner last moved at -1000, so even an action at time 0 is accepted.
 */
const run = (...steps: Step[]): LaserRunnerRunner =>
  steps.reduce(
    (runner, [action, at], place) => applyRunnerAction(runner, action, at, place + 1),
    createRunner('sara', 0),
  );

describe('a runner', () => {
  // Many times sit right at a limit. A lane change takes 155 ms, so 'right' at 255 counts after
  // 'left' at 100, but 'right' at 200 is dropped after one at 100. A slide lasts 760 ms, so a jump
  // at 759 is dropped and one at 760 starts.
  it.each<[string, Step[], Partial<LaserRunnerRunner>]>([
    [
      'changes one lane at a time',
      [
        ['right', 100],
        ['right', 200],
      ],
      { lane: 1, movedAt: 100, seq: 2 },
    ],
    [
      'crosses the track in two steps',
      [
        ['left', 100],
        ['right', 255],
        ['right', 410],
      ],
      { from: 0, lane: 1 },
    ],
    [
      'cannot leave the track, but is busy trying',
      [
        ['left', 0],
        ['left', 200],
        ['right', 300],
      ],
      { lane: -1, movedAt: 200 },
    ],
    [
      'jumps only after the slide',
      [
        ['slide', 0],
        ['jump', 759],
      ],
      { pose: 'slide', posedAt: 0 },
    ],
    [
      'jumps after the slide',
      [
        ['slide', 0],
        ['jump', 760],
      ],
      { pose: 'jump', posedAt: 760 },
    ],
    [
      'lies longer than he slides',
      [
        ['prone', 0],
        ['jump', 760],
      ],
      { pose: 'prone' },
    ],
    [
      'changes lanes in the air',
      [
        ['jump', 0],
        ['left', 100],
      ],
      { pose: 'jump', lane: -1 },
    ],
  ])('%s', (_, steps, expected) => {
    // Dropped actions must raise `seq` as well, so it equals the number of steps in every case.
    expect(run(...steps)).toMatchObject({ ...expected, seq: steps.length });
  });

  it('hears no action twice, and none when he is out', () => {
    const runner = run(['left', 0]);
    // `toBe` demands the same object, not an equal copy.
    expect(applyRunnerAction(runner, 'right', 500, 1)).toBe(runner);
    const out = { ...runner, alive: false };
    // Number 2 would be new, so only `alive` stops this action.
    expect(applyRunnerAction(out, 'right', 500, 2)).toBe(out);
  });

  it('glides between lanes and flies in an arc', () => {
    const runner = run(['right', 0], ['jump', 0]);
    expect([-5, 0, 77.5, 155, 999].map((time) => laneOffsetAt(runner, time))).toEqual([0, 0, 0.5, 1, 1]);
    // 380 is half of the 760 ms jump, where the sine is 1 and the feet are at the full height of
    // 1.4.
    expect(runnerPoseAt(runner, 380)).toEqual({ pose: 'jump', bottom: 1.4 });
    expect(runnerPoseAt(runner, 760)).toEqual({ pose: 'run', bottom: 0 });
  });
});

it('lays the tracks side by side', () => {
  expect([0, 1, 2].map((track) => trackCenterX(track, 3))).toEqual([-5.25, 0, 5.25]);
});

describe('the course', () => {
  it('gets faster for 90 seconds', () => {
    // The first 90 seconds give 9 * 90 + 540 = 1350 units, and 30 more at top speed add 30 * 21 =
    // 630.
    expect([-5, 0, 90_000, 120_000].map(runnerDistance)).toEqual([0, 0, 1350, 1980]);
    for (const wave of [0, 1, 20, 44, 45, 200]) {
      // Wave 44 lies at 30 * 45 = 1350 units, the last one solved with the square root; from wave
      // 45 on the time grows linearly.
      expect(runnerDistance(waveTime(wave))).toBeCloseTo(waveSpacing * (wave + 1));
    }
  });

  it('is the same on every device', () => {
    // Pins exact results, because any change to the hash would change the beams that a seed gives.
    expect([0, 1, 0xffffffff].map(mixHash32)).toEqual([0, 73243494, 1623548101]);
  });

  it('always leaves one lane free, and brings new beams in turn', () => {
    // Counts the different beams that 400 seeds bring at a wave. The number of obstacles in use is
    // 3 + floor(wave / 2), at most 7: wave 4 draws from five, and wave 8 from all seven.
    const kindsAt = (wave: number) => {
      const kinds = new Set<string>();
      for (let seed = 0; seed < 400; seed += 1) {
        const beams = waveBeams(seed, wave, seed % 8);
        expect(new Set(beams.map(({ x }) => x)).size).toBe(2);
        // Two lanes are blocked, each by two beams at most, when crossed.
        expect(beams.length).toBeLessThanOrEqual(4);
        for (const { angle, length, spin, y } of beams) kinds.add([y, length, Math.abs(angle), spin].join());
      }
      return kinds.size;
    };
    // Crossed beams look like two single ones.
    expect([0, 1, 2, 4, 6, 8, 50].map(kindsAt)).toEqual([3, 3, 4, 5, 5, 6, 6]);
  });
});
