import { type Line3, Vector3 } from 'three';
import { isDisplayOrientationName, takesAutomaticWeights } from '../skeleton/boneNames.ts';
import { isRootLikeBone, restPlaceOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';
import { type ArmReach, armReachFrom, middlePlane } from './bodySides.ts';
import { boneSegments } from './boneSegments.ts';
import { headFrame, headWeight, leastHeadWeight } from './headFrame.ts';
import { blendInfluence, slotsPerVertex } from './influences.ts';
import type { SkinSlots } from './skinSlots.ts';

/** Factor on the distance behind a bone's joint, where vertices belong to its parent. */
const behindPenalty = 4;
/** Factor on the distance inwards from the shoulder, where vertices belong to the trunk and not to the arm. */
const trunkPenalty = 6;
/** Factor on the distance to an arm that is not right below the surface: flanks and armpits stay off it. */
const outsidePenalty = 2;
const leastDistance = 1e-4;
const leastRawWeight = 0.03;

const trunkRoles = new Set(['pelvis', 'root', 'spine', 'head']);

/** Bones that get a place in the new skeleton; empty when none of them can take vertices. */
export function listSkinBones(): BoneNode[] {
  const { bones, boneInfo } = viewerState;
  const named = bones.filter((bone) => !isDisplayOrientationName(boneInfo.get(bone)!.norm));
  const kept = bones.length > 2 ? named.filter((bone) => !isRootLikeBone(bone)) : named;
  return kept.some((bone) => takesAutomaticWeights(boneInfo.get(bone)!.norm)) ? kept : [];
}

/** A bone that can take vertices. */
interface Candidate {
  /** Index in the new skeleton. */
  index: number;
  segments: Line3[];
  hasBehindPenalty: boolean;
  arm: ArmReach | null;
  /** Places in the list of candidates: itself, its parent, its children. */
  neighbours: number[];
}

function listCandidates(bones: readonly BoneNode[]): Candidate[] {
  const { boneInfo } = viewerState;
  const middle = middlePlane();
  const segments = boneSegments(bones);
  const armOf = (bone: BoneNode) => {
    for (let upper: BoneNode | null = bone; upper; upper = boneInfo.get(upper)!.parentBone) {
      if (/^[lr] upperarm$/.test(boneInfo.get(upper)!.norm)) return armReachFrom(restPlaceOf(upper), middle);
    }
    return null;
  };
  const chosen = bones.filter((bone) => takesAutomaticWeights(boneInfo.get(bone)!.norm));
  const candidates = chosen.map((bone, place) => {
    const { norm, parentBone } = boneInfo.get(bone)!;
    const index = bones.indexOf(bone);
    return {
      index,
      segments: segments[index]!,
      hasBehindPenalty: parentBone !== null && !trunkRoles.has(norm),
      arm: armOf(bone),
      neighbours: [place],
    };
  });
  for (const [place, bone] of chosen.entries()) {
    let parent = boneInfo.get(bone)!.parentBone;
    while (parent && !chosen.includes(parent)) parent = boneInfo.get(parent)!.parentBone;
    if (!parent) continue;
    const parentPlace = chosen.indexOf(parent);
    candidates[place]!.neighbours.push(parentPlace);
    candidates[parentPlace]!.neighbours.push(place);
  }
  return candidates;
}

/** Also sets `toSegment`, the way from the point to the nearest point of the segment. */
function distanceToSegment(
  { x, y, z }: Vector3,
  { start, end }: Line3,
  hasBehindPenalty: boolean,
  toSegment: Vector3,
): number {
  const dx = end.x - start.x;
  const dy = end.y - start.y;
  const dz = end.z - start.z;
  const lengthSq = dx * dx + dy * dy + dz * dz;
  const place = ((x - start.x) * dx + (y - start.y) * dy + (z - start.z) * dz) / lengthSq;
  const t = Math.min(Math.max(place, 0), 1);
  toSegment.set(start.x + t * dx - x, start.y + t * dy - y, start.z + t * dz - z);
  const distance = toSegment.length();
  return hasBehindPenalty && place < 0 ? distance - behindPenalty * place * Math.sqrt(lengthSq) : distance;
}

/** Binds vertices in world space to the nearest of the bones and its neighbours; a high sharpness blends less. */
export function createDistanceWeights(bones: readonly BoneNode[], sharpness: number) {
  const candidates = listCandidates(bones);
  const middle = middlePlane();
  const frame = headFrame();
  const headIndex = frame ? bones.indexOf(frame.head) : -1;
  const distances = new Float64Array(candidates.length);

  const toSegment = new Vector3();

  /** Finds the distances of all candidates and returns the nearest. */
  const measure = (point: Vector3, normal: Vector3 | null) => {
    const lateral = middle.distanceToPoint(point);
    let best = 0;
    for (const [place, { segments, hasBehindPenalty, arm }] of candidates.entries()) {
      let distance = Number.POSITIVE_INFINITY;
      for (const segment of segments) {
        let way = distanceToSegment(point, segment, hasBehindPenalty, toSegment);
        if (arm && normal) way += outsidePenalty * (toSegment.length() + toSegment.dot(normal));
        distance = Math.min(distance, way);
      }
      if (arm) distance += trunkPenalty * Math.max(arm.reach - lateral * arm.side, 0);
      distances[place] = distance;
      if (distance < distances[best]!) best = place;
    }
    return candidates[best]!;
  };

  return (positions: Float32Array, normals: Float32Array | null): SkinSlots => {
    const count = positions.length / 3;
    const indices = new Uint16Array(count * slotsPerVertex);
    const weights = new Float32Array(count * slotsPerVertex);
    const point = new Vector3();
    const normal = normals && new Vector3();
    for (let vertex = 0; vertex < count; vertex += 1) {
      const start = vertex * slotsPerVertex;
      if (normals) normal?.fromArray(normals, vertex * 3);
      const { index, neighbours } = measure(point.fromArray(positions, vertex * 3), normal);
      const kept = [...neighbours].sort((a, b) => distances[a]! - distances[b]!).slice(0, slotsPerVertex);
      const nearest = Math.max(distances[kept[0]!]!, leastDistance);
      const raw = kept.map((place) => (nearest / Math.max(distances[place]!, leastDistance)) ** sharpness);
      const sum = raw.reduce((total, weight) => total + (weight < leastRawWeight ? 0 : weight), 0);
      for (const [slot, weight] of raw.entries()) {
        indices[start + slot] = candidates[kept[slot]!]!.index;
        weights[start + slot] = weight < leastRawWeight ? 0 : weight / sum;
      }
      if (!frame || headIndex < 0) continue;
      const amount = headWeight(point, frame, index === headIndex);
      if (amount > leastHeadWeight) blendInfluence(indices, weights, headIndex, amount, start);
    }
    return { indices, weights };
  };
}
