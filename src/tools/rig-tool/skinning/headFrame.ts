import { MathUtils, Vector3 } from 'three';
import { findBoneByRole, restPlaceOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';

/** The space around the head's joint in which the skull lies. */
export interface HeadFrame {
  head: BoneNode;
  pos: Vector3;
  up: Vector3;
  /** Height of the whole model. */
  H: number;
}

/** Smaller shares of the head bone are left out. */
export const leastHeadWeight = 0.002;

const worldUp = new Vector3(0, 1, 0);

export function headFrame(): HeadFrame | null {
  const head = findBoneByRole('head');
  if (!head) return null;
  const neck = findBoneByRole('neck') ?? viewerState.boneInfo.get(head)!.parentBone;
  const pos = restPlaceOf(head);
  const up = neck ? pos.clone().sub(restPlaceOf(neck)) : worldUp.clone();
  if (up.lengthSq() < 1e-10) up.copy(worldUp);
  up.normalize().lerp(worldUp, 0.3).normalize();
  return { head, pos, up, H: viewerState.modelHeight };
}

const { smoothstep } = MathUtils;

/**
 * Share of the head bone on a point: 1 in the skull, falling to 0 at the neck and outside. Large heads and hats reach
 * farther out; a point there counts when the head is known to be its nearest bone.
 */
export function headWeight(point: Vector3, { pos, up, H }: HeadFrame, isNearest = false): number {
  const x = point.x - pos.x;
  const y = point.y - pos.y;
  const z = point.z - pos.z;
  const height = x * up.x + y * up.y + z * up.z;
  if (height <= -0.05 * H) return 0;
  const aboveNeck = smoothstep(height, -0.05 * H, -0.012 * H);
  if (isNearest) return aboveNeck;
  const distance = Math.hypot(x - height * up.x, y - height * up.y, z - height * up.z);
  const radius = H * MathUtils.lerp(0.075, 0.12, smoothstep(height, 0, 0.04 * H));
  return aboveNeck * (1 - smoothstep(distance, 0.8 * radius, 1.1 * radius));
}
