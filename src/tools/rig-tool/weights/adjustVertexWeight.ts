import { MathUtils } from 'three';
import { type Influence, readInfluences, slotsPerVertex } from '../skinning/influences.ts';

/** Weights are stored as 32-bit floats, whose sums are off by about 1e-7. */
const leastChange = 1e-6;

interface AdjustedWeight {
  indices: number[];
  weights: number[];
  before: number;
  after: number;
}

/**
 * Changes the weight of one bone on a vertex; the others make room or fill the gap in their proportions. The fallback
 * takes what no other bone can. Null when nothing can change.
 */
export function adjustVertexWeight(
  oldIndices: ArrayLike<number>,
  oldWeights: ArrayLike<number>,
  target: number,
  delta: number,
  fallback: number | null,
): AdjustedWeight | null {
  const influences = readInfluences(oldIndices, oldWeights, 0);
  const before = influences.find(({ bone }) => bone === target)?.weight ?? 0;
  const after = MathUtils.clamp(before + delta, 0, 1);
  if (Math.abs(after - before) < leastChange) return null;

  const others = influences
    .filter(({ bone }) => bone !== target)
    .sort((a, b) => b.weight - a.weight)
    .slice(0, after > 0 ? slotsPerVertex - 1 : slotsPerVertex);
  if (after < 1 && others.length === 0) {
    if (fallback === null || fallback === target) return null;
    others.push({ bone: fallback, weight: 1 });
  }
  const sum = others.reduce((total, { weight }) => total + weight, 0);
  const slots: Influence[] = after > 0 ? [{ bone: target, weight: after }] : [];
  if (after < 1) {
    for (const { bone, weight } of others) slots.push({ bone, weight: (weight / sum) * (1 - after) });
  }
  while (slots.length < slotsPerVertex) slots.push({ bone: 0, weight: 0 });
  return {
    indices: slots.map(({ bone }) => bone),
    weights: slots.map(({ weight }) => weight),
    before,
    after,
  };
}
