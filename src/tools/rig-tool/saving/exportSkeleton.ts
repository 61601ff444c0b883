import {
  AnimationClip,
  Bone,
  Group,
  type KeyframeTrack,
  Matrix4,
  Quaternion,
  QuaternionKeyframeTrack,
  Vector3,
  VectorKeyframeTrack,
} from 'three';
import { facialBones } from '../skeleton/boneNames.ts';
import { resetBonesToRest } from '../skeleton/bonePose.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';

const framesPerSecond = 30;

/** For canonical names: bones that the games' characters do without. */
const isExportExcludedBone = (name: string): boolean => /^root\s*\d*$/.test(name) || facialBones.has(name);

const exportBoneName = (bone: BoneNode): string =>
  nodeNameOf(bone).replace(/_/g, ' ').replace(/\s+/g, ' ').trim();

/** Copies the exported bones of the model from its current pose, which must be the rest pose. */
export function buildExportSkeleton() {
  const { bones: all, boneInfo } = viewerState;
  const model = viewerState.model!;
  const sources = all.filter((bone) => !isExportExcludedBone(boneInfo.get(bone)!.norm));
  if (sources.length === 0) throw new Error('این مدل جز ریشه استخوانی ندارد که به خروجی برود.');
  const indices = new Map(sources.map((bone, index) => [bone, index]));

  /** Index of the bone itself, or else of its nearest exported ancestor; -1 without one. */
  const indexFor = (bone: BoneNode | null): number => {
    let source = bone;
    while (source && !indices.has(source)) source = boneInfo.get(source)?.parentBone ?? null;
    return source ? indices.get(source)! : -1;
  };
  const parents = sources.map((bone) => indexFor(boneInfo.get(bone)!.parentBone));

  const local = new Matrix4();
  const localMatrixOf = (index: number) =>
    local
      .copy((sources[parents[index]!] ?? model).matrixWorld)
      .invert()
      .multiply(sources[index]!.matrixWorld);

  const rig = new Group();
  rig.name = 'rig';
  const bones = sources.map((source, index) => {
    const bone = new Bone();
    bone.name = exportBoneName(source);
    localMatrixOf(index).decompose(bone.position, bone.quaternion, bone.scale);
    return bone;
  });
  for (const [index, bone] of bones.entries()) (bones[parents[index]!] ?? rig).add(bone);

  /** Records a motion of the model as a clip of the new bones. */
  function sample(name: string, duration: number, pose: (seconds: number) => void): AnimationClip {
    const frames = Math.max(2, Math.round(duration * framesPerSecond) + 1);
    const times = Array.from({ length: frames }, (_, frame) => (frame / (frames - 1)) * duration);
    const rotations = bones.map(() => new Float32Array(frames * 4));
    const positions = new Float32Array(frames * 3);
    const position = new Vector3();
    const rotation = new Quaternion();
    const lastRotations = bones.map(() => new Quaternion());
    const scale = new Vector3();
    for (const [frame, time] of times.entries()) {
      resetBonesToRest();
      pose(time);
      model.updateMatrixWorld(true);
      for (const [index, last] of lastRotations.entries()) {
        localMatrixOf(index).decompose(position, rotation, scale);
        // q and -q are the same rotation, but players may interpolate between them the long way round.
        if (frame > 0 && rotation.dot(last) < 0) {
          rotation.set(-rotation.x, -rotation.y, -rotation.z, -rotation.w);
        }
        last.copy(rotation);
        rotation.toArray(rotations[index]!, frame * 4);
        if (index === 0) position.toArray(positions, frame * 3);
      }
    }
    const tracks: KeyframeTrack[] = bones.map(
      ({ uuid }, index) => new QuaternionKeyframeTrack(`${uuid}.quaternion`, times, rotations[index]!),
    );
    tracks.push(new VectorKeyframeTrack(`${bones[0]!.uuid}.position`, times, positions));
    return new AnimationClip(name, duration, tracks);
  }

  return { rig, bones, indexFor, sample };
}

export type ExportSkeleton = ReturnType<typeof buildExportSkeleton>;
