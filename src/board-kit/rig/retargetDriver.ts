import { AnimationMixer, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { retargetBoneChain } from './boneNames.ts';

/** Rest pose of a bone of the target. */
export interface BoneRest {
  worldPosition: Vector3;
  worldQuaternion: Quaternion;
  position: Vector3;
}

export interface RetargetDriver {
  /** Plays clips on the source. */
  mixer: AnimationMixer;
  /** Advances the source by a time step in seconds and copies its pose to the target. */
  update: (seconds: number) => void;
}

interface BonePair {
  source: Object3D;
  sourceRestInverse: Quaternion;
  /** Rotation of the target bone when the source is in its rest pose. */
  restQuaternion: Quaternion;
}

interface ThighPair {
  source: Object3D;
  target: Object3D;
  sourceRest: Vector3;
  targetRest: Vector3;
  ratio: number;
}

const up = new Vector3(0, 1, 0);

const worldPositionOf = (bone: Object3D) => new Vector3().setFromMatrixPosition(bone.matrixWorld);

/**
 * Rotation around the vertical axis by the line from the right to the left side, in radians; null without such a line.
 */
function facingOf(left: Vector3 | undefined, right: Vector3 | undefined): number | null {
  if (!left || !right) return null;
  const x = right.x - left.x;
  const z = right.z - left.z;
  return x * x + z * z > 1e-10 ? Math.atan2(x, z) : null;
}

/** Bones by name; the first one of a name wins. */
export function mapBonesByName(
  bones: readonly Object3D[],
  nameOf: (bone: Object3D) => string,
): Map<string, Object3D> {
  const index = new Map<string, Object3D>();
  for (const bone of bones) {
    const name = nameOf(bone);
    if (!index.has(name)) index.set(name, bone);
  }
  return index;
}

/**
 * Returns a function that copies the source's current pose to the target, whose bones may have other rest orientations;
 * null when too few bones match. The source must stand in its rest pose, with current world matrices. Bones may be plain
 * nodes; parents come before their children.
 */
function createRotationRetarget(
  sourceBones: readonly Object3D[],
  targetBones: readonly Object3D[],
  rests: ReadonlyMap<Object3D, BoneRest>,
  nameOf: (bone: Object3D) => string,
): (() => void) | null {
  const sources = mapBonesByName(sourceBones, nameOf);
  const targets = mapBonesByName(targetBones, nameOf);
  const sourcePelvis = sources.get('pelvis');
  const targetPelvis = targets.get('pelvis');
  if (!sourcePelvis || !targetPelvis) return null;

  const sourcePlace = (name: string) => {
    const bone = sources.get(name);
    return bone && worldPositionOf(bone);
  };
  const targetPlace = (name: string) => {
    const bone = targets.get(name);
    return bone && rests.get(bone)?.worldPosition;
  };
  const facingBy = (place: typeof sourcePlace) =>
    facingOf(place('l thigh') ?? place('l upperarm'), place('r thigh') ?? place('r upperarm'));
  const sourceFacing = facingBy(sourcePlace);
  const targetFacing = facingBy(targetPlace);
  const yaw = sourceFacing === null || targetFacing === null ? 0 : targetFacing - sourceFacing;
  const turn = new Quaternion().setFromAxisAngle(up, yaw);
  const turnBack = turn.clone().invert();

  const pairs = new Map<Object3D, BonePair>();
  for (const [name, target] of targets) {
    const source = sources.get(name);
    const rest = rests.get(target);
    if (!source || !rest) continue;
    const restQuaternion = rest.worldQuaternion.clone();
    const childName = retargetBoneChain[name];
    const sourceChild = childName && sources.get(childName);
    const targetChild = childName && targets.get(childName);
    if (sourceChild && targetChild && sourceChild.parent === source && targetChild.parent === target) {
      const childRest = rests.get(targetChild);
      const along = childRest?.worldPosition.clone().sub(rest.worldPosition);
      const wanted = worldPositionOf(sourceChild).sub(worldPositionOf(source)).applyQuaternion(turn);
      if (along && along.lengthSq() > 1e-10 && wanted.lengthSq() > 1e-10) {
        restQuaternion.premultiply(
          new Quaternion().setFromUnitVectors(along.normalize(), wanted.normalize()),
        );
      }
    }
    const sourceRestInverse = source.getWorldQuaternion(new Quaternion()).invert();
    pairs.set(target, { source, sourceRestInverse, restQuaternion });
  }
  if (pairs.size < 4) return null;

  const sourcePelvisRest = worldPositionOf(sourcePelvis);
  const targetPelvisRest = rests.get(targetPelvis)?.worldPosition ?? worldPositionOf(targetPelvis);
  const sourceHeight = sourcePlace('head')?.distanceTo(sourcePelvisRest) ?? 0;
  const targetHeight = targetPlace('head')?.distanceTo(targetPelvisRest) ?? 0;
  const scale = sourceHeight > 1e-6 ? targetHeight / sourceHeight : 0;

  const thighs: ThighPair[] = [];
  for (const name of ['l thigh', 'r thigh']) {
    const source = sources.get(name);
    const target = targets.get(name);
    const rest = target && rests.get(target);
    if (!source || !target?.parent || !rest || source.parent !== sourcePelvis) continue;
    const sourceDistance = worldPositionOf(source).distanceTo(sourcePelvisRest);
    if (sourceDistance < 1e-6) continue;
    thighs.push({
      source,
      target,
      sourceRest: source.position.clone(),
      targetRest: rest.position.clone(),
      ratio: rest.worldPosition.distanceTo(targetPelvisRest) / sourceDistance,
    });
  }

  const parentQuaternion = new Quaternion();
  const place = new Vector3();
  const unused = new Vector3();
  const inverse = new Matrix4();

  /** Parents come before their children, so one pass updates all world matrices. */
  function placeBones() {
    for (const target of targetBones) {
      const { parent } = target;
      if (parent && !('isBone' in parent)) parent.updateWorldMatrix(true, false);
      if (parent && target === targetPelvis) {
        place.setFromMatrixPosition(sourcePelvis!.matrixWorld).sub(sourcePelvisRest);
        place.applyQuaternion(turn).multiplyScalar(scale).add(targetPelvisRest);
        target.position.copy(place).applyMatrix4(inverse.copy(parent.matrixWorld).invert());
      }
      const pair = pairs.get(target);
      if (pair) {
        pair.source.matrixWorld.decompose(unused, target.quaternion, unused);
        target.quaternion
          .multiply(pair.sourceRestInverse)
          .premultiply(turn)
          .multiply(turnBack)
          .multiply(pair.restQuaternion)
          .normalize();
        if (parent) {
          parent.matrixWorld.decompose(unused, parentQuaternion, unused);
          target.quaternion.premultiply(parentQuaternion.invert());
        }
      }
      target.updateWorldMatrix(false, false);
    }
  }

  function placeThighs() {
    for (const { source, target, sourceRest, targetRest, ratio } of thighs) {
      place.copy(source.position).sub(sourceRest);
      turnByMatrix(place, sourcePelvis!.matrixWorld).applyQuaternion(turn).multiplyScalar(ratio);
      turnByMatrix(place, inverse.copy(target.parent!.matrixWorld).invert());
      target.position.copy(targetRest).add(place);
    }
  }

  return () => {
    placeBones();
    placeThighs();
  };
}

/** Lets the target follow the clips that play on the source, which must stand in its rest pose. */
export function createRetargetDriver(
  sourceRoot: Object3D,
  ...bones: Parameters<typeof createRotationRetarget>
): RetargetDriver | null {
  sourceRoot.updateWorldMatrix(true, true);
  const retarget = createRotationRetarget(...bones);
  if (!retarget) return null;
  const mixer = new AnimationMixer(sourceRoot);
  return {
    mixer,
    update(seconds) {
      mixer.update(seconds);
      sourceRoot.updateMatrixWorld();
      retarget();
    },
  };
}

/** Applies rotation and scale without the translation. */
function turnByMatrix(vector: Vector3, { elements: m }: Matrix4): Vector3 {
  const { x, y, z } = vector;
  return vector.set(
    m[0]! * x + m[4]! * y + m[8]! * z,
    m[1]! * x + m[5]! * y + m[9]! * z,
    m[2]! * x + m[6]! * y + m[10]! * z,
  );
}
