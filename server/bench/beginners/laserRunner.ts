/*
 * Steers a slow runner by lane changes alone, keeping track of the coming wave and of when he
 * notices it.
 */
import { laneWidth, waveBeams, waveTime } from '#rules/laser-runner/course.ts';
import type { Random } from '#rules/random.ts';
import type { LivePlayer } from '../playLive.ts';

const leastReactionMs = 300;
const mostReactionMs = 2700;
const lanes = [-1, 0, 1];

/** Changes to the free lane, some time after he has passed the last wave. Neither jumps nor slides. */
export function laserRunnerBeginner(random: Random): LivePlayer {
  let wave = -1;
  let reactsAt = 0;
  return (world, userId, now) => {
    const { data, gameSlug } = world.snapshot();
    if (gameSlug !== 'laser_runner' || now < data.startsAt) return null;
    const time = now - data.startsAt;
    // Also catches up when several waves have passed between two calls; the delay then counts from
    // the last draw.
    while (wave < 0 || time > waveTime(wave)) {
      wave += 1;
      reactsAt = time + leastReactionMs + random() * (mostReactionMs - leastReactionMs);
    }
    const runner = data.players.find(({ id }) => id === userId);
    if (!runner || time < reactsAt) return null;
    const beams = waveBeams(data.seed, wave, runner.track);
    // With no free lane he heads for the middle.
    const free = lanes.find((lane) => beams.every(({ x }) => x !== lane * laneWidth)) ?? 0;
    if (free === runner.lane) return null;
    // Moves one lane per call: from -1 to 1 takes two.
    return { action: { action: free < runner.lane ? 'left' : 'right', at: now } };
  };
}
