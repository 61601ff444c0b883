import { viewerState } from '../state.ts';

/** Remembers the pose of the model's bones; returns what puts it back. */
export function keepPose(): () => void {
  const pose = viewerState.bones.map((bone) => ({
    bone,
    quaternion: bone.quaternion.clone(),
    position: bone.position.clone(),
  }));
  return () => {
    for (const { bone, quaternion, position } of pose) {
      bone.quaternion.copy(quaternion);
      bone.position.copy(position);
    }
  };
}
