import { Bone, Group, Mesh, type Object3D, Vector3 } from 'three';
import { readBones } from '../loading/readBones.ts';
import { captureRestPose, computeBodyFrame } from '../loading/restPose.ts';
import { viewerState } from '../state.ts';

/** Makes a model the current one, as loading does, without a page. */
export function takeModel(model: Object3D, height = 1.8) {
  viewerState.boneInfo.clear();
  Object.assign(viewerState, { model, modelHeight: height, meshes: [] });
  readBones(model);
  captureRestPose();
  viewerState.body = computeBodyFrame();
  model.traverse((node) => {
    if (node instanceof Mesh) viewerState.meshes.push(node);
  });
}

/** Bones by name, parent's name and place in the world; parents come first. */
export function buildSkeleton(...rows: [name: string, parent: string, place: [number, number, number]][]) {
  const root = new Group();
  for (const [name, parentName, place] of rows) {
    const bone = new Bone();
    bone.name = name;
    const parent = root.getObjectByName(parentName) ?? root;
    parent.add(bone);
    root.updateMatrixWorld(true);
    bone.position.copy(parent.worldToLocal(new Vector3(...place)));
  }
  root.updateMatrixWorld(true);
  return root;
}
