/*
 * Exports the shown model as a rigged GLB download when its button is clicked. The handler checks
 * for a model and for weights, shows progress, builds the rig and its clips, encodes them and
 * hands the blob to the browser. Another model can be loaded during the waits, so the handler
 * compares the current model with the one it started on before it touches the status or the button
 * again.
 */
import { downloadBlob } from '#ui/download.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { escapeHtml } from '../page/escapeHtml.ts';
import { setStatusMarkup, setStatusText } from '../page/statusBox.ts';
import { keepPose } from '../skeleton/bonePose.ts';
import { isWeighted } from '../skinning/skinSlots.ts';
import { viewerState } from '../state.ts';
import { bakeMotions, bakeOwnClips } from './bakeClips.ts';
import { encodeGlb } from './encodeGlb.ts';
import { exportFileName } from './exportFileName.ts';
import { buildExportRig } from './exportRig.ts';
import { countChanges, markSaved } from './unsavedWork.ts';

/** Builds the scene and the clips of the download; the model keeps its pose. */
function buildExport() {
  const restorePose = keepPose();
  try {
    // The rig comes first: building it puts the bones at rest, and both bakers record through its
    // sample function.
    const rig = buildExportRig();
    const clips = [
      ...(controls.exportBake.checked
        ? bakeMotions(rig.sample, controls.animationAmplitude.valueAsNumber)
        : []),
      ...(controls.exportOwnClips.checked ? bakeOwnClips(rig.sample) : []),
    ];
    return { ...rig, clips };
  } finally {
    restorePose();
  }
}

async function exportRiggedGlb() {
  const { model, modelMeta } = viewerState;
  if (!model) return;
  if (viewerState.rigPreview) stopAnimation(true);
  // One weighted mesh is enough, as the rig builder ties a mesh without weights wholly to the bone
  // it hangs under.
  if (!viewerState.meshes.some(isWeighted)) {
    setStatusText(controls.exportState, 'مش وزن‌دهی نشده است — اول «اعمال اسکین خودکار» را بزنید.', 'err');
    return;
  }
  const isStillShown = () => viewerState.model === model;
  controls.exportGlb.disabled = true;
  setStatusText(controls.exportState, 'در حال ساخت فایل GLB…');
  // The browser shows the text before the work begins.
  await new Promise((resolve) => setTimeout(resolve, 30));
  if (!isStillShown()) return;
  // Taken before the build, so that markSaved gets the count of the exported state and not one
  // that includes edits made during encoding.
  const changes = countChanges();
  try {
    const { exportScene, bones, meshes, clips } = buildExport();
    const file = await encodeGlb(exportScene, clips);
    const name = exportFileName(modelMeta.label);
    // The download goes ahead even if another model is shown by now; only the saved mark and the
    // status are skipped.
    downloadBlob(file, name);
    if (!isStillShown()) return;
    markSaved(changes);
    // These names come from the model and go into markup, so they are escaped first.
    const meshNames = meshes.map((mesh) => escapeHtml(mesh.name)).join('، ');
    const size = Math.round(file.size / 1024);
    setStatusMarkup(
      controls.exportState,
      `✅ <b dir="ltr">${escapeHtml(name)}</b> (${size} KB) — rig با ${bones.length} استخوان • مش: ${meshNames} • ` +
        `${clips.length} انیمیشن`,
      'ok',
    );
  } catch (error) {
    console.error(error);
    const reason = error instanceof Error ? error.message : String(error);
    if (isStillShown()) setStatusText(controls.exportState, `خطا در خروجی: ${reason}`, 'err');
  } finally {
    if (isStillShown()) controls.exportGlb.disabled = false;
  }
}

export function wireExport() {
  controls.exportGlb.addEventListener('click', () => void exportRiggedGlb());
}
