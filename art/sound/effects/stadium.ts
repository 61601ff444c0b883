/** Football sounds: spectators and referee. */
import { stroke } from '../synth/drums.ts';
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { shot } from '../synth/soundfont.ts';
import { type Mode, strike } from '../synth/strike.ts';
import {
  layers,
  level,
  mixInto,
  noise,
  pluck,
  points,
  saturate,
  shape,
  silence,
  tone,
  type Wave,
} from '../synth/wave.ts';
import { neighbours, shout } from './crowd.ts';
import { board } from './table.ts';

export function roar(): Wave {
  const seconds = 3;
  const voices = shout('goal', {
    count: 110,
    seconds,
    vowels: ['a', 'ae', 'e', 'a', 'o'],
    late: 0.22,
    rough: 0.6,
    base: 270,
    pitch: points([0, 0.8], [0.12, 1.12], [0.5, 1.05], [1, 0.78]),
    level: points([0, 0], [0.03, 0.8], [0.15, 1], [0.65, 0.7], [1, 0]),
  });
  const rise = points([0, 0.1], [0.12, 0.9], [0.45, 1], [1.6, 0.7], [3, 0.12]);
  const storm = shape(
    sweep(noise(seconds, 'storm'), 'bp', (t) => 1200 + 700 * rise(t), 0.6),
    rise,
  );
  const claps = shape(shot({ program: 126 }, 60, 110, 3), points([0, 0], [0.8, 0.3], [1.6, 1], [3, 0.5]));
  const fans = shape(
    tone(1.1, (t) => 2300 + 900 * Math.sin(Math.min(1, t / 0.5) * 2.2) + 40 * Math.sin(t * 60)),
    points([0, 0], [0.08, 1], [0.8, 0.8], [1.1, 0]),
  );
  const mix = layers(
    [level(filter(voices, 'high', 1100, 0.6, 10)), 0, 1],
    [level(storm), 0, 0.16],
    [level(claps), 0, 0.2],
    [fans, 0.7, 0.06],
  );
  const near = neighbours('goal', seconds, { from: 0.1, to: 2.2, calls: 12, clapping: 14 });
  const all = layers([level(inRoom(mix, rooms.stadium, 0.7)), 0, 0.75], [inRoom(near, rooms.stadium, 0.25)]);
  return finish(saturate(level(all), 1.3), { seconds, fade: 1, loud: 3 });
}

/** "Ohhh": the pitch falls and the mouth closes. */
export function sigh(seed = 'sigh', base = 190): Wave {
  const seconds = 1.6;
  const voices = shout(seed, {
    count: 80,
    seconds,
    vowels: ['o', 'o', 'u', 'a'],
    late: 0.16,
    rough: 0.35,
    base,
    pitch: points([0, 1.1], [0.15, 1.22], [0.5, 1], [1, 0.72]),
    level: points([0, 0], [0.07, 1], [0.4, 0.8], [1, 0]),
  });
  return finish(inRoom(filter(voices, 'high', 1000, 0.6, 8), rooms.stadium, 0.6), { seconds, fade: 0.5 });
}

/** Pea whistle: the ball inside modulates the tone about 40 times a second. */
function blow(seconds: number, seed: string): Wave {
  const r = seeded(seed),
    speed = 41 + r.range(-2, 2);
  const press = points([0, 0], [0.006, 0.85], [0.03, 1], [seconds - 0.05, 0.95], [seconds, 0]);
  const pea = (t: number) => Math.sin(2 * Math.PI * speed * t + 0.9 * Math.sin(t * 9));
  const hz = (t: number) => 2780 * (0.93 + 0.07 * press(t)) * (1 + 0.028 * pea(t));
  const main = tone(
    seconds,
    hz,
    (u) => Math.sin(2 * Math.PI * u) + 0.16 * Math.sin(4 * Math.PI * u) + 0.07 * Math.sin(6 * Math.PI * u),
  );
  const air = sweep(noise(seconds, seed), 'bp', hz, 2.2);
  const chop = (t: number) => press(t) * (0.78 + 0.22 * pea(t + 0.006));
  return shape(layers([main], [air, 0, 0.22]), chop);
}

export const whistleStart = () =>
  finish(inRoom(blow(0.55, 'w1'), rooms.stadium, 0.35), { seconds: 0.85, fade: 0.3 });

export const whistleEnd = () =>
  finish(
    inRoom(
      layers([blow(0.26, 'w2')], [blow(0.26, 'w3'), 0.42], [blow(0.8, 'w4'), 0.84]),
      rooms.stadium,
      0.18,
    ),
    { seconds: 2, fade: 0.35 },
  );

/** The ball rushes towards the goal: most shots are over within a second, so the crowd gasps at once, then grows. */
export function excitement(seed: string, base: number): Wave {
  const seconds = 4;
  const climb = points([0, 0.25], [0.025, 0.75], [0.1, 0.92], [0.97, 1], [1, 0]);
  const voices = shout(seed, {
    count: 90,
    seconds,
    vowels: ['o', 'a', 'e', 'o'],
    late: 0.06,
    together: true,
    rough: 0.35,
    base,
    pitch: points([0, 0.72], [0.12, 0.98], [0.5, 1.16], [1, 1.34]),
    level: climb,
  });
  const storm = shape(
    sweep(noise(seconds, seed), 'bp', (t) => 800 + 260 * t, 0.6),
    (t) => climb(t / seconds),
  );
  const mix = layers([level(filter(voices, 'high', 1000, 0.6, 9))], [level(storm), 0, 0.1]);
  const near = neighbours(seed, seconds, { from: 0.05, to: 3.2, calls: 12, clapping: 6 });
  return finish(
    layers([level(inRoom(mix, rooms.stadium, 0.6)), 0, 0.8], [inRoom(near, rooms.stadium, 0.25)]),
    { seconds, fade: 0.25 },
  );
}

/** One beat of a chant: duration of the call (0: only claps) and its pitch above the base. */
type Beat = { at: number; hold?: number; up?: number; clap?: boolean };

/** The crowd claps and sings wordless syllables, each person slightly off the beat. */
export function chant(seed: string, beat: number, base: number, beats: readonly Beat[]): Wave {
  const seconds = (Math.max(...beats.map((b) => b.at + (b.hold ?? 0))) + 1) * beat + 0.8;
  const out = silence(seconds),
    r = seeded(seed);
  for (const { at, hold, up = 0, clap } of beats) {
    if (hold)
      mixInto(
        out,
        shout(`${seed}${at}`, {
          count: 45,
          seconds: hold * beat + 0.12,
          vowels: ['o', 'o', 'a'],
          late: 0.07,
          rough: 0.45,
          base: base * 2 ** (up / 12),
          tuned: true,
          pitch: points([0, 0.96], [0.12, 1], [0.85, 1], [1, 0.95]),
          level: points([0, 0], [0.08, 1], [0.7, 0.85], [1, 0]),
        }),
        at * beat,
        1,
      );
    if (clap)
      for (let k = 0; k < 28; k++)
        mixInto(out, stroke('clap', k), at * beat + 0.05 + 0.022 * r.gauss(), r.range(0.4, 1.3));
  }
  return finish(inRoom(filter(out, 'high', 1100, 0.6, 8), rooms.stadium, 0.6), {
    seconds,
    fade: 0.9,
    // The match goes on meanwhile, and its hits have to be heard.
    loud: -13,
  });
}

/** A hollow steel tube hit by a leather ball: the slap, the thump of the ball, then the tube. */
export function post(): Wave {
  // No tube is quite round, so each of its modes is two, which beat.
  const modes = [260, 412, 715, 1135, 1610, 2190, 2830, 3510, 4270, 5080].flatMap((hz, k): Mode[] => [
    [hz, 0.9 / (1 + k * 0.2), 0.98 ** k],
    [hz * 1.011, 0.75 / (1 + k * 0.2), 0.7 * 0.98 ** k],
  ]);
  const tube = strike(modes, { contactMs: 0.3, noise: 0.6, noiseHz: 1800, seed: 'post' });
  const thump = shape(
    tone(0.14, (t) => 165 + 190 * Math.exp(-t / 0.012)),
    pluck(0.13, 0.001),
  );
  const slap = shape(filter(noise(0.05, 'post'), 'bp', 1500, 0.6), pluck(0.035, 0.0005));
  return finish(
    inRoom(layers([level(tube), 0, 1], [thump, 0, 0.4], [level(slap), 0, 0.9]), rooms.stadium, 0.16),
    { seconds: 0.6, fade: 0.3, press: 4, loud: 4 },
  );
}

/** Ball or disc against the boards round the pitch: a firm knock, and hollow planks that carry it on. */
export function boards(): Wave {
  const planks = layers(
    [level(board(350, 'boards', { hard: 0.8, ring: 2 }))],
    [level(board(560, 'boards2', { hard: 0.9, ring: 1.8 })), 0.002, 0.8],
  );
  const knock = shape(filter(noise(0.04, 'boards'), 'bp', 1900, 0.6), pluck(0.03, 0.0005));
  return finish(inRoom(layers([planks], [level(knock), 0, 0.5]), rooms.room, 0.16), {
    seconds: 0.26,
    press: 4,
    loud: 4,
  });
}
