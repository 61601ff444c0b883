import { Plane, type Vector3 } from 'three';
import { restPlaceOf } from '../skeleton/bones.ts';
import { viewerState } from '../state.ts';

/** The plane through the hips that parts the body's left from its right; distances grow to the right. */
export function middlePlane(): Plane {
  const { right, hips } = viewerState.body!;
  return new Plane().setFromNormalAndCoplanarPoint(right, restPlaceOf(hips));
}

/** Where an arm begins; what lies nearer to the body's middle belongs to the trunk. */
export interface ArmReach {
  side: number;
  reach: number;
}

export function armReachFrom(shoulder: Vector3, middle: Plane): ArmReach {
  const distance = middle.distanceToPoint(shoulder);
  return { side: Math.sign(distance) || 1, reach: Math.abs(distance) };
}
