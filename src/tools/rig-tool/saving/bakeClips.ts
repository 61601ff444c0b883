import { type AnimationClip, AnimationMixer, LoopOnce } from 'three';
import { animationModes, isAnimationMode } from '../motion/animationModes.ts';
import { applyBodyPose, buildProceduralPose } from '../motion/proceduralPose.ts';
import { viewerState } from '../state.ts';
import type { ExportSkeleton } from './exportSkeleton.ts';

/** Records the test motions over one cycle each. */
export function bakeMotions(sample: ExportSkeleton['sample'], amplitude: number): AnimationClip[] {
  return Object.entries(animationModes).flatMap(([mode, { period, bake }]) => {
    if (!bake || !isAnimationMode(mode)) return [];
    return [sample(mode, period, (time) => applyBodyPose(buildProceduralPose(mode, time, amplitude), 1))];
  });
}

/** Carries the file's own clips over to the new bones. */
export function bakeOwnClips(sample: ExportSkeleton['sample']): AnimationClip[] {
  const model = viewerState.model!;
  const mixer = new AnimationMixer(model);
  const clips = viewerState.gltfAnimations.map((clip) => {
    const action = mixer.clipAction(clip).setLoop(LoopOnce, 1);
    // A looping clip would wrap around to its first pose at the last frame.
    action.clampWhenFinished = true;
    const duration = Math.max(clip.duration, 1 / 30);
    const baked = sample(clip.name || 'anim', duration, (time) => {
      // The mixer leaves out values that are the same as in the frame before, unless the clip starts anew.
      action.stop().play();
      mixer.setTime(time);
    });
    action.stop();
    mixer.uncacheAction(clip);
    return baked;
  });
  mixer.uncacheRoot(model);
  return clips;
}
