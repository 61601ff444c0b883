/** Levels, spectrum and joins of a sound. */
import { execFileSync } from 'node:child_process';
import { filter } from './synth/filter.ts';
import { burst, lufs } from './synth/loudness.ts';
import { fft } from './synth/room.ts';
import { readWav } from './synth/wav.ts';
import { peak, rms, sampleRate, toDb, type Wave } from './synth/wave.ts';

export function decode(file: string): Wave[] {
  // Keeps the number of channels: ffmpeg lowers the level by 3 dB when it converts mono to stereo.
  return readWav(
    execFileSync(
      'ffmpeg',
      ['-v', 'error', '-i', file, '-f', 'wav', '-c:a', 'pcm_f32le', '-ar', String(sampleRate), '-'],
      { maxBuffer: 1 << 30 },
    ),
  );
}

export const mono = (c: Wave[]) => (c[1] ? c[0]!.map((v, i) => (v + c[1]![i]!) / 2) : c[0]!);

/** Power spectrum of a section, by frequency. */
export function spectrum(b: Wave, start: number, size: number): Float64Array {
  const re = new Float64Array(size),
    im = new Float64Array(size),
    out = new Float64Array(size / 2);
  for (let i = 0; i < size; i++)
    re[i] = (b[start + i] ?? 0) * (0.5 - 0.5 * Math.cos((2 * Math.PI * i) / size));
  fft(re, im);
  for (let k = 0; k < size / 2; k++) out[k] = re[k]! ** 2 + im[k]! ** 2;
  return out;
}

function centroid(b: Wave): number {
  let sum = 0,
    weighted = 0;
  for (let at = 0; at < b.length; at += 512)
    spectrum(b, at - 256, 1024).forEach((p, k) => {
      sum += p;
      weighted += (p * k * sampleRate) / 1024;
    });
  return weighted / (sum + 1e-12);
}

/** Envelope in steps of 1 ms. */
function envelope(b: Wave): number[] {
  const step = Math.round(sampleRate / 1000),
    out: number[] = [];
  for (let at = 0; at < b.length; at += step) out.push(rms(b.subarray(at, at + step * 3)));
  return out;
}

/** A phone's speaker plays almost nothing below this frequency. */
const phoneHz = 500;

/** What a phone's speaker leaves of the loudness, in dB. */
export function leftOnPhone(channels: Wave[]): number {
  const high = channels.map((channel) => filter(filter(channel, 'hp', phoneHz), 'hp', phoneHz));
  return lufs(high) - lufs(channels);
}

export function measure(channels: Wave[]) {
  const b = mono(channels),
    top = peak(b),
    env = envelope(b);
  const loudest = Math.max(...env),
    at = env.indexOf(loudest);
  const first = b.findIndex((v) => Math.abs(v) > top * 0.03);
  const rise = env.findIndex((v) => v > loudest * 0.7);
  let fall = env.length - 1;
  while (fall > at && env[fall]! < loudest * 0.1) fall--;
  return {
    seconds: b.length / sampleRate,
    peak: toDb(Math.max(...channels.map(peak))),
    lufs: b.length > sampleRate * 4 ? lufs(channels) : burst(b),
    silence: (first / sampleRate) * 1000,
    attack: Math.max(0, rise - (first / sampleRate) * 1000),
    ring: (fall - at) / 1000,
    centroid: centroid(b),
    phone: leftOnPhone(channels),
    dc: b.reduce((s, v) => s + v, 0) / b.length,
  };
}

/** Seconds that are 20 dB quieter than the whole: at the join, and at most between two notes elsewhere. */
function pauses(b: Wave): { pause: number; longestRest: number } {
  const step = sampleRate / 100,
    quiet = rms(b) / 10;
  const isQuiet = Array.from(
    { length: Math.floor(b.length / step) },
    (_, i) => rms(b.subarray(i * step, (i + 1) * step)) < quiet,
  );
  const first = isQuiet.indexOf(false),
    last = isQuiet.lastIndexOf(false);
  let rest = 0,
    longest = 0;
  for (const isRest of isQuiet.slice(first, last)) {
    rest = isRest ? rest + 1 : 0;
    longest = Math.max(longest, rest);
  }
  return { pause: (first + isQuiet.length - 1 - last) / 100, longestRest: longest / 100 };
}

/** How much the join of a loop differs from its surroundings. */
export function seam(channels: Wave[]) {
  const b = mono(channels),
    n = b.length;
  const ring = (i: number) => b[(i + n) % n]!;
  const jump = Math.abs(ring(0) - ring(-1));
  let usual = 0;
  for (let i = -2000; i < 2000; i++) usual = Math.max(usual, Math.abs(ring(i) - ring(i - 1)));
  const around = Float32Array.from({ length: 4096 }, (_, i) => ring(i - 2048));
  const high = (s: Float64Array) => s.subarray(743).reduce((x, v) => x + v, 0);
  // Energy above 8 kHz at the join compared with just before it: a click is broadband.
  const before = Float32Array.from({ length: 4096 }, (_, i) => ring(i - 8192));
  return {
    jump,
    usual,
    ...pauses(b),
    click:
      10 * Math.log10((high(spectrum(around, 0, 4096)) + 1e-9) / (high(spectrum(before, 0, 4096)) + 1e-9)),
    end: toDb(rms(b.subarray(n - 2205))),
    start: toDb(rms(b.subarray(0, 2205))),
  };
}
