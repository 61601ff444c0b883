import { filter } from './filter.ts';
import { mixInto, noise, pluck, sampleRate, samples, shape, silence, type Wave } from './wave.ts';

/** [frequency in Hz, seconds to fall by 60 dB, gain] */
export type Mode = [hz: number, t60: number, gain: number];

/**
 * A struck body: a short contact pulse (longer contact = softer mallet) excites a bank of damped modes. A little
 * contact noise makes it sound like an object instead of a beep.
 */
export function strike(
  modes: readonly Mode[],
  o: { contactMs?: number; noise?: number; noiseHz?: number; seconds?: number; seed?: string | number } = {},
): Wave {
  const contact = (o.contactMs ?? 0.6) / 1000;
  const seconds = o.seconds ?? Math.max(...modes.map((m) => m[1])) * 1.1 + 0.01;
  const out = silence(seconds);
  const pulse = samples(contact);
  for (const [hz, t60, amount] of modes) {
    // How much a half-sine pulse of this length excites the mode.
    const x = hz * contact;
    const excite =
      Math.abs(4 * x * x - 1) < 1e-3 ? Math.PI / 4 : Math.abs(Math.cos(Math.PI * x) / (1 - 4 * x * x));
    const a = amount * Math.max(excite, 0.02);
    const decay = 10 ** (-3 / (t60 * sampleRate));
    const w = (2 * Math.PI * hz) / sampleRate;
    let level = a;
    for (let i = 0; i < out.length && level > 1e-6; i++) {
      const rise = i < pulse ? 0.5 - 0.5 * Math.cos((Math.PI * i) / pulse) : 1;
      out[i]! += Math.sin(w * i) * level * rise;
      level *= decay;
    }
  }
  if (o.noise) {
    const n = filter(noise(contact * 8 + 0.004, o.seed ?? 1), 'bp', o.noiseHz ?? 2500, 0.6);
    mixInto(out, shape(n, pluck(contact * 5 + 0.003, 0.0003)), 0, o.noise * 2);
  }
  return out;
}
