/*
 * Swaps the model's meshes for copies with weights computed from bone distances, and swaps them
 * back. While active, viewerState.meshes holds the copies and autoSkin keeps both lists; the
 * originals are merely hidden, so reverting can show them again. Applying anew always reverts
 * first, which is how a new sharpness takes effect. The page is refreshed after the lists are set,
 * because the buttons and the status text are derived from them.
 */
import { type Bone, Skeleton } from 'three';
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { clearWeightPaint } from '../display/weightPaint.ts';
import { updateModelStatus } from '../loading/modelStatus.ts';
import { playAnimation } from '../motion/playAnimation.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { setStatusText } from '../page/statusBox.ts';
import { wireReadout } from '../page/wireReadout.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { createBoundCopy } from './boundCopy.ts';
import { createDistanceWeights, listSkinBones } from './distanceWeights.ts';
import { fixLimbWeights } from './limbFix.ts';
import { isWeighted } from './skinSlots.ts';

function refreshPage() {
  refreshDisplay();
  updateModelStatus();
  renderBoneTree();
  updateAutoSkinControls();
}

/** Replaces the model's meshes by copies that are bound to the nearest bones. */
export function autoSkinModel() {
  const state = viewerState;
  if (!state.model || state.bones.length === 0 || state.meshes.length === 0) return;
  // Noted before the stops below, so that the same motion can start again on the new meshes.
  const motion = state.animMode;
  clearWeightPaint();
  // Makes state.meshes the model's own meshes again; otherwise a second run would copy the copies.
  // The page is refreshed once at the end instead.
  revertAutoSkin(false);
  stopAnimation(true);
  state.selectedOffset.set(0, 0, 0);
  // The new skeleton takes its inverse bind matrices from the bones' current world matrices, so
  // these must match the pose left by the stop above.
  state.model.updateMatrixWorld(true);
  const bones = listSkinBones();
  if (bones.length === 0) return;

  const sharpness = controls.autoSkinSharpness.valueAsNumber;
  const bind = createDistanceWeights(bones, sharpness);
  // One skeleton serves all copies, so a bone moves them together.
  const skeleton = new Skeleton(bones as Bone[]);
  const originals = state.meshes;
  const generated = originals.map((source) => {
    // The map is asked first because a display mode may have put another material on the mesh.
    const material = state.originalMaterials.get(source) ?? source.material;
    const copy = createBoundCopy(source, material, skeleton, bind);
    state.originalMaterials.set(copy, material);
    source.visible = false;
    // The copies hang in the scene and not below the model, so reverting has to take them out one
    // by one.
    scene.add(copy);
    return copy;
  });
  state.autoSkin = { active: true, originals, generated };
  state.meshes = generated;
  refreshPage();
  if (motion) playAnimation(motion);
}

/** Shows the model's own meshes again. */
function revertAutoSkin(refresh = true) {
  const state = viewerState;
  const { active, originals, generated } = state.autoSkin;
  if (!active) return;
  // Comes first, while the copies are still the current meshes.
  if (state.rigPreview) stopAnimation(true);
  clearWeightPaint();
  for (const mesh of generated) {
    mesh.removeFromParent();
    // Geometries belong to the copies and are released with them. The materials are shared with
    // the originals, so they are only dropped from the map.
    mesh.geometry.dispose();
    mesh.skeleton.dispose();
    state.originalMaterials.delete(mesh);
  }
  for (const mesh of originals) mesh.visible = true;
  state.meshes = originals;
  state.autoSkin = { active: false, originals: [], generated: [] };
  if (refresh) refreshPage();
}

function describeState(): string {
  const { model, autoSkin, skinReport } = viewerState;
  if (!model) return 'مدلی بارگذاری نشده است.';
  // Comes before the check of the rig, so an active replacement is reported even for a model that
  // needed it.
  if (autoSkin.active) return `فعال — ${autoSkin.generated.length} مش با وزن‌های تقریبی جایگزین شد.`;
  if (skinReport?.needsAutoSkin) {
    return 'غیرفعال — ریگ این مدل ناقص است؛ برای تست حرکت می‌توانید اسکین خودکار را اعمال کنید.';
  }
  return 'غیرفعال — مدل ریگ معتبر دارد.';
}

export function updateAutoSkinControls() {
  const { bones, meshes, autoSkin } = viewerState;
  controls.autoSkin.disabled = bones.length === 0 || meshes.length === 0;
  controls.autoSkin.classList.toggle('active', autoSkin.active);
  controls.autoSkinRevert.disabled = !autoSkin.active;
  // Looks at the current meshes, so applying the automatic skin can enable this button for a model
  // without weights.
  controls.fixLimbs.disabled = !meshes.some(isWeighted);
  setStatusText(controls.autoSkinState, describeState());
}

function showLimbFix() {
  // The result is the number of changed vertices; 0 leads to the message that nothing was found.
  const changed = fixLimbWeights();
  setStatusText(
    controls.autoSkinState,
    changed > 0
      ? `وزن اندام‌ها اصلاح شد — ${changed} رأس (شکم/زیربغل) از Thigh/UpperArm جدا شدند.`
      : 'رأسی برای اصلاح پیدا نشد.',
  );
}

export function wireAutoSkin() {
  controls.autoSkin.addEventListener('click', autoSkinModel);
  // Wrapped so that the click event is not passed as the refresh argument.
  controls.autoSkinRevert.addEventListener('click', () => revertAutoSkin());
  wireReadout(controls.autoSkinSharpness, controls.autoSkinSharpnessValue, 1);
  controls.autoSkinSharpness.addEventListener('input', () => {
    // Each slider step computes the weights anew, but moving the slider never switches the
    // automatic skin on.
    if (viewerState.autoSkin.active) autoSkinModel();
  });
  controls.autoSkinAutomatic.addEventListener('change', () => {
    const { skinReport, autoSkin } = viewerState;
    // Ticking the box acts at once on a model that needs it and does not have it yet. Unticking
    // does not revert anything.
    if (controls.autoSkinAutomatic.checked && skinReport?.needsAutoSkin && !autoSkin.active) autoSkinModel();
  });
  controls.fixLimbs.addEventListener('click', showLimbFix);
}
