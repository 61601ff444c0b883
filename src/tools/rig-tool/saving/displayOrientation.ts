/*
 * Takes a skinned mesh's weights off display orientation nodes and gives them to real bones. For
 * each affected vertex, the bones that remain share the weight in proportion; if none remain, the
 * nearest candidate bone takes it all. Distances are measured in the bind pose, against lines that
 * listSegments builds from the skeleton. The geometry is cloned at the first change and assigned
 * to the mesh only after the loop, so a mesh without such weights is left as it was.
 */
import { Line3, type Object3D, type SkinnedMesh, Vector3 } from 'three';
import { isDisplayOrientationName } from '../skeleton/boneNames.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { isWeighted } from '../skinning/skinSlots.ts';

interface Segment {
  /** Index of the bone in the skeleton. */
  bone: number;
  line: Line3;
}

/** Lines from each bone to its children in the bind pose; a bone without children is a point. */
function listSegments({ skeleton }: SkinnedMesh, candidates: readonly number[]): Segment[] {
  // An inverse bind matrix leads from the bind space to the bone, so the position in its inverse
  // is the bone's place, whatever pose it has now.
  const { bones, boneInverses } = skeleton;
  const places = new Map(
    candidates.map((bone) => [
      bone,
      new Vector3().setFromMatrixPosition(boneInverses[bone]!.clone().invert()),
    ]),
  );
  return candidates.flatMap((bone) => {
    const start = places.get(bone)!;
    const children = candidates.filter((other) => bones[other]!.parent === bones[bone]);
    const ends = children.length > 0 ? children.map((child) => places.get(child)!) : [start];
    return ends.map((end) => ({ bone, line: new Line3(start, end) }));
  });
}

const closest = new Vector3();

function nearestBone(point: Vector3, segments: readonly Segment[]): number {
  let nearest = segments[0]!.bone;
  let least = Number.POSITIVE_INFINITY;
  let leastFromStart = Number.POSITIVE_INFINITY;
  for (const { bone, line } of segments) {
    // A line without length would make the projection divide by zero.
    const isPoint = line.start.equals(line.end);
    const distance = isPoint
      ? point.distanceToSquared(line.start)
      : line.closestPointToPoint(point, true, closest).distanceToSquared(point);
    const fromStart = point.distanceToSquared(line.start);
    // At a joint the parent's line ends where the child's starts, so both can be equally near. The
    // nearer start then wins: for lines from 0 to 1 and 1 to 2, a point beside 1 goes to the
    // second bone.
    if (distance > least || (distance === least && fromStart >= leastFromStart)) continue;
    nearest = bone;
    least = distance;
    leastFromStart = fromStart;
  }
  return nearest;
}

/**
 * Moves weights of the display orientation node to bones that `accept` allows; returns the number of changed vertices.
 * The mesh gets a geometry of its own.
 */
export function removeDisplayOrientationWeights(
  mesh: SkinnedMesh,
  accept: (bone: Object3D) => boolean = () => true,
): number {
  if (!isWeighted(mesh) || !mesh.geometry.getAttribute('position')) return 0;
  const { bones } = mesh.skeleton;
  const helpers = new Set(
    bones.flatMap((bone, i) => (isDisplayOrientationName(nodeNameOf(bone)) ? [i] : [])),
  );
  const candidates = bones.flatMap((bone, i) => (!helpers.has(i) && accept(bone) ? [i] : []));
  if (helpers.size === 0 || candidates.length === 0) return 0;

  // Fills emptied slots, so that a repaired vertex no longer refers to a helper.
  const first = candidates[0]!;
  let geometry = mesh.geometry;
  let segments: Segment[] | undefined;
  let changed = 0;
  const point = new Vector3();
  const count = geometry.getAttribute('position').count;
  for (let vertex = 0; vertex < count; vertex += 1) {
    // Read anew for each vertex, because the geometry is replaced by its clone along the way.
    const indices = geometry.getAttribute('skinIndex');
    const weights = geometry.getAttribute('skinWeight');
    const slots = [0, 1, 2, 3].map((slot) => ({
      bone: indices.getComponent(vertex, slot),
      weight: weights.getComponent(vertex, slot),
    }));
    if (!slots.some(({ bone, weight }) => weight > 0 && helpers.has(bone))) continue;
    if (changed === 0) geometry = geometry.clone();
    changed += 1;
    const kept = slots.reduce((sum, { bone, weight }) => (helpers.has(bone) ? sum : sum + weight), 0);
    let repaired: typeof slots;
    // Dividing by the kept sum brings the total back to 1: with 0.5 on a helper, 0.3 and 0.2
    // become 0.6 and 0.4.
    if (kept > 0) {
      repaired = slots.map(({ bone, weight }) =>
        helpers.has(bone) ? { bone: first, weight: 0 } : { bone, weight: weight / kept },
      );
    } else {
      segments ??= listSegments(mesh, candidates);
      // The bind matrix takes the vertex into the space in which the segments were measured.
      point.fromBufferAttribute(geometry.getAttribute('position'), vertex).applyMatrix4(mesh.bindMatrix);
      const nearest = nearestBone(point, segments);
      repaired = slots.map((_, slot) =>
        slot === 0 ? { bone: nearest, weight: 1 } : { bone: first, weight: 0 },
      );
    }
    for (const [slot, { bone, weight }] of repaired.entries()) {
      geometry.getAttribute('skinIndex').setComponent(vertex, slot, bone);
      geometry.getAttribute('skinWeight').setComponent(vertex, slot, weight);
    }
  }
  if (changed > 0) {
    geometry.boundingBox = null;
    geometry.boundingSphere = null;
    mesh.geometry = geometry;
  }
  return changed;
}
