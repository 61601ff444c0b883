/**
 * Shows how the dance floor's lights react to a track:
 *   npx tsx beats.ts file bpm
 * Computes energy, bass and hit like the client (512 samples, 60 times a second).
 */
import { decode } from './measure.ts';
import { energyAt, frame } from './synth/flashes.ts';
import { clamp, rms } from './synth/wave.ts';

const [file, bpm] = [process.argv[2]!, Number(process.argv[3] ?? 120)];
const [left, right] = decode(file) as [Float32Array, Float32Array];
const sound = left.map((v, i) => (v + right[i]!) / 2);
const smooth = new Float64Array(48),
  hits: number[] = [],
  energies: number[] = [];
let average = 0.08,
  previous = 0,
  hit = 0;
for (let at = 0; at + 512 < sound.length; at += frame) {
  const energy = energyAt(sound, at, smooth);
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
  `RMS ${rms(sound).toFixed(3)} (0.1 to 0.18 wanted), energy full ${((100 * energies.filter((e) => e > 0.99).length) / energies.length).toFixed(0)} % of the time (below 10 wanted)`,
);
console.log(
  `hit on the beat ${mean(0)}, a quarter later ${mean(0.25)}, between ${mean(0.5)}, before the next ${mean(0.75)}`,
);

// A flash of the lights: the hit rises above 0.6 after it had faded.
const flashes: number[] = [];
let isLit = false;
for (const [i, level] of hits.entries()) {
  if (level > 0.6 && !isLit) flashes.push(i);
  isLit = level > (isLit ? 0.3 : 0.6);
}
const lateness = flashes.map((at) => (at - Math.round(at / beat) * beat) * (1000 / 60));
const astray = flashes.filter((_, i) => Math.abs(lateness[i]!) >= 60);
const near = lateness.filter((ms) => Math.abs(ms) < 60);
console.log(
  `${flashes.length} flashes in ${Math.floor(hits.length / beat)} beats, ${astray.length} of them off the beat, the others ${Math.min(...near).toFixed(0)} to ${Math.max(...near).toFixed(0)} ms after it`,
);
if (astray.length > 0) console.log(`off: beats ${astray.map((at) => (at / beat).toFixed(2)).join(' ')}`);
