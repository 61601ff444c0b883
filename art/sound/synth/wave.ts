import { seeded } from './random.ts';

export const sampleRate = 44100;
export type Wave = Float32Array;

export const samples = (seconds: number) => Math.max(1, Math.round(seconds * sampleRate));
export const silence = (seconds: number): Wave => new Float32Array(samples(seconds));
export const fromDb = (value: number) => 10 ** (value / 20);
export const toDb = (gain: number) => 20 * Math.log10(Math.max(1e-9, gain));
export const clamp = (v: number, lo: number, hi: number) => Math.min(hi, Math.max(lo, v));
const lerp = (a: number, b: number, u: number) => a + (b - a) * u;

export function noise(seconds: number, seed: string | number): Wave {
  const r = seeded(seed);
  const out = silence(seconds);
  for (let i = 0; i < out.length; i++) out[i] = r() * 2 - 1;
  return out;
}

/** Calls f(time in seconds, index) for every sample. */
export function generate(seconds: number, f: (t: number, i: number) => number): Wave {
  const out = silence(seconds);
  for (let i = 0; i < out.length; i++) out[i] = f(i / sampleRate, i);
  return out;
}

/** Tone whose frequency follows hz(t); shape gets the phase in turns (0..1). */
export function tone(
  seconds: number,
  hz: (t: number) => number,
  shape: (turn: number) => number = (u) => Math.sin(2 * Math.PI * u),
): Wave {
  let phase = 0;
  return generate(seconds, (t) => {
    const v = shape(phase);
    phase = (phase + hz(t) / sampleRate) % 1;
    return v;
  });
}

/** Multiplies by an envelope given as a function of time. */
export function shape(buf: Wave, envelope: (t: number) => number): Wave {
  const out = new Float32Array(buf.length);
  for (let i = 0; i < buf.length; i++) out[i] = buf[i]! * envelope(i / sampleRate);
  return out;
}

/** Quick rise, then exponential fall by 60 dB in t60 seconds. */
export const pluck =
  (t60: number, attack = 0.0005) =>
  (t: number) =>
    Math.min(1, t / attack) * 10 ** ((-3 * Math.max(0, t - attack)) / t60);

/** Straight lines through [time, value] points. */
export const points =
  (...list: [number, number][]) =>
  (t: number) => {
    if (t <= list[0]![0]) return list[0]![1];
    for (let k = 1; k < list.length; k++) {
      const [t1, v1] = list[k]!;
      const [t0, v0] = list[k - 1]!;
      if (t <= t1) return lerp(v0, v1, (t - t0) / (t1 - t0));
    }
    return list.at(-1)![1];
  };

export function gain(buf: Wave, amount: number): Wave {
  return buf.map((v) => v * amount);
}

export function mixInto(target: Wave, source: Wave, atSeconds = 0, amount = 1): void {
  const start = Math.round(atSeconds * sampleRate);
  const end = Math.min(target.length, start + source.length);
  for (let i = Math.max(0, start); i < end; i++) target[i]! += source[i - start]! * amount;
}

/** Layers sounds: [sound, start in seconds, gain]. The result is as long as the longest. */
export function layers(...parts: [Wave, number?, number?][]): Wave {
  const length = Math.max(...parts.map(([b, at = 0]) => Math.round(at * sampleRate) + b.length));
  const out = new Float32Array(length);
  for (const [b, at = 0, amount = 1] of parts) mixInto(out, b, at, amount);
  return out;
}

/** Plays faster and higher (ratio > 1) or slower and lower. */
export function resample(buf: Wave, ratio: number): Wave {
  const out = new Float32Array(Math.floor((buf.length - 3) / ratio));
  for (let i = 0; i < out.length; i++) {
    const x = i * ratio;
    const k = Math.floor(x);
    const u = x - k;
    const a = buf[k - 1] ?? 0,
      b = buf[k]!,
      c = buf[k + 1]!,
      d = buf[k + 2]!;
    out[i] = b + 0.5 * u * (c - a + u * (2 * a - 5 * b + 4 * c - d + u * (3 * (b - c) + d - a)));
  }
  return out;
}

/** Soft saturation; drive 1 is almost clean, 6 is strong. */
export function saturate(buf: Wave, drive: number): Wave {
  const norm = 1 / Math.tanh(drive);
  return buf.map((v) => Math.tanh(v * drive) * norm);
}

export const peak = (buf: Wave) => buf.reduce((m, v) => Math.max(m, Math.abs(v)), 0);
export const rms = (buf: Wave) => Math.sqrt(buf.reduce((s, v) => s + v * v, 0) / buf.length);

/** Scales a sound so that its peak is at the given level. */
export const level = (wave: Wave, to = 1) => gain(wave, to / peak(wave));
