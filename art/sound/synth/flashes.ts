/** The disco's lights flash when the music's energy rises. Keeps that from happening between the kicks. */
import { fft } from './room.ts';
import { clamp, fromDb, rms, sampleRate, type Wave } from './wave.ts';

const size = 512;
/** A frame of the game at 60 Hz, and a third of it: the game may read the music at any moment. */
export const frame = sampleRate / 60;
const step = frame / 3;

const blackman = Float64Array.from({ length: size }, (_, i) => {
  const u = (2 * Math.PI * i) / size;
  return 0.42 - 0.5 * Math.cos(u) + 0.08 * Math.cos(2 * u);
});

/** The client's reading of the music at this sample. `smooth` holds the spectrum of the reading before. */
export function energyAt(sound: Wave, at: number, smooth: Float64Array): number {
  const re = new Float64Array(size),
    im = new Float64Array(size);
  for (let i = 0; i < size; i++) re[i] = (sound[at + i] ?? 0) * blackman[i]!;
  fft(re, im);
  let broad = 0;
  for (let k = 0; k < 48; k++) {
    smooth[k] = 0.18 * smooth[k]! + (0.82 * Math.hypot(re[k]!, im[k]!)) / size;
    broad += clamp((20 * Math.log10(smooth[k]! + 1e-12) + 100) / 70, 0, 1) / 48;
  }
  // Phones play at 44.1 or 48 kHz, so the same number of samples can be shorter.
  const loudness = Math.max(
    rms(sound.subarray(at, at + size)),
    rms(sound.subarray(at + size - 470, at + size)),
  );
  return clamp(0.65 * broad + 2.4 * loudness, 0, 1);
}

/** Seconds from a kick in which the energy may rise as it likes. */
const kickSeconds = 0.03;
/** By how much it may rise in a frame between the kicks. */
const mostRise = 0.018;

/** Lets notes between the kicks swell within a few hundredths of a second instead of striking at once. */
export function swellBetweenKicks(sides: Wave[], kicks: readonly number[]): Wave[] {
  const length = sides[0]!.length,
    count = Math.ceil(length / step);
  const isFree = new Uint8Array(count);
  for (const kick of kicks) {
    const from = Math.floor((kick * sampleRate - size) / step),
      to = Math.ceil(((kick + kickSeconds) * sampleRate) / step);
    for (let i = from; i <= to; i++) isFree[(i + count) % count] = 1;
  }
  const gainDb = new Float64Array(count);
  let out = sides;
  for (let round = 0; round < 12; round++) {
    const mono = out[0]!.map((v, i) => (v + out.at(-1)![i]!) / 2);
    let allowed = [1, 1, 1, 1];
    for (let i = 0; i < count; i++) {
      const at = Math.round(i * step),
        energy = energyAt(mono, at, new Float64Array(48));
      const most = isFree[i] ? 1 : Math.min(...allowed) + mostRise;
      const excess = energy - most;
      // A decibel changes the spectrum's part by 0.65 / 70, and the other one by its eighth.
      if (excess > 0) gainDb[i]! -= excess / (0.65 / 70 + 0.27 * rms(mono.subarray(at, at + size)));
      allowed = [...allowed.slice(1), Math.min(energy, most)];
    }
    out = sides.map((side) =>
      side.map((v, n) => {
        const place = (n - size / 2) / step,
          i = Math.floor(place);
        const before = gainDb[(i + count) % count]!,
          after = gainDb[(i + 1 + count) % count]!;
        return v * fromDb(before + (after - before) * (place - i));
      }),
    );
  }
  return out;
}
