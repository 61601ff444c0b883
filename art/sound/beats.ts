/**
 * Shows how the dance floor's lights react to a track:
 *   npx tsx beats.ts file bpm
 * Computes energy, bass and hit like the client (512 samples, 60 times a second).
 */
import { decode } from './check.ts';
import { fft } from './synth/room.ts';
import { clamp, rms } from './synth/wave.ts';

const [file, bpm] = [process.argv[2]!, Number(process.argv[3] ?? 120)];
const [left, right] = decode(file) as [Float32Array, Float32Array];
const sound = left.map((v, i) => (v + right[i]!) / 2);
const size = 512,
  smooth = new Float64Array(size / 2),
  hits: number[] = [],
  energies: number[] = [];
let average = 0.08,
  previous = 0,
  hit = 0;
for (let at = 0; at + size < sound.length; at += 735) {
  const re = new Float64Array(size),
    im = new Float64Array(size);
  for (let i = 0; i < size; i++) {
    const u = (2 * Math.PI * i) / size;
    re[i] = sound[at + i]! * (0.42 - 0.5 * Math.cos(u) + 0.08 * Math.cos(2 * u));
  }
  fft(re, im);
  let broad = 0;
  for (let k = 0; k < 48; k++) {
    smooth[k] = 0.18 * smooth[k]! + (0.82 * Math.hypot(re[k]!, im[k]!)) / size;
    broad += clamp((20 * Math.log10(smooth[k]! + 1e-12) + 100) / 70, 0, 1) / 48;
  }
  const energy = clamp(0.65 * broad + 2.4 * rms(sound.subarray(at, at + size)), 0, 1);
  average = 0.92 * average + 0.08 * energy;
  const onset = clamp(
    3.8 * Math.max(0, energy - 1.05 * average) + 6.5 * Math.max(0, energy - previous),
    0,
    1,
  );
  previous = energy;
  hit = onset > hit ? Math.min(1, 0.25 * hit + 0.95 * onset) : hit * 0.72;
  hits.push(hit);
  energies.push(energy);
}
const beat = 3600 / bpm;
const mean = (offset: number) => {
  const list: number[] = [];
  for (let i = offset * beat; i + 5 < hits.length; i += beat)
    list.push(Math.max(...hits.slice(Math.round(i), Math.round(i) + 5)));
  return (list.reduce((s, v) => s + v, 0) / list.length).toFixed(2);
};
console.log(
  `RMS ${rms(sound).toFixed(3)} (0.12 to 0.18 wanted), energy full ${((100 * energies.filter((e) => e > 0.99).length) / energies.length).toFixed(0)} % of the time (below 10 wanted)`,
);
console.log(
  `hit on the beat ${mean(0)}, a quarter later ${mean(0.25)}, between ${mean(0.5)}, before the next ${mean(0.75)}`,
);
