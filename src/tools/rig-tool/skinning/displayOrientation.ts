/*
 * Frees a skinned mesh from the influence of display orientation nodes. A vertex that also hangs
 * on other bones keeps those, scaled up to a sum of 1; a vertex held by such nodes alone goes
 * wholly to the nearest body bone in the bind pose. The work is done on a clone of the geometry
 * that replaces the old one at the end, so other meshes using the old geometry keep theirs.
 */
import { Line3, type SkinnedMesh, Vector3 } from 'three';
import { isDisplayOrientationName } from '../skeleton/boneNames.ts';
import { isBodyBone, nodeNameOf } from '../skeleton/bones.ts';
import { readInfluences, slotsPerVertex, writeInfluences } from './influences.ts';
import { editableSkinSlots, isWeighted } from './skinSlots.ts';

interface Segment {
  /** Index of the bone in the skeleton. */
  bone: number;
  line: Line3;
}

/** Lines from each bone to its children in the bind pose; a bone without children is a point. */
function listSegments({ skeleton }: SkinnedMesh, candidates: readonly number[]): Segment[] {
  const { bones, boneInverses } = skeleton;
  // Inverting a bone's inverse bind matrix gives its place at binding time, whatever pose the
  // bones have now.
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
    // A line without length has no direction to project on, so the distance to its start is taken
    // directly.
    const isPoint = line.start.equals(line.end);
    const distance = isPoint
      ? point.distanceToSquared(line.start)
      : line.closestPointToPoint(point, true, closest).distanceToSquared(point);
    const fromStart = point.distanceToSquared(line.start);
    // A tie goes to the bone whose joint is nearer. With a parent line from y = 0 to 1 and a
    // childless bone at y = 1, a point at y = 1.2 is 0.2 from both, but the child's joint is 0.2
    // away and the parent's 1.2, so the child wins.
    if (distance > least || (distance === least && fromStart >= leastFromStart)) continue;
    nearest = bone;
    least = distance;
    leastFromStart = fromStart;
  }
  return nearest;
}

/** Moves the weights of display orientation nodes to bones of the body, in a geometry of the mesh's own. */
export function removeDisplayOrientationWeights(mesh: SkinnedMesh) {
  if (!isWeighted(mesh)) return;
  const { bones } = mesh.skeleton;
  const helpers = new Set(
    bones.flatMap((bone, i) => (isDisplayOrientationName(nodeNameOf(bone)) ? [i] : [])),
  );
  const candidates = bones.flatMap((bone, i) => (isBodyBone(bone) ? [i] : []));
  if (helpers.size === 0 || candidates.length === 0) return;

  const old = editableSkinSlots(mesh.geometry);
  // Nodes that are listed but carry no weight need no clone.
  if (!old.indices.some((bone, slot) => helpers.has(bone) && old.weights[slot]! > 0)) return;
  const geometry = mesh.geometry.clone();
  const { indices, weights } = editableSkinSlots(geometry);
  const positions = geometry.getAttribute('position');
  const segments = listSegments(mesh, candidates);
  const point = new Vector3();
  for (let vertex = 0; vertex < positions.count; vertex += 1) {
    const start = vertex * slotsPerVertex;
    const influences = readInfluences(indices, weights, start);
    const kept = influences.filter(({ bone }) => !helpers.has(bone));
    // This also passes over a vertex without any weight, as both lists are then empty.
    if (kept.length === influences.length) continue;
    if (kept.length === 0) {
      // The bind matrix takes the vertex into the space of the bone places, which come from the
      // inverse bind matrices.
      point.fromBufferAttribute(positions, vertex).applyMatrix4(mesh.bindMatrix);
      kept.push({ bone: nearestBone(point, segments), weight: 1 });
    }
    // Writing restores the sum of 1: if a node with 0.6 goes, the remaining 0.3 and 0.1 become
    // 0.75 and 0.25.
    writeInfluences(kept, indices, weights, start);
  }
  mesh.geometry = geometry;
}
