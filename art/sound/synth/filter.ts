import { clamp, sampleRate, type Wave } from './wave.ts';

export type FilterKind = 'lp' | 'hp' | 'bp' | 'peak' | 'low' | 'high';

/** Second-order filter. "low" and "high" are shelves; gainDb is for peak and shelves. */
export function filter(buf: Wave, kind: FilterKind, hz: number, q = Math.SQRT1_2, gainDb = 0): Wave {
  const w = (2 * Math.PI * Math.min(hz, sampleRate * 0.49)) / sampleRate;
  const c = Math.cos(w),
    s = Math.sin(w),
    al = s / (2 * q),
    A = 10 ** (gainDb / 40),
    r = 2 * Math.sqrt(A) * al;
  let b0 = 1,
    b1 = 0,
    b2 = 0,
    a0 = 1,
    a1 = 0,
    a2 = 0;
  if (kind === 'lp') [b0, b1, b2, a0, a1, a2] = [(1 - c) / 2, 1 - c, (1 - c) / 2, 1 + al, -2 * c, 1 - al];
  if (kind === 'hp') [b0, b1, b2, a0, a1, a2] = [(1 + c) / 2, -1 - c, (1 + c) / 2, 1 + al, -2 * c, 1 - al];
  if (kind === 'bp') [b0, b1, b2, a0, a1, a2] = [al, 0, -al, 1 + al, -2 * c, 1 - al];
  if (kind === 'peak')
    [b0, b1, b2, a0, a1, a2] = [1 + al * A, -2 * c, 1 - al * A, 1 + al / A, -2 * c, 1 - al / A];
  if (kind === 'low')
    [b0, b1, b2, a0, a1, a2] = [
      A * (A + 1 - (A - 1) * c + r),
      2 * A * (A - 1 - (A + 1) * c),
      A * (A + 1 - (A - 1) * c - r),
      A + 1 + (A - 1) * c + r,
      -2 * (A - 1 + (A + 1) * c),
      A + 1 + (A - 1) * c - r,
    ];
  if (kind === 'high')
    [b0, b1, b2, a0, a1, a2] = [
      A * (A + 1 + (A - 1) * c + r),
      -2 * A * (A - 1 + (A + 1) * c),
      A * (A + 1 + (A - 1) * c - r),
      A + 1 - (A - 1) * c + r,
      2 * (A - 1 - (A + 1) * c),
      A + 1 - (A - 1) * c - r,
    ];
  const out = new Float32Array(buf.length);
  let x1 = 0,
    x2 = 0,
    y1 = 0,
    y2 = 0;
  for (let i = 0; i < buf.length; i++) {
    const x = buf[i]!;
    const y = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    out[i] = y;
  }
  return out;
}

/** Filter whose frequency moves with time (state variable form, safe to sweep). */
export function sweep(
  buf: Wave,
  kind: 'lp' | 'hp' | 'bp',
  hz: (t: number) => number,
  q = Math.SQRT1_2,
): Wave {
  const out = new Float32Array(buf.length);
  let s1 = 0,
    s2 = 0,
    g = 0;
  const k = 1 / q;
  for (let i = 0; i < buf.length; i++) {
    if ((i & 15) === 0)
      g = Math.tan((Math.PI * clamp(hz(i / sampleRate), 10, sampleRate * 0.45)) / sampleRate);
    const hp = (buf[i]! - (g + k) * s1 - s2) / (1 + g * (g + k));
    const bp = g * hp + s1;
    const lp = g * bp + s2;
    s1 = g * hp + bp;
    s2 = g * bp + lp;
    out[i] = kind === 'lp' ? lp : kind === 'hp' ? hp : bp * k;
  }
  return out;
}
