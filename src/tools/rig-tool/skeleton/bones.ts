import type { Object3D, SkinnedMesh, Vector3 } from 'three';
import { type BoneNode, viewerState } from '../state.ts';
import { facialBones, isRootLikeName, normalizeRigBoneName } from './boneNames.ts';

/** The name that the file gives a node; empty for nodes that the loader or this page has added. */
export const fileNameOf = ({ userData }: Object3D): string =>
  typeof userData.name === 'string' ? userData.name : '';

/** The node's name, if possible as the file has it: the loader drops dots and other signs. */
export const nodeNameOf = (node: Object3D): string => fileNameOf(node) || node.name;

export function isRootLikeBone(node: Object3D | null): boolean {
  const info = node && viewerState.boneInfo.get(node);
  return info ? isRootLikeName(info.norm) : false;
}

/** Whether a bone of any skeleton carries a part of the body, and not only of the face. */
export function isBodyBone(bone: Object3D): boolean {
  const name = normalizeRigBoneName(nodeNameOf(bone));
  return !isRootLikeName(name) && !facialBones.has(name);
}

/** The first bone with this canonical name. */
export const findBoneByRole = (role: string): BoneNode | null =>
  viewerState.bones.find((bone) => viewerState.boneInfo.get(bone)?.norm === role) ?? null;

/** The nearest ancestor that is a bone. */
export function parentBoneOf(node: Object3D, bones: ReadonlySet<Object3D>): BoneNode | null {
  let ancestor = node.parent;
  while (ancestor && !bones.has(ancestor)) ancestor = ancestor.parent;
  return ancestor;
}

/** Where a bone of the model is in its rest pose. */
export const restPlaceOf = (bone: BoneNode): Vector3 => viewerState.boneInfo.get(bone)!.restWorldPos;

/** Index of a bone in the skeleton of a mesh; -1 if the mesh is not bound to it. */
export function boneIndexIn({ skeleton }: SkinnedMesh, bone: BoneNode | null): number {
  const bones: readonly (BoneNode | null)[] = skeleton.bones;
  return bones.indexOf(bone);
}
