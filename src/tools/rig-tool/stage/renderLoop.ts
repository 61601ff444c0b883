/*
 * Runs the frame loop: it advances motion, brings the model's matrices up to date, refreshes what
 * is drawn over the model, settles the camera and renders. One call to renderFrame starts it, and
 * a second would start another loop beside it.
 */
import { updateBoneLabels } from '../display/boneLabels.ts';
import { syncNumberedOverlay } from '../display/numberedOverlay.ts';
import { updateWireframeOverlays } from '../display/wireframe.ts';
import { updateGunPreview } from '../motion/gunPreview.ts';
import { stepAnimation } from '../motion/stepAnimation.ts';
import { controls } from '../page/controls.ts';
import { updateSkeletonOverlay } from '../skeleton/skeletonOverlay.ts';
import { viewerState } from '../state.ts';
import { updateVertexMarkers } from '../weights/vertexMarkers.ts';
import { flyStep } from './flight.ts';
import { activeCamera, orbit, renderer, scene } from './stage.ts';
import { stepViewSnap } from './viewSnap.ts';

const longestStep = 0.1;
const frameRateEvery = 0.5;

let lastFrame = performance.now();
let countedSeconds = 0;
let countedFrames = 0;

function showFrameRate(seconds: number) {
  countedSeconds += seconds;
  countedFrames += 1;
  if (countedSeconds < frameRateEvery) return;
  controls.frameRate.textContent = `${Math.round(countedFrames / countedSeconds)} fps`;
  countedSeconds = 0;
  countedFrames = 0;
}

export function renderFrame(now = performance.now()) {
  requestAnimationFrame(renderFrame);
  // The browser's frame time can lie before the clock reading that lastFrame began with, hence the
  // floor of zero.
  const elapsed = Math.max((now - lastFrame) / 1000, 0);
  // After a pause of 3 seconds motion goes on by 0.1, while the frame rate counts the full time.
  const seconds = Math.min(elapsed, longestStep);
  lastFrame = now;

  stepAnimation(seconds);
  const { model, rigPreview } = viewerState;
  if (rigPreview) {
    rigPreview.root.visible = controls.showMesh.checked;
    rigPreview.skeleton.visible = controls.showSkeleton.checked;
  }
  flyStep(seconds);
  model?.updateMatrixWorld(true);
  updateGunPreview();
  syncNumberedOverlay();
  updateSkeletonOverlay();
  updateBoneLabels();
  updateVertexMarkers();
  stepViewSnap(seconds);
  // The snap only moves the camera; this update turns it towards the target.
  orbit.update();
  updateWireframeOverlays();
  renderer.render(scene, activeCamera());
  showFrameRate(elapsed);
}
