/** Loudness by ITU-R BS.1770, and the levels for mastering. */

import { filter } from './filter.ts';
import { fromDb, sampleRate, type Wave } from './wave.ts';

/** K-weighting: the ear's sensitivity by frequency. */
function kWeighted(channel: Wave): Wave {
  return filter(filter(channel, 'high', 1681.97, 0.7072, 3.99984), 'hp', 38.135, 0.5003);
}

/** Integrated loudness in LUFS, with both gates. */
export function lufs(channels: Wave[]): number {
  const weighted = channels.map(kWeighted);
  const block = Math.round(0.4 * sampleRate),
    hop = Math.round(0.1 * sampleRate);
  const powers: number[] = [];
  const length = weighted[0]!.length;
  for (let at = 0; at === 0 || at + block <= length; at += hop) {
    let sum = 0;
    const end = Math.min(length, at + block);
    for (const c of weighted) for (let i = at; i < end; i++) sum += c[i]! * c[i]!;
    powers.push(sum / (end - at));
  }
  const level = (p: number) => -0.691 + 10 * Math.log10(p + 1e-12);
  const mean = (list: number[]) => list.reduce((s, p) => s + p, 0) / Math.max(1, list.length);
  const loud = powers.filter((p) => level(p) > -70);
  return level(mean(loud.filter((p) => level(p) > level(mean(loud)) - 10)));
}

/**
 * Loudness of an effect: its loudest 100 ms, in dB like LUFS. The standard measure needs 400 ms and underestimates
 * clicks.
 */
export function burst(sound: Wave): number {
  const b = kWeighted(sound),
    span = Math.round(0.1 * sampleRate);
  let sum = 0,
    most = 0;
  for (let i = 0; i < b.length; i++) {
    sum += b[i]! ** 2 - (i >= span ? b[i - span]! ** 2 : 0);
    most = Math.max(most, sum);
  }
  return -0.691 + 10 * Math.log10(most / span + 1e-12);
}

/**
 * Peak limiter with 3 ms of look-ahead. Treats the buffer as a ring, so that a loop is limited in the same way at both
 * ends.
 */
export function limitLoop(channels: Wave[], ceilingDb: number): Wave[] {
  const ceiling = fromDb(ceilingDb),
    length = channels[0]!.length,
    ahead = Math.round(0.003 * sampleRate);
  const release = Math.exp(-1 / (0.08 * sampleRate));
  const need = new Float32Array(length);
  for (let i = 0; i < length; i++) {
    let top = 0;
    for (const c of channels) top = Math.max(top, Math.abs(c[i]!));
    need[i] = top > ceiling ? ceiling / top : 1;
  }
  const held = new Float32Array(length);
  // Sliding minimum over the look-ahead window.
  const queue = new Int32Array(length + ahead + 1);
  let head = 0,
    tail = 0;
  for (let k = 0; k < length + ahead; k++) {
    const v = need[k % length]!;
    while (tail > head && need[queue[tail - 1]! % length]! >= v) tail--;
    queue[tail++] = k;
    if (queue[head]! < k - ahead) head++;
    if (k >= ahead) held[k - ahead] = need[queue[head]! % length]!;
  }
  const gains = new Float32Array(length);
  let g = 1;
  for (let pass = 0; pass < 2; pass++)
    for (let i = 0; i < length; i++) {
      g = held[i]! < g ? held[i]! : held[i]! + (g - held[i]!) * release;
      gains[i] = g;
    }
  // A moving average turns the steps into ramps that still arrive in time.
  const smooth = new Float32Array(length);
  let sum = 0;
  for (let k = -ahead + 1; k <= 0; k++) sum += gains[(k + length) % length]!;
  for (let i = 0; i < length; i++) {
    smooth[i] = sum / ahead;
    sum += gains[(i + 1) % length]! - gains[(i - ahead + 1 + length) % length]!;
  }
  return channels.map((c) => c.map((v, i) => v * smooth[i]!));
}
