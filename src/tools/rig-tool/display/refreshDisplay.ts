/*
 * Brings the stage in line with the display controls: mesh visibility, materials, weight colours,
 * ground marks, skeleton and bone names. Each run picks the materials anew from
 * `originalMaterials`, so the modes replace one another and never stack. It can therefore run
 * after any change, whichever control caused it.
 */
import { DoubleSide, type Material, MeshBasicMaterial } from 'three';
import { cloneMaterialWithPatch } from '#board-kit/materials/materialPatch.ts';
import { controls } from '../page/controls.ts';
import { markSwitch } from '../page/markSwitch.ts';
import { groundMarks } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { clearWeightPaint, paintBoneWeights } from './weightPaint.ts';

/**
 * Takes its colours from the geometry's `color` attribute, which `paintBoneWeights` fills, so one
 * material serves all meshes.
 */
const weightPaintMaterial = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });

/** See-through copies by the id of their material; meshes that share a material share its copy. */
const xrayMaterials = new Map<string, Material>();

/**
 * The copy is made at the first request and then reused, so later changes of the material do not
 * reach it until `disposeXrayMaterials` empties the map.
 */
function xrayOf(material: Material): Material {
  let copy = xrayMaterials.get(material.uuid);
  if (!copy) {
    copy = cloneMaterialWithPatch(material);
    copy.transparent = true;
    copy.opacity = 0.3;
    copy.depthWrite = false;
    xrayMaterials.set(material.uuid, copy);
  }
  return copy;
}

/** Applies all display options to the shown model. */
export function refreshDisplay() {
  const state = viewerState;
  const isPainted = controls.weightPaint.checked && state.model !== null;
  controls.weightPaintLegend.classList.toggle('hidden', !isPainted);
  // This may run with nothing painted, as geometries without remembered colours are skipped.
  if (!isPainted) clearWeightPaint();

  let shownAs = (material: Material) => material;
  // Weight painting takes precedence when x-ray is switched on as well.
  if (isPainted) shownAs = () => weightPaintMaterial;
  else if (controls.xray.checked) shownAs = xrayOf;
  for (const mesh of state.meshes) {
    mesh.visible = controls.showMesh.checked;
    if (isPainted) paintBoneWeights(mesh, state.selectedBone);
    // Starting from `mesh.material` alone would make copies of copies, since that may already be a
    // see-through one. It serves only meshes without a recorded original.
    const own = state.originalMaterials.get(mesh) ?? mesh.material;
    // A list of materials stays a list of the same length, because the geometry's groups refer to
    // its entries by index.
    mesh.material = Array.isArray(own) ? own.map(shownAs) : shownAs(own);
  }

  for (const mark of groundMarks) mark.visible = controls.showGrid.checked;
  if (state.skeletonGroup) state.skeletonGroup.visible = controls.showSkeleton.checked;
  state.showBoneNames = controls.showBoneNames.checked;
  // Only removes the labels; `updateBoneLabels` builds them again once names are wanted.
  if (!state.showBoneNames) controls.boneLabels.replaceChildren();
}

/** Drops the see-through copies, as materials have changed. */
export function disposeXrayMaterials() {
  // A mesh may still hold one of these copies until `refreshDisplay` assigns its material anew.
  for (const material of xrayMaterials.values()) material.dispose();
  xrayMaterials.clear();
}

export function wireDisplay() {
  const { showMesh, xray, wireframe, showSkeleton, showBoneNames, showGrid, boneSize, weightPaint } =
    controls;
  const options = [showMesh, xray, wireframe, showSkeleton, showBoneNames, showGrid, boneSize, weightPaint];
  for (const option of options) option.addEventListener('input', refreshDisplay);

  for (const box of [weightPaint, showBoneNames]) box.addEventListener('change', () => markSwitch(box));
}
