import { Line3, Vector3 } from 'three';
import { isDisplayOrientationName } from '../skeleton/boneNames.ts';
import { restPlaceOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';

const shortestSegment = 1e-4;
const shortestLeaf = 0.05;

/** Direction and distance from the parent bone; upwards if there is no parent or both coincide. */
function directionInto(bone: BoneNode): { direction: Vector3; length: number } {
  const parent = viewerState.boneInfo.get(bone)!.parentBone;
  const way = parent ? restPlaceOf(bone).clone().sub(restPlaceOf(parent)) : new Vector3();
  const length = way.length();
  return { direction: length < 1e-5 ? new Vector3(0, 1, 0) : way.divideScalar(length), length };
}

const segmentAlong = (start: Vector3, direction: Vector3, length: number) =>
  new Line3(start, start.clone().addScaledVector(direction, length));

/** For each bone, its segments in the rest pose: to each child bone, or beyond its own joint for a leaf. */
export function boneSegments(bones: readonly BoneNode[]): Line3[][] {
  const { bones: all, boneInfo, modelHeight } = viewerState;
  return bones.map((bone) => {
    const start = restPlaceOf(bone);
    const segments = all
      .filter((child) => {
        const { parentBone, norm } = boneInfo.get(child)!;
        return parentBone === bone && !isDisplayOrientationName(norm);
      })
      .map((child) => new Line3(start, restPlaceOf(child)))
      .filter((segment) => segment.distance() > shortestSegment);
    const { direction, length } = directionInto(bone);
    if (segments.length === 0) {
      segments.push(segmentAlong(start, direction, Math.max(length, shortestLeaf)));
    } else if (boneInfo.get(bone)!.norm === 'head') {
      segments.push(segmentAlong(start, direction, 0.1 * modelHeight));
    }
    return segments;
  });
}
