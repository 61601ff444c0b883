import { filter } from './filter.ts';
import { burst } from './loudness.ts';
import { fromDb, gain, peak, sampleRate, samples, saturate, type Wave } from './wave.ts';

/** Loudest 100 ms of an ordinary effect, in dB; a steady tone at full peak would be much louder than the knocks. */
const ceiling = -14;

/**
 * Prepares an effect for its file: removes rumble, cuts what is quieter than -30 dB before the attack, fades the end,
 * and sets the level: peak at -3 dB, or lower if the sound would be louder than the others. `press` compresses the
 * first spike of thin knocks; `loud` is the number of dB by which a sound may exceed the others.
 */
export function finish(
  buf: Wave,
  o: { seconds?: number; peakDb?: number; fade?: number; press?: number; loud?: number } = {},
): Wave {
  let out = filter(buf, 'hp', 35);
  if (o.press) out = saturate(gain(out, 1 / peak(out)), o.press);
  const threshold = peak(out) * fromDb(-30);
  let start = 0;
  while (start < out.length && Math.abs(out[start]!) < threshold) start++;
  start = Math.max(0, start - 8);
  let end = out.length;
  if (o.seconds) end = Math.min(end, start + samples(o.seconds));
  else while (end > start + 64 && Math.abs(out[end - 1]!) < threshold * 0.03) end--;
  out = out.slice(start, end);
  const fade = Math.min(out.length, samples(o.fade ?? Math.min(0.25, (out.length / sampleRate) * 0.3)));
  for (let i = 0; i < fade; i++) out[out.length - 1 - i]! *= Math.sin((Math.PI / 2) * (i / fade)) ** 2;
  for (let i = 0; i < 8; i++) out[i]! *= i / 8;
  out = gain(out, fromDb(o.peakDb ?? -3) / peak(out));
  return gain(out, fromDb(Math.min(0, ceiling + (o.loud ?? 0) - burst(out))));
}
