import { type AnimationClip, Mesh, type Object3D, type SkinnedMesh } from 'three';
import { autoSkinMesh } from './autoSkinMesh.ts';
import { cloneModel, listSkinnedMeshes } from './cloneModel.ts';
import { retargetSkinClips } from './retargetClips.ts';

/** Returns a new character with this skin; its `animations` are the clips to play on it. */
export function cloneCharacterWithSkin(
  base: Object3D,
  skin: Object3D,
  isOtherSkin = skin !== base,
  clips: AnimationClip[] = [],
): Object3D {
  if (isOtherSkin && clips.length > 0 && listSkinnedMeshes(skin).length > 0) {
    const character = retargetSkinClips(base, skin, clips);
    if (character) return character;
  }
  const character = cloneModel(base);
  character.animations = clips;
  if (isOtherSkin) transferSkin(character, cloneModel(skin));
  return character;
}

const vertexCountOf = ({ geometry }: Mesh) => geometry.getAttribute('position')?.count ?? 0;

/** Replaces the base's body by the skin's. Both must be instances that may be changed. */
export function transferSkin(base: Object3D, skin: Object3D) {
  const baseMesh = listSkinnedMeshes(base)[0];
  if (!baseMesh) return;
  const skinnedMesh = listSkinnedMeshes(skin)[0];
  if (skinnedMesh && rebindSkinnedMesh(baseMesh, skinnedMesh)) return;
  let largest: Mesh | undefined;
  skin.traverse((node) => {
    if (node instanceof Mesh && (!largest || vertexCountOf(node) > vertexCountOf(largest))) largest = node;
  });
  if (largest && largest !== baseMesh && largest.name !== 'player') autoSkinMesh(baseMesh, largest, skin);
}

/** Binds a skin's body to the base's skeleton; works only when both have the same bones in the same order. */
export function rebindSkinnedMesh(baseMesh: SkinnedMesh, skinMesh: SkinnedMesh): boolean {
  const { skeleton, parent } = baseMesh;
  const { bones } = skinMesh.skeleton;
  const hasSameBones =
    skeleton.bones.length > 0 &&
    skeleton.bones.length === bones.length &&
    skeleton.bones.every(({ name }, place) => name === bones[place]?.name);
  if (!parent || !hasSameBones) return false;
  skinMesh.bind(skeleton, baseMesh.bindMatrix);
  skinMesh.position.copy(baseMesh.position);
  skinMesh.quaternion.copy(baseMesh.quaternion);
  skinMesh.scale.copy(baseMesh.scale);
  parent.remove(baseMesh);
  parent.add(skinMesh);
  return true;
}
