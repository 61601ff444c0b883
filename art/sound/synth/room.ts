import { filter, sweep } from './filter.ts';
import { seeded } from './random.ts';
import { layers, mixInto, noise, pluck, samples, shape, silence, type Wave } from './wave.ts';

export function fft(re: Float64Array, im: Float64Array): void {
  const n = re.length;
  for (let i = 1, j = 0; i < n; i++) {
    let bit = n >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i < j) {
      [re[i], re[j]] = [re[j]!, re[i]!];
      [im[i], im[j]] = [im[j]!, im[i]!];
    }
  }
  for (let len = 2; len <= n; len <<= 1) {
    const half = len >> 1;
    const cos = new Float64Array(half),
      sin = new Float64Array(half);
    for (let k = 0; k < half; k++) {
      cos[k] = Math.cos((2 * Math.PI * k) / len);
      sin[k] = -Math.sin((2 * Math.PI * k) / len);
    }
    for (let i = 0; i < n; i += len)
      for (let k = 0; k < half; k++) {
        const a = i + k,
          b = a + half;
        const xr = re[b]! * cos[k]! - im[b]! * sin[k]!,
          xi = re[b]! * sin[k]! + im[b]! * cos[k]!;
        re[b] = re[a]! - xr;
        im[b] = im[a]! - xi;
        re[a]! += xr;
        im[a]! += xi;
      }
  }
}

/** Block convolution; the result is longer by the length of the response. */
export function convolve(buf: Wave, response: Wave): Wave {
  const out = new Float32Array(buf.length + response.length);
  let n = 2048;
  while (n < response.length * 2) n <<= 1;
  const step = n - response.length;
  const hr = new Float64Array(n),
    hi = new Float64Array(n);
  hr.set(response);
  fft(hr, hi);
  for (let at = 0; at < buf.length; at += step) {
    const re = new Float64Array(n),
      im = new Float64Array(n);
    re.set(buf.subarray(at, at + step));
    fft(re, im);
    for (let k = 0; k < n; k++) {
      const r = re[k]! * hr[k]! - im[k]! * hi[k]!;
      // Complex conjugate, so that a second forward transform inverts the first.
      im[k] = -(re[k]! * hi[k]! + im[k]! * hr[k]!);
      re[k] = r;
    }
    fft(re, im);
    const end = Math.min(n, out.length - at);
    for (let k = 0; k < end; k++) out[at + k]! += re[k]! / n;
  }
  return out;
}

export type Room = { seconds: number; bright?: number; pre?: number; early?: number };

export const rooms = {
  /** A wooden table top in a furnished room: hardly audible as reverb. */
  table: { seconds: 0.22, bright: 5000, pre: 0.003, early: 0.8 },
  room: { seconds: 0.55, bright: 5000, pre: 0.008, early: 0.6 },
  hall: { seconds: 1.7, bright: 4200, pre: 0.022, early: 0.35 },
  stadium: { seconds: 2.4, bright: 3200, pre: 0.045, early: 0.5 },
} satisfies Record<string, Room>;

/** Synthetic room response with unit energy: a few early reflections, then a darkening tail. */
export function roomResponse(room: Room, seed: string | number): Wave {
  const { seconds, bright = 5000, pre = 0.01, early = 0.5 } = room;
  const r = seeded(seed);
  let tail = noise(seconds, `${seed}tail`);
  tail = sweep(tail, 'lp', (t) => bright * 0.1 ** ((0.9 * t) / seconds) + 300);
  tail = shape(filter(tail, 'hp', 140), pluck(seconds, Math.min(0.02, pre + 0.002)));
  const out = silence(seconds + pre);
  mixInto(out, tail, pre);
  const energy = (b: Wave) => Math.sqrt(b.reduce((s, v) => s + v * v, 0));
  const e = energy(out);
  for (let i = 0; i < out.length; i++) out[i]! /= e;
  for (let k = 0; k < 7; k++) {
    const at = pre * 0.4 + pre * (0.4 + k * 0.7) * r.range(0.8, 1.2);
    const i = samples(at);
    if (i < out.length) out[i]! += early * 0.42 * r.pick([-1, 1]) * 0.78 ** k;
  }
  const total = energy(out);
  return out.map((v) => v / total);
}

const responses = new Map<string, Wave>();

/** Adds reverb; `wet` is its gain beside the dry sound. */
export function inRoom(buf: Wave, room: Room, wet: number, seed = 'room'): Wave {
  const key = JSON.stringify([room, seed]);
  const response = responses.get(key) ?? roomResponse(room, seed);
  responses.set(key, response);
  return layers([buf], [convolve(buf, response), 0, wet]);
}
