/**
 * Drum strokes as short mono buffers. General MIDI soundfonts have no Persian hand drums, so their skins are
 * synthesised from modes; some strokes also contain a recorded conga or bongo for the sound of the hand.
 */
import { filter, sweep } from './filter.ts';
import { seeded } from './random.ts';
import { shot } from './soundfont.ts';
import { type Mode, strike } from './strike.ts';
import {
  gain,
  generate,
  layers,
  mixInto,
  noise,
  peak,
  pluck,
  points,
  saturate,
  shape,
  silence,
  tone,
  type Wave,
} from './wave.ts';

const drum = { program: 0, bank: 128 };

/** Modes of a circular membrane; higher ones decay faster. */
function skin(hz: number, t60: number, bright: number, jitter: () => number): Mode[] {
  return [1, 1.59, 2.14, 2.3, 2.65, 2.92, 3.5, 3.6, 4.06, 4.6, 5.13].map((ratio, k) => [
    hz * ratio * (1 + jitter() * 0.012),
    t60 / (1 + k * 0.55),
    bright ** k * (k % 2 ? 0.8 : 1),
  ]);
}

/** Relative peak levels of the strokes when played equally hard. */
const levels = {
  tom: 1,
  bak: 0.7,
  tip: 0.4,
  snap: 0.55,
  daf: 1,
  dafEdge: 0.65,
  shake: 0.25,
  kick: 1,
  clap: 0.6,
  hat: 0.22,
  openHat: 0.25,
};

export type StrokeName = keyof typeof levels;

/** One stroke; different seeds give slightly different takes. */
export function stroke(name: StrokeName, seed = 0): Wave {
  const b = strokes[name](seed);
  return gain(b, levels[name] / peak(b));
}

const strokes: Record<StrokeName, (seed: number) => Wave> = {
  /** Tombak, open stroke in the middle ("tom"). */
  tom: (seed) => {
    const r = seeded(`tom${seed}`);
    const body = strike(skin(126, 0.4, 0.8, r.gauss), { contactMs: 1.2, noise: 0.5, noiseHz: 1300, seed });
    const drop = tone(0.3, (t) => 126 + 40 * Math.exp(-t / 0.018));
    // The recorded hand is the part that phones can play: the skin alone is below 300 Hz.
    return layers(
      [body, 0, 0.5],
      [shape(drop, pluck(0.28, 0.002)), 0, 0.35],
      [shot(drum, 64, 90, 0.4), 0, 4],
    );
  },
  /** Tombak, fingers on the rim ("bak"): dry and bright. */
  bak: (seed) => {
    const r = seeded(`bak${seed}`);
    const body = strike(skin(345, 0.13, 0.86, r.gauss), { contactMs: 0.5, noise: 0.5, noiseHz: 2600, seed });
    return filter(layers([body, 0, 0.5], [shot(drum, 60, 80, 0.2), 0, 1.1]), 'high', 900, 0.7, 8);
  },
  /** Tombak, single soft finger: the strokes of a roll ("riz"). */
  tip: (seed) => {
    const r = seeded(`tip${seed}`);
    const body = strike(skin(290 + 14 * r.gauss(), 0.09, 0.8, r.gauss), {
      contactMs: 0.9,
      noise: 0.35,
      noiseHz: 1900,
      seed,
    });
    return filter(body, 'high', 900, 0.7, 8);
  },
  /** Tombak, finger snap ("pelang"). */
  snap: (seed) => {
    const r = seeded(`snap${seed}`);
    const body = strike(skin(410, 0.1, 0.92, r.gauss), { contactMs: 0.3, noise: 0.9, noiseHz: 3600, seed });
    return filter(filter(body, 'hp', 350), 'high', 1100, 0.7, 12);
  },
  /** Daf, thumb near the middle: low skin, then the rings hit the frame. */
  daf: (seed) => {
    const r = seeded(`daf${seed}`);
    const body = strike(skin(92, 0.5, 0.84, r.gauss), { contactMs: 1.3, noise: 0.5, noiseHz: 900, seed });
    return layers([body, 0, 0.9], [rings(0.32, 90, seed), 0.012, 0.2]);
  },
  /** Daf, fingers at the edge: bright skin and rings. */
  dafEdge: (seed) => {
    const r = seeded(`dafEdge${seed}`);
    const body = strike(skin(215, 0.16, 0.84, r.gauss), { contactMs: 0.7, noise: 0.5, noiseHz: 2200, seed });
    return layers([body, 0, 0.5], [rings(0.24, 120, seed), 0.004, 0.36]);
  },
  /** Daf shaken: only the rings. */
  shake: (seed) => shape(rings(0.16, 70, seed), points([0, 0.2], [0.05, 1], [0.16, 0])),

  kick: () => {
    const body = tone(0.34, (t) => 52 + 60 * Math.exp(-t / 0.04) + 190 * Math.exp(-t / 0.008));
    const low = saturate(
      shape(body, (t) => Math.min(1, t / 0.001) * Math.exp(-((t / 0.12) ** 2))),
      1.7,
    );
    const beater = shape(filter(noise(0.02, 'kick'), 'bp', 3000, 0.8), pluck(0.018, 0.0003));
    const knock = strike(
      [
        [205, 0.1, 0.6],
        [430, 0.07, 0.5],
        [870, 0.04, 0.35],
      ],
      { contactMs: 0.8 },
    );
    return layers([low], [beater, 0, 1.6], [knock, 0, 2.2]);
  },
  clap: (seed) => {
    const out = silence(0.32);
    const r = seeded(`clap${seed}`);
    for (const [at, level] of [
      [0, 0.6],
      [0.011, 0.7],
      [0.021, 0.65],
      [0.031, 1],
    ] as const) {
      const burst = shape(noise(0.05, r()), pluck(at > 0.03 ? 0.05 : 0.014, 0.0004));
      mixInto(out, burst, at, level);
    }
    mixInto(out, shape(noise(0.26, r()), pluck(0.26, 0.004)), 0.034, 0.25);
    return filter(filter(out, 'bp', 1500, 0.7), 'high', 5000, 0.7, 4);
  },
  hat: (seed) => metal(0.06, 0.045, seed),
  openHat: (seed) => metal(0.26, 0.24, seed),
};

/** Many small iron rings hitting a wooden frame: short metallic grains, thinning out. */
function rings(seconds: number, count: number, seed: number): Wave {
  const r = seeded(`rings${seed}`);
  const out = silence(seconds + 0.05);
  for (let k = 0; k < count; k++) {
    const at = seconds * r() ** 1.9;
    const hz = r.range(3200, 9500);
    const grain = strike(
      [
        [hz, 0.035, 1],
        [hz * 1.47, 0.02, 0.6],
      ],
      { contactMs: 0.05, seconds: 0.03 },
    );
    mixInto(out, grain, at, r.range(0.1, 0.5) * (1 - at / seconds) ** 1.2);
  }
  return out;
}

function metal(seconds: number, t60: number, seed: number): Wave {
  const hz = [3170, 4213, 5417, 6713, 8279, 9817].map((f) => f * (1 + 0.004 * (seed % 3)));
  const clang = generate(
    seconds,
    (t) => hz.reduce((s, f) => s + Math.sign(Math.sin(2 * Math.PI * f * t)), 0) / 6,
  );
  const mix = layers([clang, 0, 0.5], [noise(seconds, `hat${seed}`), 0, 0.7]);
  return shape(
    filter(
      sweep(mix, 'hp', () => 7000),
      'lp',
      13500,
    ),
    pluck(t60, 0.0006),
  );
}
