import type { AnimationClip } from 'three';

/** Finds a clip by name, ignoring upper and lower case. */
export function findClip(clips: readonly AnimationClip[], name: string): AnimationClip | undefined {
  const wanted = name.toLowerCase();
  return clips.find((clip) => clip.name.toLowerCase() === wanted);
}
