/*
 * Plays each clip on a clone of the base model, lets the retarget driver pose a clone of the skin,
 * and samples the skin's bones into new clips. The baked clips and a root group turned to the
 * base's facing are cached per pair of models. Callers receive their own clone of that root, but
 * share the array of clips.
 */
import {
  AnimationClip,
  type Bone,
  Group,
  Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  Vector3,
  VectorKeyframeTrack,
} from 'three';
import { chestNodeName, handRightNodeName, headNodeName, normalizeBoneName } from './boneNames.ts';
import { cloneModel, listBones, listSkinnedMeshes } from './cloneModel.ts';
import { type BoneRest, createRetargetDriver, type RetargetDriver } from './retargetDriver.ts';

interface RetargetedSkin {
  root: Group;
  clips: AnimationClip[];
}

/** Cache by base model, then skin model. */
const retargetedSkins = new WeakMap<Object3D, WeakMap<Object3D, RetargetedSkin>>();

const samplesPerSecond = 30;
const up = new Vector3(0, 1, 0);

const markers: readonly [boneName: string, nodeName: string][] = [
  ['r hand', handRightNodeName],
  ['spine1', chestNodeName],
  ['head', headNodeName],
];

/** Clones the skin and converts the base's clips to its bones; null when the skeletons do not match. */
export function retargetSkinClips(
  base: Object3D,
  skin: Object3D,
  clips: readonly AnimationClip[],
): Object3D | null {
  // The clips are not part of the key: a pair keeps those baked on its first successful call. A
  // failed match is not stored and is tried again.
  const skins = retargetedSkins.get(base) ?? new WeakMap<Object3D, RetargetedSkin>();
  retargetedSkins.set(base, skins);
  const retargeted = skins.get(skin) ?? retarget(base, skin, clips);
  if (!retargeted) return null;
  skins.set(skin, retargeted);
  const root = cloneModel(retargeted.root);
  root.animations = retargeted.clips;
  return root;
}

function readRest(bone: Bone): BoneRest & { quaternion: Quaternion } {
  return {
    worldPosition: bone.getWorldPosition(new Vector3()),
    worldQuaternion: bone.getWorldQuaternion(new Quaternion()),
    position: bone.position.clone(),
    quaternion: bone.quaternion.clone(),
  };
}

const indexByName = (bones: readonly Bone[]) =>
  new Map(bones.map((bone) => [normalizeBoneName(bone.name), bone]));

/**
 * Angle around the vertical axis of the line from the left to the right thigh. With the right
 * thigh 0.2 further along negative x and equal z it is -π/2.
 */
function facingOf(bones: ReadonlyMap<string, Bone>): number | null {
  const left = bones.get('l thigh')?.getWorldPosition(new Vector3());
  const right = bones.get('r thigh')?.getWorldPosition(new Vector3());
  return left && right ? Math.atan2(right.x - left.x, right.z - left.z) : null;
}

function retarget(
  baseModel: Object3D,
  skinModel: Object3D,
  clips: readonly AnimationClip[],
): RetargetedSkin | null {
  const base = cloneModel(baseModel);
  const skin = cloneModel(skinModel);
  const meshes = listSkinnedMeshes(skin);
  for (const mesh of meshes) mesh.frustumCulled = false;
  base.updateWorldMatrix(true, true);
  skin.updateWorldMatrix(true, true);
  const baseBones = listBones(base);
  const skinBones = listBones(skin);
  // Must be read before the driver moves any bone: it measures against these values, and they are
  // put back after baking.
  const rests = new Map(skinBones.map((bone) => [bone, readRest(bone)]));

  const driver = createRetargetDriver(base, baseBones, skinBones, rests, ({ name }) =>
    normalizeBoneName(name),
  );
  const baseIndex = indexByName(baseBones);
  const skinIndex = indexByName(skinBones);
  const baseFacing = facingOf(baseIndex);
  const skinFacing = facingOf(skinIndex);
  if (!driver || baseFacing === null || skinFacing === null) return null;
  // The driver turns the base's motion by the opposite angle, so the baked clips keep the skin's
  // own facing; rotating the root by this yaw then makes it face as the base does.
  const yaw = baseFacing - skinFacing;

  for (const [boneName, nodeName] of markers) {
    const skinBone = skinIndex.get(boneName);
    const baseBone = baseIndex.get(boneName);
    const rest = skinBone && rests.get(skinBone);
    if (!rest || !baseBone) continue;
    const marker = new Object3D();
    marker.name = nodeName;
    // Cancels the skin bone's rest rotation and the root's yaw, so that in the rest pose the
    // marker has the same world rotation as the base's bone. The base must still be at rest here.
    marker.quaternion
      .copy(rest.worldQuaternion)
      .invert()
      .multiply(new Quaternion().setFromAxisAngle(up, -yaw))
      .multiply(baseBone.getWorldQuaternion(new Quaternion()));
    // A lookup by name would find the bone before its child, the marker. The renaming has to
    // precede baking, because tracks address bones by name.
    if (skinBone.name === nodeName) skinBone.name = `skin_${nodeName}`;
    skinBone.add(marker);
  }

  const baked = clips.map((clip) => bakeClip(driver, clip, skinBones));
  driver.mixer.stopAllAction();
  driver.mixer.uncacheRoot(base);

  const root = new Group();
  root.add(skin);
  root.rotation.y = yaw;
  // Baking leaves the bones in the last sampled pose. The bounding boxes below depend on the
  // current bone matrices, so the rest pose and the world matrices are restored first.
  for (const [bone, { position, quaternion }] of rests) {
    bone.position.copy(position);
    bone.quaternion.copy(quaternion);
  }
  root.updateMatrixWorld(true);
  for (const mesh of meshes) mesh.computeBoundingBox();
  return { root, clips: baked };
}

function bakeClip(driver: RetargetDriver, clip: AnimationClip, bones: readonly Bone[]): AnimationClip {
  // A clip of 0.5 seconds gets 15 steps and 16 samples, the last exactly at its end. The minimum
  // of 1 avoids dividing by zero for an empty clip.
  const steps = Math.max(1, Math.ceil(clip.duration * samplesPerSecond));
  const times = Float32Array.from({ length: steps + 1 }, (_, step) => (clip.duration * step) / steps);
  const samples = bones.map((bone) => ({
    bone,
    positions: new Float32Array(times.length * 3),
    quaternions: new Float32Array(times.length * 4),
  }));

  driver.mixer.stopAllAction();
  const action = driver.mixer.clipAction(clip).play();
  for (const [step, time] of times.entries()) {
    // With the action paused and a step of 0, the mixer evaluates exactly this time; the final
    // sample is not wrapped round to the clip's start.
    action.time = time;
    action.paused = true;
    driver.update(0);
    for (const { bone, positions, quaternions } of samples) {
      bone.position.toArray(positions, step * 3);
      bone.quaternion.toArray(quaternions, step * 4);
    }
  }
  action.stop();

  const tracks = samples.flatMap(({ bone, positions, quaternions }) => [
    new VectorKeyframeTrack(`${bone.name}.position`, times, positions),
    new QuaternionKeyframeTrack(`${bone.name}.quaternion`, times, quaternions),
  ]);
  return new AnimationClip(clip.name, clip.duration, tracks, clip.blendMode);
}
