/** Weight of one bone on a vertex. */
export interface Influence {
  /** Index in the mesh's skeleton. */
  bone: number;
  weight: number;
}

export const slotsPerVertex = 4;

export function addInfluence(influences: Influence[], bone: number, weight: number) {
  const found = influences.find((influence) => influence.bone === bone);
  if (found) found.weight += weight;
  else influences.push({ bone, weight });
}

/** Reads the slots of a vertex from `start` on; slots of the same bone are added up. */
export function readInfluences(
  indices: ArrayLike<number>,
  weights: ArrayLike<number>,
  start: number,
): Influence[] {
  const influences: Influence[] = [];
  for (let slot = start; slot < start + slotsPerVertex; slot += 1) {
    if (weights[slot]! > 0) addInfluence(influences, indices[slot]!, weights[slot]!);
  }
  return influences;
}

type Slots = Uint16Array | Float32Array | number[];

/** Writes the heaviest influences into the slots of a vertex, so that their weights add up to 1. */
export function writeInfluences(influences: Influence[], indices: Slots, weights: Slots, start: number) {
  influences.sort((a, b) => b.weight - a.weight);
  let sum = 0;
  for (let place = 0; place < slotsPerVertex; place += 1) sum += influences[place]?.weight ?? 0;
  for (let place = 0; place < slotsPerVertex; place += 1) {
    const influence = influences[place];
    indices[start + place] = influence?.bone ?? 0;
    weights[start + place] = (influence?.weight ?? 0) / (sum || 1);
  }
}

/** Gives a share of a vertex to a bone; the other bones keep their proportions. */
export function blendInfluence(indices: Slots, weights: Slots, bone: number, amount: number, start = 0) {
  const influences = readInfluences(indices, weights, start);
  for (const influence of influences) influence.weight *= 1 - amount;
  addInfluence(influences, bone, amount);
  writeInfluences(influences, indices, weights, start);
}
