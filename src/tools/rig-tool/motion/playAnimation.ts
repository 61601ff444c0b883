import type { AnimationClip } from 'three';
import type { AnimationMode } from '../state.ts';

/** Lists the game's clips for the new model. */
export function buildAnimationButtons() {}

/** Starts a test motion, or a clip at a time in seconds. */
export function playAnimation(_target: AnimationMode | AnimationClip, _start = 0) {}

/** Holds the standing pose of the game's characters. */
export function playRestClip() {}

/** What plays now and at which time, to go on with it on the next model. */
export interface KeptAnimation {
  mode: AnimationMode | AnimationClip;
  clipTime: number;
  animTime: number;
  animElapsed: number;
}

export function keepAnimation(): KeptAnimation | null {
  return null;
}

export function resumeAnimation(_kept: KeptAnimation) {}

export function wireAnimations() {}
