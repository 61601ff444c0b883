import type { AnimationClip } from 'three';

/** The clip of a name, whatever its capitals. */
export function findClip(clips: readonly AnimationClip[], name: string): AnimationClip | undefined {
  const wanted = name.toLowerCase();
  return clips.find((clip) => clip.name.toLowerCase() === wanted);
}
