import {
  type AnimationClip,
  type Bone,
  type Material,
  Mesh,
  Object3D,
  PropertyBinding,
  Scene,
  Skeleton,
  SkinnedMesh,
} from 'three';
import { cloneModel } from '#board-kit/rig/cloneModel.ts';
import { unpaintedCopy } from '../display/weightPaint.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import type { ModelViewerState } from '../state.ts';

/** Marks files that this page saved: they keep their weights when they are opened again. */
export const modelViewerEditedKey = 'nuvaroModelViewerEdited';

interface SaveScene {
  root: Object3D;
  animations: AnimationClip[];
}

const listNodes = (root: Object3D) => {
  const nodes: Object3D[] = [];
  root.traverse((node) => nodes.push(node));
  return nodes;
};

/** Addresses all tracks by the ids of the copied nodes, whose names change. */
function readdressClips(
  { model, gltfAnimations }: ModelViewerState,
  copies: ReadonlyMap<Object3D, Object3D>,
): AnimationClip[] {
  return gltfAnimations.map((clip) => {
    const copy = clip.clone();
    for (const track of copy.tracks) {
      const { nodeName } = PropertyBinding.parseTrackName(track.name);
      const node = PropertyBinding.findNode(model!, nodeName) as Object3D | null;
      const target = node && copies.get(node);
      if (target) track.name = target.uuid + track.name.slice(nodeName.length);
    }
    return copy;
  });
}

/** The loader replaces blanks in names and drops dots; the file keeps its own names. */
function restoreNames(copies: ReadonlyMap<Object3D, Object3D>) {
  for (const [node, copy] of copies) {
    copy.name = nodeNameOf(node);
    const { name: _name, ...userData } = copy.userData;
    copy.userData = userData;
  }
}

/** Copies the edited model as it goes back into the game's file: in its rest pose and its original place. */
export function buildSaveScene(state: ModelViewerState): SaveScene {
  const { boneInfo, meshes, originalMaterials, autoSkin, sourceTransform } = state;
  const model = state.model!;
  const copiedModel = cloneModel(model);
  const copiedNodes = listNodes(copiedModel);
  const copies = new Map(listNodes(model).map((node, i) => [node, copiedNodes[i]!]));

  // The exporter wraps any other root in a scene, so that each save would add a level.
  const root = new Scene();
  root.name = copiedModel.name;
  root.userData = { ...copiedModel.userData, [modelViewerEditedKey]: true };
  root.add(...copiedModel.children);
  copies.set(model, root);

  const materialOf = (mesh: Mesh): Material | Material[] => originalMaterials.get(mesh) ?? mesh.material;

  for (const [bone, { rest, restPos, restScale }] of boneInfo) {
    const copy = copies.get(bone);
    copy?.quaternion.copy(rest);
    copy?.position.copy(restPos);
    copy?.scale.copy(restScale);
  }
  for (const mesh of autoSkin.originals) copies.get(mesh)?.removeFromParent();
  for (const mesh of meshes) {
    const copy = copies.get(mesh);
    if (!(copy instanceof Mesh)) continue;
    copy.geometry = unpaintedCopy(mesh.geometry);
    copy.material = materialOf(mesh);
    copy.visible = true;
  }

  model.updateWorldMatrix(true, false);
  const toModel = model.matrixWorld.clone().invert();
  const rebound = autoSkin.generated.map((mesh) => {
    const copy = new SkinnedMesh(unpaintedCopy(mesh.geometry).applyMatrix4(toModel), materialOf(mesh));
    const source: unknown = mesh.userData.srcMesh;
    copy.name = source instanceof Object3D && source.name ? nodeNameOf(source) : mesh.name;
    root.add(copy);
    return [mesh, copy] as const;
  });
  if (sourceTransform) {
    root.position.copy(sourceTransform.position);
    root.quaternion.copy(sourceTransform.quaternion);
    root.scale.copy(sourceTransform.scale);
  }
  root.updateMatrixWorld(true);
  for (const [mesh, copy] of rebound) {
    // Loaders create bones only for the joints of a skin. Clips also move bones without weights, such as the hips.
    const joints = new Set([...mesh.skeleton.bones, ...state.bones]);
    const bones = [...joints].map((bone) => copies.get(bone));
    if (bones.includes(undefined)) throw new Error('اسکلت مدل برای ذخیره کامل نیست.');
    copy.bind(new Skeleton(bones as Bone[]), copy.matrixWorld);
  }
  const animations = readdressClips(state, copies);
  restoreNames(copies);
  return { root, animations };
}
