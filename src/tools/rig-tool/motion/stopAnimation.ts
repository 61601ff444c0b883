import { controls } from '../page/controls.ts';
import { resetBonesToRest } from '../skeleton/bonePose.ts';
import { viewerState } from '../state.ts';
import { removeRigPreview } from './rigPreview.ts';

/** Marks the buttons of the current motion and names it in the viewport. */
export function showAnimationState(label = 'ایستا') {
  const { animMode } = viewerState;
  for (const button of controls.modeButtons) {
    button.classList.toggle('active', button.dataset.mode === animMode);
  }
  const clips = viewerState.gameAnimations ?? [];
  for (const [index, button] of [...controls.animationClips.children].entries()) {
    const isPlaying = animMode !== null && clips[index] === animMode;
    button.classList.toggle('active', isPlaying);
    button.setAttribute('aria-pressed', String(isPlaying));
  }
  controls.animationState.textContent = `حالت: ${label}`;
}

/** Ends every motion; with `reset` the bones return to their rest pose. */
export function stopAnimation(reset: boolean) {
  removeRigPreview();
  viewerState.clipMixer?.stopAllAction();
  viewerState.clipRetargeter?.mixer.stopAllAction();
  viewerState.animMode = null;
  viewerState.staticPoseRotations = null;
  showAnimationState();
  if (reset) resetBonesToRest();
}
