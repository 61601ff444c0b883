import { type Line3, Vector3 } from 'three';
import { compactBoneName } from './boneNames.ts';

type BodyRegion = 'spine' | 'larm' | 'rarm' | 'lleg' | 'rleg' | 'other';

/** A bone with the volume that it influences. */
export interface BoneCapsule {
  /** Index in the skeleton. */
  boneIndex: number;
  region: BodyRegion;
  /** A collarbone lies in the trunk: it moves vertices of an arm, but does not assign vertices to the arm. */
  isCollarbone: boolean;
  /** Axis of the capsule. */
  line: Line3;
}

const regionBones: readonly [BodyRegion, readonly string[]][] = [
  ['spine', ['pelvis', 'spine', 'chest', 'neck', 'head']],
  ['larm', ['bip01lclavicle', 'lupperarm', 'lforearm', 'lhand', 'lfinger']],
  ['rarm', ['bip01rclavicle', 'rupperarm', 'rforearm', 'handright', 'rfinger']],
  ['lleg', ['lthigh', 'lcalf', 'lfoot', 'ltoe0']],
  ['rleg', ['rthigh', 'rcalf', 'rfoot', 'rtoe0']],
];

const autoSkinRegionMap = new Map(
  regionBones.flatMap(([region, bones]) => bones.map((bone) => [bone, region] as const)),
);

export function createCapsule(boneName: string, boneIndex: number, line: Line3): BoneCapsule {
  const name = compactBoneName(boneName);
  const isCollarbone = name.endsWith('clavicle');
  return { boneIndex, region: autoSkinRegionMap.get(name) ?? 'other', isCollarbone, line };
}

const closest = new Vector3();

function distanceTo(point: Vector3, { line }: BoneCapsule): number {
  if (line.distance() < 1e-5) return point.distanceTo(line.start);
  return line.closestPointToPoint(point, true, closest).distanceTo(point);
}

/**
 * A vertex belongs to a limb only if that is clearly nearer than the trunk; otherwise the trunk's skin would move with
 * the limb.
 */
const limbs: readonly [BodyRegion, margin: number][] = [
  ['larm', 0.07],
  ['rarm', 0.07],
  ['lleg', 0.05],
  ['rleg', 0.05],
];

export function chooseBodyRegion(point: Vector3, capsules: readonly BoneCapsule[]): BodyRegion {
  const nearest = (region: BodyRegion) =>
    capsules
      .filter((capsule) => capsule.region === region && !capsule.isCollarbone)
      .reduce((least, capsule) => Math.min(least, distanceTo(point, capsule)), Number.POSITIVE_INFINITY);
  const trunk = nearest('spine');
  let region: BodyRegion = 'spine';
  let least = Number.POSITIVE_INFINITY;
  for (const [limb, margin] of limbs) {
    const distance = nearest(limb);
    // Near the feet, far from the trunk, both legs qualify: the nearest limb wins.
    if (distance + margin < trunk && distance < least) [region, least] = [limb, distance];
  }
  return region;
}

/** Writes the four bones with the most influence on a vertex, and their weights. */
export function assignVertexWeights(
  point: Vector3,
  capsules: readonly BoneCapsule[],
  boneIndices: Uint16Array,
  weights: Float32Array,
  vertex: number,
) {
  const region = chooseBodyRegion(point, capsules);
  const nearest = capsules
    .filter((capsule) => capsule.region === region)
    .map((capsule) => ({ capsule, weight: 1 / (distanceTo(point, capsule) ** 4 + 1e-8) }))
    .sort((a, b) => b.weight - a.weight)
    .slice(0, 4);
  const sum = nearest.reduce((total, { weight }) => total + weight, 0) || 1;
  for (const [place, { capsule, weight }] of nearest.entries()) {
    boneIndices[vertex * 4 + place] = capsule.boneIndex;
    weights[vertex * 4 + place] = weight / sum;
  }
}
