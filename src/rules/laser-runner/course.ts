import type { RunnerLane } from '../records/realtime.ts';

/** Distance between the centres of neighbouring lanes, in units. */
export const laneWidth = 1.75;
/** Each runner has a track of three lanes. */
export const trackWidth = 3 * laneWidth;
/** Distance between successive waves, in units. */
export const waveSpacing = 30;

/** One beam of a wave, as the runner sees it. */
export interface LaserBeam {
  /** Its middle, in units: from the middle of the track, and above the road. */
  x: number;
  y: number;
  length: number;
  /** Radians; 0 is horizontal. */
  angle: number;
  /** Radians a second. */
  spin: number;
}

/** Speed grows evenly until then and stays. */
const fastestAfterSeconds = 90;
const startSpeed = 9;
const topSpeed = 21;
/** Half of the acceleration, in units per second squared. */
const gain = (topSpeed - startSpeed) / fastestAfterSeconds / 2;
const distanceAtTopSpeed = startSpeed * fastestAfterSeconds + gain * fastestAfterSeconds ** 2;

/** Units run after this many milliseconds. */
export function runnerDistance(ms: number): number {
  const seconds = Math.max(0, ms / 1000);
  const growing = Math.min(fastestAfterSeconds, seconds);
  return startSpeed * growing + gain * growing ** 2 + topSpeed * Math.max(0, seconds - fastestAfterSeconds);
}

/** When the runners reach a wave, in milliseconds since the start. Waves count from 0. */
export function waveTime(wave: number): number {
  const distance = waveSpacing * (wave + 1);
  if (distance > distanceAtTopSpeed) {
    return 1000 * (fastestAfterSeconds + (distance - distanceAtTopSpeed) / topSpeed);
  }
  return (1000 * (Math.sqrt(startSpeed ** 2 + 4 * gain * distance) - startSpeed)) / (2 * gain);
}

/** Scrambles a number into an unsigned integer of 32 bits. */
export function mixHash32(value: number): number {
  const mixed = Math.imul(value ^ (value >>> 16), 0x45d9f3b);
  return (mixed ^ (mixed >>> 16)) >>> 0;
}

type Shape = Omit<LaserBeam, 'x'>;

const diagonal: Shape = { y: 1, length: 1.75, angle: 0.84, spin: 0 };

/** What can block a lane. The first three occur from the start, the others join in this order. */
const obstacles: readonly (readonly Shape[])[] = [
  [{ y: 0.55, length: 1.64, angle: 0, spin: 0 }],
  [{ y: 1.05, length: 1.64, angle: 0, spin: 0 }],
  [{ y: 1.25, length: 2.5, angle: Math.PI / 2, spin: 0 }],
  [diagonal],
  [{ ...diagonal, spin: 2.7 }],
  [diagonal, { ...diagonal, angle: -0.84 }],
  [{ y: 0.64, length: 1.64, angle: 0, spin: 0 }],
];
const firstObstacles = 3;

const lanes: readonly RunnerLane[] = [-1, 0, 1];

/** The beams of one wave on one track. One of its lanes is always free. */
export function waveBeams(seed: number, wave: number, track: number): LaserBeam[] {
  const code = mixHash32((seed + wave * 733 + track * 193) >>> 0);
  const known = Math.min(obstacles.length, firstObstacles + Math.floor(wave / 2));
  return lanes
    .filter((lane) => lane !== (code % 3) - 1)
    .flatMap((lane) => {
      const shapes = obstacles[mixHash32((code + lane + 4) >>> 0) % known] ?? [];
      return shapes.map((shape) => ({ ...shape, x: lane * laneWidth }));
    });
}

/** A beam's angle this many milliseconds after the start. */
export const beamAngleAt = ({ angle, spin }: LaserBeam, ms: number) => angle + (spin * ms) / 1000;
