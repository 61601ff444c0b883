/*
 * Swaps the edited model for a ground-aligned copy of a given rig and undoes the swap later.
 * Everything needed for the way back is kept in viewerState.rigPreview: the copy, its mixer and
 * the objects taken out of the scene. Each createRigPreview therefore needs a removeRigPreview
 * before the next one, or the record of the replaced objects is overwritten.
 */
import { AnimationMixer, Box3, Mesh, type Object3D, SkeletonHelper, Vector3 } from 'three';
import { cloneModel, listSkinnedMeshes } from '#board-kit/rig/cloneModel.ts';
import { restPoseMap } from '../display/restPoseMap.ts';
import { discoverBones } from '../loading/discoverBones.ts';
import { controls } from '../page/controls.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';

const previewHeight = 1.8;

export function setClipsHint(text: string) {
  controls.animationClipsHint.textContent = text;
  controls.animationClipsHint.classList.toggle('hidden', text === '');
}

/**
 * The largest side of the box becomes 1.8, and its bottom centre moves to the origin. With the
 * root at the origin, a box 0.9 high from y = -0.1 gets scale 2; the root moves to y = 0.2 and the
 * bottom to 0. A box without extent keeps its scale.
 */
function fitOnGround(root: Object3D) {
  root.updateWorldMatrix(true, true);
  const box = new Box3().setFromObject(root);
  const size = box.getSize(new Vector3());
  const scale = previewHeight / (Math.max(size.x, size.y, size.z) || 1);
  const floor = box.getCenter(new Vector3()).setY(box.min.y);
  root.position.sub(floor).multiplyScalar(scale);
  root.scale.multiplyScalar(scale);
}

/** Shows a copy of the game's default character in place of the model; its mixer plays the game's clips. */
export function createRigPreview(gameRig: Object3D): AnimationMixer {
  const { model, skeletonGroup, autoSkin } = viewerState;
  const root = cloneModel(gameRig);
  root.traverse((node) => {
    // The bounds used for culling do not follow each frame of a clip, so a moving character could
    // vanish while still in view.
    if (node instanceof Mesh) node.frustumCulled = false;
  });
  fitOnGround(root);
  // Only objects directly in the scene are noted, so removal does not add back something that was
  // absent before.
  const replaced = [model, skeletonGroup, ...autoSkin.generated].filter(
    (object): object is Object3D => object?.parent === scene,
  );
  scene.remove(...replaced);

  // The rest pose is recorded before the mixer has moved a bone.
  const bones = discoverBones(root);
  const skeleton = new SkeletonHelper(root);
  const mixer = new AnimationMixer(root);
  viewerState.rigPreview = { root, mixer, bones, rest: restPoseMap(root, bones), skeleton, replaced };
  scene.add(root, skeleton);
  setClipsHint('استخوان‌بندی این مدل با ریگ بازی سازگار نیست. انیمیشن روی کاراکتر پیش‌فرض پخش می‌شود.');
  return mixer;
}

export function removeRigPreview() {
  const preview = viewerState.rigPreview;
  // Without a preview nothing happens, which lets stopAnimation call this every time.
  if (!preview) return;
  const { root, mixer, skeleton, replaced } = preview;
  mixer.stopAllAction();
  mixer.uncacheRoot(root);
  scene.remove(root, skeleton);
  scene.add(...replaced);
  skeleton.dispose();
  for (const mesh of listSkinnedMeshes(root)) mesh.skeleton.dispose();
  viewerState.rigPreview = null;
  setClipsHint('');
}
