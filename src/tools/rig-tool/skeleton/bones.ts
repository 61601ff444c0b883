import type { Object3D } from 'three';
import { type BoneNode, viewerState } from '../state.ts';
import { isRootLikeName } from './boneNames.ts';

/** The bone's name as the file has it; the loader drops dots and other signs. */
export const nodeNameOf = (node: Object3D): string => {
  const original: unknown = node.userData.name;
  return typeof original === 'string' && original ? original : node.name;
};

export function isRootLikeBone(node: Object3D | null): boolean {
  const info = node && viewerState.boneInfo.get(node);
  return info ? isRootLikeName(info.norm) : false;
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
