import { viewerState } from '../state.ts';

export function resetBonesToRest() {
  for (const [bone, { rest, restPos }] of viewerState.boneInfo) {
    bone.quaternion.copy(rest);
    bone.position.copy(restPos);
  }
}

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
