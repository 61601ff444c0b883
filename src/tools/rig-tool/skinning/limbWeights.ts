/*
 * Moves weight from thighs, upper arms, calves and forearms to a bone further up the chain
 * wherever a vertex lies behind the limb's joint or, for upper arms, too near the body's middle.
 * The limbs and the middle plane are measured once from the rest pose in `viewerState` and then
 * serve all meshes. For each mesh, limbs are paired with the bones that take over, and each vertex
 * passes on the part that `excessOf` finds. Vertices are compared with rest places, so the meshes
 * should stand in the rest pose.
 */
import { MathUtils, type Plane, type SkinnedMesh, Vector3 } from 'three';
import { facialBones } from '../skeleton/boneNames.ts';
import { boneIndexIn, findBoneByRole, isRootLikeBone, restPlaceOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';
import { type ArmReach, armReachFrom, middlePlane } from './bodySides.ts';
import { addInfluence, readInfluences, slotsPerVertex, writeInfluences } from './influences.ts';
import { posedVertices } from './posedVertices.ts';
import { distinctSkins, editableSkinSlots, markSkinChanged } from './skinSlots.ts';

const { smoothstep } = MathUtils;
const leastWeight = 1e-4;

interface Limb {
  bone: BoneNode;
  joint: Vector3;
  direction: Vector3;
  /** Length behind the joint over which the limb's weight falls to 0. */
  zone: number;
  arm: ArmReach | null;
}

/** Arms and legs with their direction in the rest pose. */
function listLimbs(middle: Plane): Limb[] {
  const { bones, boneInfo, modelHeight } = viewerState;
  const limbs: Limb[] = [];
  for (const bone of bones) {
    const { norm, parentBone } = boneInfo.get(bone)!;
    // Drops the side, so that "l thigh" and "r thigh" both become "thigh".
    const part = norm.replace(/^[lr] /, '');
    if (!parentBone || !/^(thigh|upperarm|calf|forearm)$/.test(part)) continue;
    const child = bones.find((candidate) => {
      const info = boneInfo.get(candidate)!;
      return info.parentBone === bone && !facialBones.has(info.norm);
    });
    const joint = restPlaceOf(bone);
    const direction = child ? restPlaceOf(child).clone().sub(joint) : new Vector3();
    // Without a child, or with one on the same spot, the limb has no direction to tell front from
    // behind and is left out.
    if (direction.lengthSq() < 1e-10) continue;
    // With a model height of 1.8, the zone is 0.063 for thighs and upper arms and 0.0378 for
    // calves and forearms.
    limbs.push({
      bone,
      joint,
      direction: direction.normalize(),
      zone: 0.035 * modelHeight * (part === 'thigh' || part === 'upperarm' ? 1 : 0.6),
      arm: part === 'upperarm' ? armReachFrom(joint, middle) : null,
    });
  }
  return limbs;
}

/** The bone that takes over what a limb must not move. */
function findSink(limb: BoneNode, mesh: SkinnedMesh): BoneNode | null {
  const { boneInfo } = viewerState;
  let sink = boneInfo.get(limb)!.parentBone;
  // Climbs past root-like bones and bones this mesh does not have. If nothing is left, the spine
  // steps in; should the mesh lack that too, the limb is dropped when the pairs are filtered.
  while (sink && (isRootLikeBone(sink) || boneIndexIn(mesh, sink) < 0)) sink = boneInfo.get(sink)!.parentBone;
  return sink ?? findBoneByRole('spine');
}

/** How much of a limb's weight on a point belongs to its sink. */
function excessOf({ joint, direction, zone, arm }: Limb, point: Vector3, middle: Plane): number {
  const along =
    (point.x - joint.x) * direction.x + (point.y - joint.y) * direction.y + (point.z - joint.z) * direction.z;
  // With a zone of 0.06, a point at or before the joint gives 0, one 0.03 behind it 0.5, and one
  // 0.06 or more behind it 1.
  const behind = smoothstep(-along, 0, zone);
  if (!arm) return behind;
  // The second term grows inwards from the shoulder. With a reach of 0.18 and a zone of 0.06, a
  // point 0.156 from the middle is 0.024 inside, half of 0.048, which gives 0.5. A point well
  // across the middle has a negative distance on the arm's side and gives 1.
  return Math.max(behind, smoothstep(arm.reach - middle.distanceToPoint(point) * arm.side, 0, 0.8 * zone));
}

/** Takes belly, armpits, knees and elbows off the limbs beyond them; returns the number of changed vertices. */
function releaseLimbWeights(mesh: SkinnedMesh, limbs: readonly Limb[], middle: Plane): number {
  const bound = limbs
    .map((limb) => {
      const sink = findSink(limb.bone, mesh);
      return { limb, index: boneIndexIn(mesh, limb.bone), sink: boneIndexIn(mesh, sink) };
    })
    .filter(({ index, sink }) => index >= 0 && sink >= 0);
  if (bound.length === 0) return 0;

  const positions = posedVertices(mesh);
  const { indices, weights } = editableSkinSlots(mesh.geometry);
  const point = new Vector3();
  let changed = 0;
  for (let vertex = 0; vertex < positions.length / 3; vertex += 1) {
    const start = vertex * slotsPerVertex;
    const influences = readInfluences(indices, weights, start);
    point.fromArray(positions, vertex * 3);
    let isChanged = false;
    // The limbs work on the same list one after another. If a forearm passes weight to an upper
    // arm that comes later, the upper arm can pass part of it on in the same round, so the order
    // matters.
    for (const { limb, index, sink } of bound) {
      const own = influences.find(({ bone }) => bone === index);
      const excess = own && own.weight > 0 ? excessOf(limb, point, middle) : 0;
      if (!own || excess === 0) continue;
      const moved = own.weight * excess;
      own.weight -= moved;
      // The sink gains just what the limb lost, so the vertex's total stays the same.
      addInfluence(influences, sink, moved);
      isChanged = true;
    }
    // Vertices without excess keep their slots untouched, even if their weights do not add up to
    // 1.
    if (!isChanged) continue;
    // Removes limbs that were emptied or nearly so; writing then keeps the four heaviest and
    // scales them to a sum of 1.
    const kept = influences.filter(({ weight }) => weight > leastWeight);
    writeInfluences(kept, indices, weights, start);
    changed += 1;
  }
  if (changed > 0) markSkinChanged(mesh.geometry);
  return changed;
}

export function releaseAllLimbWeights(meshes: readonly SkinnedMesh[]): number {
  const middle = middlePlane();
  const limbs = listLimbs(middle);
  // Meshes that share skin data count as one, or the fading zone would be reduced again for each
  // of them.
  return distinctSkins(meshes).reduce(
    (changed, mesh) => changed + releaseLimbWeights(mesh, limbs, middle),
    0,
  );
}
