/** Balls, steps, revolver, bomb. */
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, type Room, rooms } from '../synth/room.ts';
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
import { board } from './table.ts';

/** Leather ball: the slap of the shoe, the thump of the skin, the air inside. */
export function kick(): Wave {
  const thump = shape(
    tone(0.22, (t) => 92 + 130 * Math.exp(-t / 0.016)),
    pluck(0.2, 0.002),
  );
  const slap = shape(filter(noise(0.06, 'slap'), 'bp', 1150, 0.7), pluck(0.045, 0.0008));
  const air = strike(
    [
      [245, 0.11, 1],
      [410, 0.09, 0.7],
      [655, 0.06, 0.5],
      [930, 0.045, 0.4],
    ],
    { contactMs: 1.6, seed: 'kick' },
  );
  return finish(
    inRoom(layers([level(thump), 0, 0.4], [level(slap), 0, 1.2], [level(air), 0, 0.8]), rooms.room, 0.12),
    { seconds: 0.3, press: 1.8 },
  );
}

/** A small leather ball that a disc strikes: `hz` is the tone of its skin. */
export function ballTap(seed: string, hz: number): Wave {
  const slap = shape(filter(noise(0.04, seed), 'bp', 2100, 0.7), pluck(0.028, 0.0006));
  const skin = strike(
    [
      [hz, 0.13, 0.7],
      [hz * 1.62, 0.12, 1],
      [hz * 2.6, 0.1, 0.9],
      [hz * 3.9, 0.06, 0.6],
    ],
    { contactMs: 0.6, noise: 0.4, noiseHz: 1700, seed },
  );
  return finish(inRoom(layers([level(slap), 0, 0.7], [level(skin), 0, 1]), rooms.room, 0.14), {
    seconds: 0.2,
    press: 4,
    loud: 4,
  });
}

/** Plastic discs: bright, dry, with a hollow resonance. */
export function discs(seed = 'disc', size = 1): Wave {
  const b = strike(
    [
      [1480 * size, 0.045, 1],
      [2310 * size, 0.035, 0.9],
      [3620 * size, 0.025, 0.7],
      [5150 * size, 0.016, 0.5],
    ],
    { contactMs: 0.14, noise: 0.5, noiseHz: 3400, seed },
  );
  return finish(inRoom(layers([b], [board(540 * size, seed, { hard: 0.7 }), 0, 0.35]), rooms.table, 0.25), {
    seconds: 0.2,
  });
}

/** Heel, then sole, on stone with a little grit. */
export function step(seed: string): Wave {
  const r = seeded(seed);
  const heel = strike(
    [
      [r.range(150, 185), 0.06, 1],
      [r.range(290, 350), 0.05, 0.8],
      [r.range(560, 700), 0.03, 0.6],
      [r.range(1050, 1350), 0.02, 0.45],
    ],
    { contactMs: 0.9, noise: 0.5, noiseHz: 1500, seed },
  );
  const sole = shape(
    filter(filter(noise(0.07, seed), 'bp', r.range(1300, 1900), 0.6), 'lp', 4200),
    points([0, 0], [0.012, 1], [0.03, 0.5], [0.07, 0]),
  );
  const grit = silence(0.1);
  for (let k = 0; k < 9; k++)
    mixInto(
      grit,
      strike([[r.range(2500, 5500), 0.005, 1]], { contactMs: 0.08, seconds: 0.01 }),
      r.range(0.01, 0.075),
      r.range(0.1, 0.5),
    );
  return finish(
    inRoom(layers([level(heel), 0, 1], [level(sole), 0.016, 0.34], [grit, 0, 0.18]), rooms.room, 0.14),
    { seconds: 0.2, fade: 0.06 },
  );
}

export const open: Room = { seconds: 1.1, bright: 4200, pre: 0.012, early: 0.9 };

/** A shot: a crack that rises within a fifth of a millisecond, the blast, a low thump, then only reverberation. */
export function gunshot(): Wave {
  const crack = shape(noise(0.03, 'crack'), pluck(0.016, 0.0001));
  const blast = shape(
    sweep(noise(0.5, 'blast'), 'lp', (t) => 500 + 8500 * Math.exp(-t / 0.035), 0.8),
    (t) => Math.min(1, t / 0.0004) * (0.85 * Math.exp(-t / 0.02) + 0.15 * Math.exp(-t / 0.08)),
  );
  const push = shape(
    tone(0.3, (t) => 62 + 150 * Math.exp(-t / 0.018)),
    pluck(0.26, 0.001),
  );
  const steel = strike(
    [
      [1730, 0.09, 1],
      [2890, 0.07, 0.7],
      [4410, 0.05, 0.6],
    ],
    { contactMs: 0.1, seed: 'steel' },
  );
  const recorded = shot({ program: 127 }, 64, 120, 0.9).subarray(1050);
  const near = layers(
    [crack, 0, 1.3],
    [blast, 0, 1.5],
    [push, 0.001, 0.5],
    [level(steel), 0.004, 0.08],
    [level(recorded), 0.002, 0.22],
  );
  // Without the highest frequencies the phone's converter cannot overshoot the samples.
  return finish(filter(inRoom(level(saturate(near, 1.7)), open, 0.2), 'lp', 11000), {
    seconds: 1.1,
    fade: 0.5,
    press: 1.5,
    loud: 5,
  });
}

/** Metal on metal: high, inharmonic modes, damped by the hand. */
export function metal(hz: number, ring: number, seed: string): Wave {
  const r = seeded(seed);
  const modes: Mode[] = [1, 1.58, 2.24, 2.92, 4.1, 5.3].map((q, k) => [
    hz * q * r.range(0.97, 1.03),
    ring / (1 + 0.4 * k),
    0.85 ** k,
  ]);
  return level(strike(modes, { contactMs: 0.1, noise: 0.5, noiseHz: hz * 2, seed }));
}

export function dryClick(): Wave {
  const b = layers(
    [metal(1900, 0.03, 'sear'), 0, 0.5],
    [metal(1250, 0.14, 'hammer'), 0.028, 1],
    [level(board(480, 'frame', { hard: 0.8, ring: 1.3 })), 0.028, 0.8],
    [metal(2600, 0.09, 'spring'), 0.06, 0.35],
  );
  return finish(inRoom(b, rooms.room, 0.14), { seconds: 0.3, press: 3.5 });
}

export function load(): Wave {
  const out = silence(2.6),
    r = seeded('load');
  mixInto(out, metal(1500, 0.05, 'latch'), 0, 0.9);
  mixInto(out, metal(880, 0.07, 'swing'), 0.07, 0.8);
  for (let k = 0; k < 3; k++) {
    const at = 0.34 + k * 0.27 + r.range(-0.02, 0.02);
    const slide = shape(
      filter(noise(0.07, `slide${k}`), 'bp', 3800, 1.2),
      points([0, 0], [0.05, 1], [0.07, 0]),
    );
    mixInto(out, slide, at, 0.5);
    mixInto(out, metal(r.range(2300, 2700), 0.12, `shell${k}`), at + 0.065, 0.9);
  }
  // The cylinder slows down with the clicks of a ratchet.
  for (let at = 1.2, gap = 0.021; at < 2.02; at += gap, gap *= 1.055)
    mixInto(out, metal(2050 * r.range(0.97, 1.03), 0.022, `r${at}`), at, 0.5 + 0.2 * r());
  mixInto(out, metal(980, 0.09, 'shut'), 2.2, 0.8);
  mixInto(out, board(360, 'shut', { hard: 0.9 }), 2.2, 0.6);
  return finish(inRoom(out, rooms.room, 0.16), { seconds: 2.5, press: 2.5 });
}

/** A toy's bomb: a round thump, a burst that gets darker, falling debris. */
export function explosion(): Wave {
  const seconds = 1.7;
  const punch = shape(
    tone(0.7, (t) => 38 + 120 * Math.exp(-t / 0.05)),
    (t) => Math.min(1, t / 0.002) * Math.exp(-t / 0.16),
  );
  const r = seeded('boil');
  let boil = 1;
  const fire = shape(
    sweep(noise(seconds, 'fire'), 'lp', (t) => 260 + 6200 * Math.exp(-t / 0.13), 0.9),
    (t) => {
      boil += (r.range(0.4, 1.6) - boil) * 0.004;
      return Math.min(1, t / 0.001) * boil * (0.75 * Math.exp(-t / 0.11) + 0.4 * Math.exp(-t / 0.42));
    },
  );
  const crumbs = silence(seconds);
  for (let k = 0; k < 60; k++) {
    const at = 0.12 + 1.25 * r() ** 1.5;
    mixInto(
      crumbs,
      strike(
        [
          [r.range(700, 3200), 0.02, 1],
          [r.range(1500, 5000), 0.012, 0.6],
        ],
        { contactMs: 0.2, seconds: 0.025 },
      ),
      at,
      r.range(0.1, 0.5) * (1.5 - at) ** 1.3,
    );
  }
  const near = saturate(layers([fire, 0, 1.5], [punch, 0, 1]), 2.4);
  return finish(saturate(inRoom(layers([near], [crumbs, 0, 0.16]), open, 0.45), 1.2), {
    seconds: 1.6,
    fade: 0.7,
    loud: 5,
  });
}

/** The silence after it is for decoders that find no sound in so short a file; the next beep follows after 200 ms. */
export function beep(): Wave {
  const b = shape(
    tone(
      0.065,
      () => 1760,
      (u) => Math.tanh(2.2 * Math.sin(2 * Math.PI * u)),
    ),
    points([0, 0], [0.002, 1], [0.05, 0.85], [0.065, 0]),
  );
  return layers([silence(0.15)], [finish(filter(b, 'lp', 7000), { seconds: 0.065, fade: 0.01 })]);
}

export function whoosh(): Wave {
  const speed = points([0, 0.3], [0.12, 1], [0.22, 0.7], [0.42, 0]);
  const air = sweep(noise(0.42, 'whoosh'), 'bp', (t) => 350 + 1500 * speed(t), 1.3);
  return finish(
    layers(
      [shape(air, (t) => speed(t) ** 1.6)],
      [
        shape(
          sweep(noise(0.42, 'edge'), 'bp', (t) => 1500 + 3500 * speed(t), 1),
          (t) => speed(t) ** 3,
        ),
        0,
        0.35,
      ],
    ),
    { seconds: 0.4 },
  );
}
