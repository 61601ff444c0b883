/** Phenolic resin balls, rubber and cloth. */
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { filterLoop } from '../synth/mix.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { strike } from '../synth/strike.ts';
import {
  layers,
  level,
  mixInto,
  noise,
  points,
  sampleRate,
  shape,
  silence,
  type Wave,
} from '../synth/wave.ts';
import { board } from './table.ts';

/** A ball is small and stiff: a few very high modes that decay within 20 ms. */
const ball = (size: number, seed: string) =>
  level(
    strike(
      [
        [2650 * size, 0.022, 1],
        [4180 * size, 0.016, 0.8],
        [6050 * size, 0.011, 0.5],
        [1340 * size, 0.014, 0.4],
      ],
      { contactMs: 0.13, noise: 0.25, noiseHz: 3800, seed },
    ),
  );

export const ballsMeet = () =>
  finish(inRoom(layers([ball(1, 'one')], [ball(0.97, 'two'), 0.0006, 0.6]), rooms.room, 0.12), {
    seconds: 0.12,
    press: 1.6,
  });

/** The leather tip muffles the ball; the shaft resonates. */
export function cueStrike(): Wave {
  const shaft = level(board(720, 'shaft', { hard: 0.55, ring: 0.9 }));
  return finish(
    inRoom(layers([filter(ball(0.72, 'tip'), 'lp', 3600), 0, 0.9], [shaft, 0.0005, 0.6]), rooms.room, 0.14),
    { seconds: 0.16, press: 1.6 },
  );
}

/** Rubber under cloth, and the resonance of the wooden rail behind it. */
export function rail(): Wave {
  const rubber = level(
    strike(
      [
        [265, 0.06, 0.7],
        [470, 0.05, 1],
        [760, 0.04, 0.9],
        [1240, 0.025, 0.6],
      ],
      { contactMs: 0.9, noise: 0.5, noiseHz: 1100, seed: 'rail' },
    ),
  );
  return finish(inRoom(rubber, rooms.room, 0.16), { seconds: 0.2, press: 1.8 });
}

/** The ball hits leather, drops on others and rolls down a wooden channel. */
export function pocket(): Wave {
  const out = silence(0.9),
    r = seeded('pocket');
  mixInto(out, level(board(240, 'leather', { hard: 0.35, ring: 1.2 })), 0, 0.9);
  mixInto(out, level(board(380, 'gully', { hard: 0.7 })), 0.085, 0.8);
  mixInto(out, ball(0.9, 'others'), 0.19, 0.4);
  for (let at = 0.22, gap = 0.021; at < 0.62; at += gap * r.range(0.8, 1.2), gap *= 1.035)
    mixInto(
      out,
      level(board(430 * r.range(0.85, 1.15), `roll${at}`, { hard: 0.4, ring: 0.5 })),
      at,
      0.2 * (0.75 - at),
    );
  return finish(inRoom(out, rooms.room, 0.16), { seconds: 0.7, fade: 0.15, press: 1.4 });
}

/** The shaft slides over the hand. */
export function cuePull(): Wave {
  const hand = points([0, 0.2], [0.1, 1], [0.2, 0.7], [0.28, 0]);
  return finish(
    shape(
      sweep(noise(0.3, 'pull'), 'bp', (t) => 900 + 1500 * hand(t), 1),
      (t) => hand(t) ** 1.4,
    ),
    { seconds: 0.28 },
  );
}

/** Two seconds of a ball rolling on cloth, as an exact loop without beginning or end. */
export function rolling(): Wave {
  const over = 0.5,
    seconds = 2;
  const long = noise(seconds + over, 'cloth'),
    length = seconds * sampleRate;
  const ring = long.slice(0, length);
  const lap = long.length - length;
  for (let i = 0; i < lap; i++) {
    const turn = (Math.PI / 2) * (i / lap);
    ring[i] = (long[i] ?? 0) * Math.sin(turn) + (long[length + i] ?? 0) * Math.cos(turn);
  }
  const cloth = filterLoop(ring, [
    ['bp', 420, 0.55],
    ['lp', 1700, 0.7],
    ['hp', 140, 0.7],
  ]);
  // The ball turns about seven times a second and is slightly uneven; whole turns make the loop exact.
  return level(
    shape(cloth, (t) => 1 + 0.16 * Math.sin(2 * Math.PI * 7 * t) + 0.07 * Math.sin(2 * Math.PI * 12 * t)),
    0.5,
  );
}
