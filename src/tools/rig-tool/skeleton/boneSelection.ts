/*
 * Keeps the selected bone, its rotation sliders and the gizmo in step. The shared value is
 * selectedOffset, the bone's turn in radians relative to a base rotation: sliders write it and it
 * is applied to the bone, while gizmo drags and resets change the bone and the offset is read back
 * from it. Selections from the tree, the stage and the Escape key all go through selectBone, which
 * also updates the panel, the tree row and the weight display.
 */
import { Euler, MathUtils, Quaternion } from 'three';
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { describeInfluence } from '../loading/skinReport.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { markSwitch } from '../page/markSwitch.ts';
import { gizmo } from '../stage/stage.ts';
import { type BoneNode, viewerState } from '../state.ts';
import { nodeNameOf } from './bones.ts';
import { showSelectedRow } from './boneTree.ts';

const axes = ['x', 'y', 'z'] as const;

/** The rotation that counts as 0 on the sliders. */
const baseRotationOf = (bone: BoneNode): Quaternion =>
  viewerState.staticPoseRotations?.get(bone) ?? viewerState.boneInfo.get(bone)!.rest;

/**
 * Rounds for display only: an offset of 0.5 radians shows as 29°, and selectedOffset keeps the
 * exact value.
 */
function showAngles() {
  for (const axis of axes) {
    const degrees = Math.round(MathUtils.radToDeg(viewerState.selectedOffset[axis]));
    controls.rotation[axis].value = String(degrees);
    controls.rotationValue[axis].textContent = `${degrees}°`;
  }
}

function syncRotationSliders() {
  const { selectedBone, selectedOffset } = viewerState;
  if (!selectedBone) return;
  // Solves bone = base * turn for the turn, the reverse of applyRotationSliders. The clone is
  // needed because invert works in place and would change the stored base rotation.
  const turn = baseRotationOf(selectedBone).clone().invert().multiply(selectedBone.quaternion);
  selectedOffset.copy(new Euler().setFromQuaternion(turn));
  showAngles();
}

function applyRotationSliders() {
  const { selectedBone, selectedOffset } = viewerState;
  if (!selectedBone) return;
  const turn = new Quaternion().setFromEuler(selectedOffset);
  // Rebuilt from the base each time, so repeated slider events do not add up. With the turn on the
  // right, it acts in the axes of the base rotation.
  selectedBone.quaternion.copy(baseRotationOf(selectedBone)).multiply(turn);
}

/** The gizmo stays away while the weight tool takes the clicks. */
export function attachGizmo() {
  const { selectedBone } = viewerState;
  if (selectedBone && controls.showGizmo.checked && !controls.weightTool.checked) gizmo.attach(selectedBone);
  else gizmo.detach();
}

export function selectBone(bone: BoneNode | null) {
  viewerState.selectedBone = bone;
  // Zeroed before the sliders are shown: without a bone syncRotationSliders returns early, and the
  // old angles would stay on the page.
  viewerState.selectedOffset.set(0, 0, 0);
  for (const axis of axes) controls.rotation[axis].disabled = !bone;
  controls.resetBone.disabled = !bone;
  showAngles();
  controls.selectedBoneName.textContent = bone ? nodeNameOf(bone) : '—';
  controls.selectedBoneInfluence.textContent = describeInfluence(bone);
  showSelectedRow();
  if (controls.weightPaint.checked) refreshDisplay();
  // A static pose may stay, since its rotations serve as the zero of the sliders. Any other motion
  // is stopped before the bone is turned by hand.
  if (bone && viewerState.animMode && !viewerState.staticPoseRotations) stopAnimation(true);
  // Comes after the possible stop, so that the sliders show the rotation the bone has from then
  // on.
  syncRotationSliders();
  attachGizmo();
}

function setGizmoSpace() {
  gizmo.setSpace(controls.gizmoWorld.checked ? 'world' : 'local');
  markSwitch(controls.gizmoWorld);
}

function pressKey({ key, code, target }: KeyboardEvent) {
  // The sliders are inputs too, so Escape and Q do nothing while one of them has the focus.
  if (target instanceof HTMLInputElement || target instanceof HTMLSelectElement) return;
  if (key === 'Escape') selectBone(null);
  // The code names the physical key and works when the keyboard layout yields another letter
  // there; the key covers layouts with Q in another place.
  const isSpaceKey = code === 'KeyQ' || key.toLowerCase() === 'q';
  if (!isSpaceKey || !viewerState.selectedBone) return;
  controls.gizmoWorld.checked = !controls.gizmoWorld.checked;
  // Setting checked from code fires no change event, so the listener's work is done here.
  setGizmoSpace();
}

export function wireBoneSelection() {
  controls.boneTree.addEventListener('click', ({ target }) => {
    const row = target instanceof Element ? target.closest<HTMLElement>('.bone-row') : null;
    // The row carries the bone's index in viewerState.bones, written by makeBranch.
    if (row) selectBone(viewerState.bones[Number(row.dataset.bone)]!);
  });
  for (const axis of axes) {
    const slider = controls.rotation[axis];
    slider.addEventListener('input', () => {
      controls.rotationValue[axis].textContent = `${slider.value}°`;
      // Only this axis changes; the other two keep their unrounded values.
      viewerState.selectedOffset[axis] = MathUtils.degToRad(slider.valueAsNumber);
      applyRotationSliders();
    });
  }
  controls.resetBone.addEventListener('click', () => {
    const { selectedBone } = viewerState;
    // Goes back to the same base as the sliders, which is the static pose if there is one and the
    // rest pose otherwise. The sync then shows zeros.
    selectedBone?.quaternion.copy(baseRotationOf(selectedBone));
    syncRotationSliders();
  });
  controls.showGizmo.addEventListener('change', attachGizmo);
  controls.gizmoWorld.addEventListener('change', setGizmoSpace);
  gizmo.addEventListener('objectChange', syncRotationSliders);
  window.addEventListener('keydown', pressKey);
}
