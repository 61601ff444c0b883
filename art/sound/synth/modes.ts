/**
 * Persian modes as cents above the tonic. A koron is a quarter tone below the
 * natural note, so steps of 150 and 350 cents appear. The real intervals vary from
 * player to player; 50 cents is the usual middle.
 */
export type Mode = { root: number; cents: readonly number[] };

const scales = {
  /** Like major: festive and open. */
  mahur: [0, 200, 400, 500, 700, 900, 1100],
  /** Folk-like and tender. The fifth degree may sink by 50. */
  shur: [0, 150, 300, 500, 700, 800, 1000],
  /** Dark, with the wide step between second and third degree. */
  homayoun: [0, 150, 400, 500, 700, 800, 1000],
  /** Heroic and festive, two wide steps. */
  chahargah: [0, 150, 400, 500, 700, 850, 1100],
  /** Romantic, close to harmonic minor. */
  esfahan: [0, 200, 300, 500, 700, 850, 1100],
  /** Plain minor, for instruments without quarter tones. */
  minor: [0, 200, 300, 500, 700, 800, 1000],
  /** Plain major. */
  major: [0, 200, 400, 500, 700, 900, 1100],
} as const;

const letters: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

/** "C4" is 60; b and # as usual, k is koron (-50 cents), s is sori (+50 cents). */
export function noteNumber(name: string): number {
  const m = /^([A-G])([b#ks]?)(-?\d)$/.exec(name);
  if (!m) throw new Error(`not a note: ${name}`);
  const shift = { '': 0, b: -1, '#': 1, k: -0.5, s: 0.5 }[m[2]!]!;
  return 12 * (Number(m[3]) + 1) + letters[m[1]!]! + shift;
}

export const mode = (name: keyof typeof scales, root: string): Mode => ({
  root: noteNumber(root),
  cents: scales[name],
});

/** Degree 1 is the tonic, 8 the tonic above. The result may end in .5. */
export function degree(m: Mode, d: number): number {
  const k = d - 1;
  return m.root + 12 * Math.floor(k / 7) + m.cents[((k % 7) + 7) % 7]! / 100;
}
