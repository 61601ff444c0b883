/*
 * Loads the numbered mesh when it is first wanted, makes it see-through and keeps a copy of it on
 * the skeleton that is shown. Ticking the box only starts the loading. `syncNumberedOverlay` does
 * the rest from the current state, so it must run again after a load, a change of model or a new
 * pose.
 */
import { type Material, Mesh, type Object3D, SkinnedMesh } from 'three';
import { cloneMaterialWithPatch } from '#board-kit/materials/materialPatch.ts';
import { fetchGameCharacter } from '../loading/gameCharacter.ts';
import { controls } from '../page/controls.ts';
import { removeDisplayOrientationWeights } from '../skinning/displayOrientation.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { createNumberedOverlay, removeNumberedOverlay, shownOverlay } from './fittedOverlay.ts';

/** The game character whose texture numbers the parts of the body. */
const numberedCharacter = 'aqua_wave_uv';

/**
 * A template that is not put on stage itself; each overlay is a copy of it. It stays null after a
 * failed load, so ticking the box again makes another attempt.
 */
let numberedModel: Object3D | null = null;
let isLoading = false;

/**
 * Without the depth test the mesh also shows where it lies inside the character, and without depth
 * writes its own parts do not hide each other. The changes go to a copy, so the given material
 * keeps its settings.
 */
function seeThrough(material: Material): Material {
  const copy = cloneMaterialWithPatch(material);
  copy.transparent = true;
  copy.opacity = 0.3;
  copy.depthWrite = false;
  copy.depthTest = false;
  copy.forceSinglePass = true;
  return copy;
}

async function loadNumberedModel() {
  const status = controls.numberedOverlayStatus;
  isLoading = true;
  status.textContent = 'در حال بارگذاری مش شماره‌دار…';
  try {
    const { scene: model } = await fetchGameCharacter(numberedCharacter);
    model.traverse((node) => {
      if (!(node instanceof Mesh)) return;
      // The bones carry the vertices away from the bounds that culling would test, which could
      // hide a visible mesh.
      node.frustumCulled = false;
      node.renderOrder = 2;
      node.material = Array.isArray(node.material)
        ? node.material.map(seeThrough)
        : seeThrough(node.material);
      if (node instanceof SkinnedMesh) removeDisplayOrientationWeights(node);
    });
    numberedModel = model;
    status.classList.add('hidden');
  } catch (error) {
    console.error(error);
    status.textContent = 'بارگذاری مش شماره‌دار انجام نشد.';
    // The message shows only if the overlay is still wanted, so this reads the box before it is
    // cleared. Clearing it in code fires no `change` event, so the message stays.
    status.classList.toggle('hidden', !controls.numberedOverlay.checked);
    controls.numberedOverlay.checked = false;
  } finally {
    isLoading = false;
  }
}

function toggleNumberedOverlay() {
  const isWanted = controls.numberedOverlay.checked;
  // `isLoading` is set before the first `await`, so the status line below already sees it, and a
  // quick second tick starts no second load.
  if (isWanted && !numberedModel && !isLoading) void loadNumberedModel();
  controls.numberedOverlayStatus.classList.toggle('hidden', !isWanted || !isLoading);
}

/** Lays the numbered mesh over the shown skeleton. */
export function syncNumberedOverlay() {
  const { rigPreview, model, bones, boneInfo } = viewerState;
  const driver = rigPreview?.root ?? model;
  // An overlay is fitted to one driver. When a preview starts or ends or the model changes, it is
  // removed here and built anew below.
  if (shownOverlay.current && shownOverlay.current.driver !== driver) removeNumberedOverlay();
  const isWanted = controls.numberedOverlay.checked && controls.showMesh.checked;
  if (driver && isWanted && numberedModel && !shownOverlay.current) {
    // Rest poses and bones must come from the same skeleton: both from the preview, or both from
    // the model.
    const rests = rigPreview?.rest ?? boneInfo;
    shownOverlay.current = createNumberedOverlay(numberedModel, driver, rigPreview?.bones ?? bones, rests);
    scene.add(shownOverlay.current.root);
  }
  const overlay = shownOverlay.current;
  if (!overlay) return;
  // An unwanted overlay is only hidden, so showing it again needs no new fit.
  overlay.root.visible = isWanted;
  if (!isWanted) return;
  rigPreview?.root.updateMatrixWorld();
  overlay.applyPose();
}

export function wireNumberedOverlay() {
  controls.numberedOverlay.addEventListener('change', toggleNumberedOverlay);
}
