/*
 * Swaps the model on stage. Installing first clears all state of the old model, then fills
 * viewerState step by step: meshes and bones, alignment and framing, rest pose and body axes, and
 * after these the animation buttons, overlay, status and bone tree. Later steps read what earlier
 * ones stored, so their order matters. At the end the skin may be improved, and an animation is
 * resumed or started.
 */
import { Mesh, type Object3D, SkinnedMesh } from 'three';
import { removeNumberedOverlay } from '../display/fittedOverlay.ts';
import { disposeXrayMaterials, refreshDisplay } from '../display/refreshDisplay.ts';
import { isAnimationMode } from '../motion/animationModes.ts';
import {
  buildAnimationButtons,
  keepAnimation,
  playAnimation,
  playRestClip,
  resumeAnimation,
} from '../motion/playAnimation.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { startOptions } from '../page/startOptions.ts';
import { setStatusText } from '../page/statusBox.ts';
import { updateSaveButton } from '../saving/saveGameFile.ts';
import { modelViewerEditedKey } from '../saving/saveScene.ts';
import { markSaved, noteChange } from '../saving/unsavedWork.ts';
import { selectBone } from '../skeleton/boneSelection.ts';
import { findBoneByRole } from '../skeleton/bones.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { buildSkeletonOverlay } from '../skeleton/skeletonOverlay.ts';
import { autoSkinModel, updateAutoSkinControls } from '../skinning/autoSkin.ts';
import { removeDisplayOrientationWeights } from '../skinning/displayOrientation.ts';
import { applyHeadBlend } from '../skinning/headBlend.ts';
import { frameModel } from '../stage/camera.ts';
import { gizmo, scene } from '../stage/stage.ts';
import { fileState, viewerState } from '../state.ts';
import { type LoadedModel, listModelTextures } from '../textures/texturePanel.ts';
import { resetWeightEditing } from '../weights/weightEditing.ts';
import { updateModelStatus } from './modelStatus.ts';
import { readBones } from './readBones.ts';
import { releaseModel } from './releaseModel.ts';
import { alignToGameRig, captureRestPose, computeBodyFrame } from './restPose.ts';

/** Removes everything of the shown model. */
function clearModel() {
  // The steps that release things need the old references, so the state fields are emptied only
  // after their contents have been stopped, detached or disposed.
  const state = viewerState;
  removeNumberedOverlay();
  fileState.currentCharacterId = '';
  fileState.gameFileRevision = '';
  updateSaveButton();
  resetWeightEditing();
  markSaved();
  stopAnimation(false);
  // The mixers cache actions per root, so they must let go of the model and the game rig while
  // both are still known.
  if (state.model) state.clipMixer?.uncacheRoot(state.model);
  if (state.gameRig) state.clipRetargeter?.mixer.uncacheRoot(state.gameRig);
  state.clipMixer = null;
  state.clipRetargeter = null;
  gizmo.detach();
  // Generated meshes have a geometry and skeleton of their own, which are disposed here, apart
  // from those of the loaded model.
  for (const mesh of state.autoSkin.generated) {
    mesh.removeFromParent();
    mesh.geometry.dispose();
    mesh.skeleton.dispose();
  }
  state.autoSkin = { active: false, originals: [], generated: [] };
  state.skinReport = null;
  state.skeletonGroup?.removeFromParent();
  disposeXrayMaterials();
  listModelTextures(null, [], () => {});
  if (state.model) {
    state.model.removeFromParent();
    // A mesh may be wearing a display material at this moment, so the recorded original is
    // released instead. This has to happen before originalMaterials is cleared.
    releaseModel(state.model, (mesh) => state.originalMaterials.get(mesh) ?? mesh.material);
  }
  state.model = null;
  state.bones = [];
  state.boneInfo.clear();
  state.skinnedMeshes = [];
  state.meshes = [];
  state.originalMaterials.clear();
  state.skeletonGroup = null;
  state.jointMeshes = [];
  state.boneShapes = [];
  state.body = null;
  state.gltfAnimations = [];
  selectBone(null);
  controls.boneLabels.replaceChildren();
  state.labelEls = [];
}

function readMeshes(root: Object3D) {
  // These are the collections held by viewerState, so adding to them fills the state. clearModel
  // must have emptied them first, or meshes of the old model would remain.
  const { skinnedMeshes, meshes, originalMaterials } = viewerState;
  root.traverse((node) => {
    // A file may contain meshes without vertices.
    if (!(node instanceof Mesh) || !node.geometry.getAttribute('position')) return;
    if (node instanceof SkinnedMesh) skinnedMeshes.push(node);
    // A skinned mesh ends up in both lists.
    meshes.push(node);
    node.frustumCulled = false;
    originalMaterials.set(node, node.material);
  });
}

/**
 * One marked node anywhere in the tree is enough. A traversal cannot stop early, so the first true
 * is kept to the end.
 */
function isEdited(root: Object3D): boolean {
  let found = false;
  root.traverse(({ userData }) => {
    found ||= userData[modelViewerEditedKey] === true;
  });
  return found;
}

interface InstallOptions {
  /** One of the game's own characters: it faces like the default one, and takes over its motion. */
  gameCharacter?: boolean;
  /**
   * Skins the model automatically whatever the skin report and the checkbox say, though not if it
   * has no bones or was already edited.
   */
  forceAutoSkin?: boolean;
}

/**
 * Reads the skin report, so updateModelStatus must have run for this model before.
 */
function improveSkin(root: Object3D, { gameCharacter, forceAutoSkin }: InstallOptions) {
  const { bones, skinReport, skinnedMeshes } = viewerState;
  // An edited model keeps the weights it was saved with.
  if (bones.length === 0 || isEdited(root)) return;
  // Automatic skinning on account of the report needs the checkbox and is not applied to game
  // characters.
  const isIncomplete = !gameCharacter && skinReport?.needsAutoSkin && controls.autoSkinAutomatic.checked;
  if (forceAutoSkin || isIncomplete || startOptions.autoSkin) {
    autoSkinModel();
  } else if (!gameCharacter && findBoneByRole('head') && skinnedMeshes.length > 0) {
    applyHeadBlend();
    refreshDisplay();
  }
}

/** Puts a loaded model on stage in place of the shown one. */
export function installModel(gltf: LoadedModel, label: string, options: InstallOptions = {}) {
  const state = viewerState;
  const root = gltf.scene;
  // Has to be read before clearModel stops the animation. Motion carries over only when a game
  // character replaces a shown model.
  const kept = options.gameCharacter && state.model ? keepAnimation() : null;
  clearModel();
  state.model = root;
  // Copied before alignment and framing, so that the character can later be fitted again from the
  // transform in its file.
  state.sourceTransform = {
    position: root.position.clone(),
    quaternion: root.quaternion.clone(),
    scale: root.scale.clone(),
  };
  readMeshes(root);
  readBones(root);
  // Works on the list that readMeshes has just filled.
  for (const mesh of state.skinnedMeshes) removeDisplayOrientationWeights(mesh);
  if (options.gameCharacter) alignToGameRig(root);
  frameModel(root, { preserveView: kept !== null });
  scene.add(root);
  // The rest pose is captured in world space, so the model must already be turned and framed.
  // computeBodyFrame then reads these rest places.
  captureRestPose();
  state.body = computeBodyFrame();
  state.gltfAnimations = gltf.animations;
  buildAnimationButtons();
  buildSkeletonOverlay();
  refreshDisplay();
  state.modelMeta = { label, animCount: gltf.animations.length };
  updateModelStatus();
  renderBoneTree();

  const hasBones = state.bones.length > 0;
  for (const button of controls.modeButtons) button.disabled = !hasBones;
  controls.dropHint.classList.add('hidden');
  updateAutoSkinControls();
  improveSkin(root, options);
  controls.exportGlb.disabled = false;
  setStatusText(controls.exportState, 'آماده‌ی خروجی.');
  // The callback runs when a texture is changed: it records unsaved work, leaves a running
  // preview, and discards the x-ray materials before the display is refreshed.
  listModelTextures(gltf, state.originalMaterials.values(), () => {
    noteChange();
    if (state.rigPreview) stopAnimation(true);
    disposeXrayMaterials();
    refreshDisplay();
  });
  // A carried-over animation comes first, then the one from the start options if the model has
  // bones, and last the rest clip for a game character.
  if (kept) resumeAnimation(kept);
  else if (hasBones && isAnimationMode(startOptions.animation)) playAnimation(startOptions.animation);
  else if (options.gameCharacter) playRestClip();
}
