export type Random = {
  (): number;
  range(lo: number, hi: number): number;
  gauss(): number;
  pick<T>(list: readonly T[]): T;
};

export function seeded(seed: string | number): Random {
  let state = 2166136261;
  for (const c of String(seed)) state = Math.imul(state ^ c.charCodeAt(0), 16777619);
  const next = (() => {
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  }) as Random;
  next.range = (lo, hi) => lo + (hi - lo) * next();
  next.gauss = () => (next() + next() + next() + next() - 2) * 1.7;
  next.pick = (list) => list[Math.floor(next() * list.length)]!;
  return next;
}
