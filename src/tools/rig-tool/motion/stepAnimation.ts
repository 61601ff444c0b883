/*
 * Advances the current animation by one frame: test motions, named by a string, are computed here
 * from the sliders, while clips are handed to the mixer or retargeter that plays them.
 */
import { controls } from '../page/controls.ts';
import { type AnimationMode, viewerState } from '../state.ts';
import { applyBodyPose, type BoneAxis, buildProceduralPose, setWaveRotation } from './proceduralPose.ts';

/** Seconds in which a test motion takes over from the pose before it. */
const blendTime = 0.6;
const blendSpeed = 9;

function stepMotion(mode: AnimationMode, seconds: number) {
  const state = viewerState;
  const amplitude = controls.animationAmplitude.valueAsNumber;
  // Motion time follows the speed slider, but the blend is timed in real seconds, so its length
  // stays the same at any speed.
  state.animTime += seconds * controls.animationSpeed.valueAsNumber;
  state.animElapsed += seconds;
  if (mode === 'wave') {
    const axis = controls.waveAxis.value as BoneAxis;
    for (const [index, bone] of state.bones.entries()) {
      const { norm } = state.boneInfo.get(bone)!;
      if (norm === 'root' || norm === 'pelvis') continue;
      setWaveRotation(bone, axis, Math.sin(2 * state.animTime + 0.5 * index) * 0.35 * amplitude);
    }
    return;
  }
  // The share depends on the frame's length: at 1/60 s it is 1 - exp(-0.15), about 0.14 of the
  // remaining way. After blendTime the pose is set exactly.
  const weight = state.animElapsed < blendTime ? 1 - Math.exp(-blendSpeed * seconds) : 1;
  applyBodyPose(buildProceduralPose(mode, state.animTime, amplitude), weight);
}

export function stepAnimation(seconds: number) {
  const { animMode, staticPoseRotations, clipRetargeter, rigPreview, clipMixer, body } = viewerState;
  if (!animMode || staticPoseRotations) return;
  if (typeof animMode === 'string') {
    if (body) stepMotion(animMode, seconds);
    return;
  }
  const step = seconds * controls.animationSpeed.valueAsNumber;
  // A retargeter comes first, then the preview's mixer, then the model's own; only one of them is
  // advanced.
  (clipRetargeter ?? rigPreview?.mixer ?? clipMixer)?.update(step);
}
