/**
 * A crowd is synthesised from many voices, each with its own vocal tract, pitch and speed. Filtered noise alone sounds
 * like rain.
 */

import { filter } from '../synth/filter.ts';
import { filterLoop } from '../synth/mix.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, rooms } from '../synth/room.ts';
import {
  clamp,
  layers,
  level,
  mixInto,
  noise,
  peak,
  pluck,
  points,
  sampleRate,
  shape,
  silence,
  type Wave,
} from '../synth/wave.ts';

/** First three formants in Hz. */
const vowels = {
  a: [760, 1250, 2500],
  e: [500, 1850, 2550],
  i: [300, 2250, 3000],
  o: [520, 880, 2450],
  u: [320, 850, 2300],
  ae: [680, 1700, 2450],
};
type Vowel = keyof typeof vowels;

type Line = {
  seconds: number;
  seed: string;
  hz: (t: number) => number;
  level: (t: number) => number;
  /** The vowel at a time; transitions are gradual. */
  vowel: (t: number) => Vowel;
  /** 0 clear, 1 hoarse. */
  rough: number;
};

export function voice(v: Line): Wave {
  const r = seeded(v.seed),
    throat = r.range(0.9, 1.16),
    out = silence(v.seconds);
  const f = [500, 1500, 2500, 3700],
    zero = () => [0, 0, 0, 0],
    y1 = zero(),
    y2 = zero(),
    c1 = zero(),
    c2 = zero(),
    g = zero();
  // Shouting closes the vocal folds harder, which raises the upper formants.
  const amounts = [1, 0.9 + 0.9 * v.rough, 0.6 + 1.1 * v.rough, 0.5 + v.rough];
  let phase = r(),
    wobble = 0,
    hz = 0,
    level = 0,
    last = 0;
  for (let i = 0; i < out.length; i++) {
    if ((i & 63) === 0) {
      const t = i / sampleRate,
        goal = [...vowels[v.vowel(t)], 3700];
      wobble += 0.05 * (r.gauss() - wobble * 0.6);
      hz = v.hz(t) * (1 + 0.06 * wobble * (0.4 + v.rough));
      level = v.level(t);
      for (let k = 0; k < 4; k++) {
        f[k]! += (goal[k]! * throat - f[k]!) * 0.05;
        const radius = Math.exp((-Math.PI * (70 + 50 * k + 60 * v.rough)) / sampleRate);
        c1[k] = 2 * radius * Math.cos((2 * Math.PI * f[k]!) / sampleRate);
        c2[k] = -radius * radius;
        g[k] = (1 - radius) * amounts[k]! * 2;
      }
    }
    phase += hz / sampleRate;
    if (phase >= 1) phase -= 1 + v.rough * 0.06 * (r() - 0.5);
    // Opening and sharp closing of the vocal folds, with breath.
    const fold = phase < 0.6 ? Math.sin((Math.PI * phase) / 0.6) * phase * 1.6 : 0;
    const source = (fold - last) * 6 + (r() - 0.5) * (0.12 + 0.9 * v.rough) * (0.35 + fold);
    last = fold;
    let sum = 0;
    for (let k = 0; k < 4; k++) {
      const y = g[k]! * source + c1[k]! * y1[k]! + c2[k]! * y2[k]!;
      y2[k] = y1[k]!;
      y1[k] = y;
      sum += k % 2 ? -y : y;
    }
    out[i] = sum * level;
  }
  return out;
}

/** A person chatting: phrases of syllables with pauses. */
export function talker(seconds: number, seed: string): Wave {
  const r = seeded(seed),
    low = r() < 0.62 ? r.range(95, 155) : r.range(170, 250);
  const plan: { at: number; length: number; vowel: Vowel; pitch: number; loud: number }[] = [];
  for (let at = -r.range(0, 2); at < seconds; ) {
    const count = Math.round(r.range(4, 14));
    for (let k = 0; k < count; k++) {
      const length = r.range(0.11, 0.24);
      plan.push({
        at,
        length,
        vowel: r.pick(['a', 'e', 'i', 'o', 'u', 'ae', 'a', 'e'] as const),
        pitch: 1.22 - (0.35 * k) / count + 0.09 * r.gauss(),
        loud: r.range(0.5, 1),
      });
      at += length;
    }
    at += r.range(0.2, 1.3);
  }
  let k = 0;
  const now = (t: number) => {
    while (k < plan.length - 1 && t >= plan[k + 1]!.at) k++;
    return plan[k]!;
  };
  const line = voice({
    seconds,
    seed,
    rough: r.range(0.05, 0.3),
    hz: (t) => low * now(t).pitch,
    vowel: (t) => now(t).vowel,
    level: (t) => {
      const s = now(t),
        u = (t - s.at) / s.length;
      return u < 0 || u > 1 ? 0 : s.loud * Math.sin(Math.PI * clamp(u, 0, 1)) ** 0.7;
    },
  });
  const top = peak(line);
  for (const s of plan) if (r() < 0.3) mixInto(line, r.pick(hisses), s.at - 0.05, 0.14 * s.loud * top);
  return line;
}

/** Sibilants: without them the voices sound muffled. */
const hisses = [4300, 5200, 6100, 2900].map((hz) =>
  shape(filter(noise(0.09, `s${hz}`), 'bp', hz, 1.6), points([0, 0], [0.03, 1], [0.06, 0.8], [0.09, 0])),
);

/** Short calls such as "hey" and "ole": one vowel a syllable. */
const calls: readonly Vowel[][] = [
  ['e', 'i'],
  ['o', 'e'],
  ['a'],
  ['o', 'a'],
  ['ae', 'o', 'a'],
  ['a', 'i', 'a'],
];

/** One person calls across the stand; the last syllable is the longest and loudest. */
function call(seed: string): Wave {
  const r = seeded(seed),
    word = r.pick(calls),
    base = r() < 0.7 ? r.range(190, 270) : r.range(330, 430);
  const syllables: { vowel: Vowel; from: number; to: number }[] = [];
  let end = 0.02;
  for (const [k, vowel] of word.entries()) {
    const length = k === word.length - 1 ? r.range(0.28, 0.6) : r.range(0.13, 0.2);
    syllables.push({ vowel, from: end, to: end + length });
    end += length + 0.03;
  }
  const at = (t: number) => syllables.findIndex((s) => t < s.to + 0.03);
  const now = (t: number) => syllables[at(t)] ?? syllables.at(-1)!;
  const line = voice({
    seconds: end,
    seed,
    rough: r.range(0.35, 0.6),
    vowel: (t) => now(t).vowel,
    hz: (t) => {
      const { from, to } = now(t),
        u = clamp((t - from) / (to - from), 0, 1);
      return base * (1 + 0.12 * at(t)) * (0.92 + 0.2 * Math.sin(Math.PI * u ** 0.6) - 0.16 * u);
    },
    level: (t) => {
      const { from, to } = now(t);
      return t < from || t > to ? 0 : Math.min(1, (t - from) / 0.02, (to - t) / 0.1);
    },
  });
  for (const { from } of syllables) mixInto(line, r.pick(hisses), from - 0.03, 0.1 * peak(line));
  return shape(line, () => 1 / peak(line));
}

/** One person's hands. */
function handClap(hz: number, seed: string): Wave {
  const palms = shape(filter(noise(0.07, seed), 'bp', hz, 1.3), pluck(0.05, 0.0004));
  return level(layers([palms], [shape(noise(0.004, seed), pluck(0.004, 0.0002)), 0, 0.12]));
}

type Neighbours = {
  /** When the first and the last of them begin. */
  from: number;
  to: number;
  calls: number;
  clapping: number;
};

/** People who sit so near that each is heard by himself. The loudest peaks near 1. */
export function neighbours(seed: string, seconds: number, { from, to, calls, clapping }: Neighbours): Wave {
  const out = silence(seconds),
    r = seeded(`near ${seed}`);
  // Spread evenly, each a little off his place, so that no part stays without them.
  const start = (k: number, count: number) => from + ((to - from) * (k + r())) / count;
  for (let k = 0; k < calls; k++) mixInto(out, call(`${seed}${k}`), start(k, calls), r.range(0.35, 1));
  for (let k = 0; k < clapping; k++) {
    const pace = r.range(0.19, 0.3),
      loud = r.range(0.6, 1.4),
      count = Math.round(r.range(4, 10)),
      hands = handClap(r.range(950, 2100), `${seed}${k}`);
    const first = start(k, clapping);
    for (let n = 0; n < count; n++)
      mixInto(out, hands, first + n * pace + 0.008 * r.gauss(), loud * r.range(0.7, 1));
  }
  return out;
}

export function murmur(seconds: number): Wave {
  // Longer than the loop; the excess is crossfaded with the start, so that speech continues across the join.
  const over = 1.5,
    all = silence(seconds + over),
    r = seeded('murmur');
  for (let k = 0; k < 90; k++) {
    const near = r() ** 2.2;
    mixInto(all, filter(talker(seconds + over, `talk${k}`), 'lp', 2800 + 5000 * near), 0, 0.25 + 0.75 * near);
  }
  const wide = level(inRoom(filter(all, 'high', 1000, 0.6, 12), rooms.stadium, 0.7).slice(0, all.length));
  const n = Math.round(seconds * sampleRate),
    m = all.length - n,
    out = wide.slice(0, n);
  // Equal-power crossfade, as the two sections are uncorrelated.
  for (let i = 0; i < m; i++) {
    const u = (Math.PI / 2) * (i / m);
    out[i] = wide[i]! * Math.sin(u) + wide[n + i]! * Math.cos(u);
  }
  // Whoever is still heard at the end goes on at the start.
  const near = inRoom(
    neighbours('murmur', seconds + 3, { from: 0, to: seconds, calls: 13, clapping: 9 }),
    rooms.stadium,
    0.4,
  );
  for (const [i, v] of near.entries()) out[i % n]! += 0.6 * v;
  const clean = filterLoop(out, [['hp', 120, 0.7]]);
  // So quiet that a light touch of the ball is heard over it.
  return level(clean, 0.15);
}

type Shout = {
  count: number;
  seconds: number;
  vowels: readonly Vowel[];
  late: number;
  pitch: (u: number) => number;
  level: (u: number) => number;
  rough: number;
  base: number;
  /** Everybody sings the note in his own octave instead of shouting at his own pitch. */
  tuned?: boolean;
  /** All voices last until the end. */
  together?: boolean;
};

/** Many voices on one long call; u runs from 0 to 1 over each call. */
export function shout(seed: string, s: Shout): Wave {
  const out = silence(s.seconds),
    r = seeded(seed);
  for (let k = 0; k < s.count; k++) {
    const at = s.late * r() ** 1.6,
      length = (s.seconds - at) * (s.together ? 1 : r.range(0.65, 1)),
      spread = s.tuned
        ? r.pick([0.5, 1, 1, 1, 2]) * (1 + 0.018 * r.gauss())
        : r.pick([0.75, 1, 1, 1.5, 1.9]) * r.range(0.84, 1.2),
      base = s.base * spread;
    const v = r.pick(s.vowels),
      near = r() ** 2;
    const line = voice({
      seconds: length,
      seed: `${seed}${k}`,
      rough: clamp(s.rough + 0.25 * r.gauss(), 0.1, 1),
      hz: (t) => base * s.pitch(t / length),
      vowel: () => v,
      level: (t) => s.level(t / length),
    });
    mixInto(out, filter(line, 'lp', 3200 + 5000 * near), at, 0.35 + 0.65 * near);
  }
  return out;
}
