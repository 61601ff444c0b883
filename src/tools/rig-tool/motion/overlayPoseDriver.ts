import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { retargetBoneChain } from '#board-kit/rig/boneNames.ts';
import { mapBonesByName } from '#board-kit/rig/retargetDriver.ts';
import type { BoneNode, RestRecord } from '../state.ts';

/** The part of the body between a bone and its child. */
interface Segment {
  /** The driver's child bone. */
  sourceEnd: BoneNode;
  /** Length and direction of the overlay's segment, in the overlay bone's own axes. */
  length: number;
  localAxis: Vector3;
  /** Turns the x axis to `localAxis`. */
  axisMatrix: Matrix4;
  inverseAxis: Matrix4;
}

interface OverlayEntry {
  source: BoneNode;
  target: BoneNode;
  segment: Segment | null;
  /** From the driver bone's rotation to that of the overlay bone. */
  offset: Quaternion;
  restScale: Vector3;
}

const alongX = new Vector3(1, 0, 0);

const segmentEndOf = (name: string): string | undefined =>
  retargetBoneChain[name] ?? (name.endsWith(' clavicle') ? name.replace(/clavicle$/, 'upperarm') : undefined);

/**
 * Lays a skeleton over another one: returns a function that moves every overlay bone to the bone of the same name, and
 * stretches it so that the joints meet. The overlay must stand in its rest pose.
 */
export function createOverlayPoseDriver(
  driverBones: readonly BoneNode[],
  overlayBones: readonly BoneNode[],
  driverRests: ReadonlyMap<BoneNode, RestRecord>,
  nameOf: (bone: Object3D) => string,
): () => void {
  const sources = mapBonesByName(driverBones, nameOf);
  const targets = mapBonesByName(overlayBones, nameOf);
  const entries: OverlayEntry[] = [];
  for (const [name, target] of targets) {
    const source = sources.get(name);
    const rest = source && driverRests.get(source);
    if (!source || !rest) continue;
    const restPlace = new Vector3();
    const restRotation = new Quaternion();
    const restScale = new Vector3();
    target.updateWorldMatrix(true, false);
    target.matrixWorld.decompose(restPlace, restRotation, restScale);

    const end = segmentEndOf(name) ?? '';
    const sourceEnd = sources.get(end);
    const endRest = sourceEnd && driverRests.get(sourceEnd);
    const targetEnd = targets.get(end);
    let segment: Segment | null = null;
    if (sourceEnd && endRest && targetEnd) {
      const along = endRest.restWorldPos.clone().sub(rest.restWorldPos);
      const own = targetEnd.getWorldPosition(new Vector3()).sub(restPlace);
      const length = own.length();
      if (length > 1e-6 && along.lengthSq() > 1e-12) {
        own.divideScalar(length);
        const localAxis = own.clone().applyQuaternion(restRotation.clone().invert());
        const axisTurn = new Quaternion().setFromUnitVectors(alongX, localAxis);
        const axisMatrix = new Matrix4().makeRotationFromQuaternion(axisTurn);
        segment = { sourceEnd, length, localAxis, axisMatrix, inverseAxis: axisMatrix.clone().invert() };
        restRotation.premultiply(new Quaternion().setFromUnitVectors(own, along.normalize()));
      }
    }
    const offset = rest.restWorldQ.clone().normalize().invert().multiply(restRotation);
    entries.push({ source, target, segment, offset, restScale });
  }
  for (const { target } of entries) target.matrixAutoUpdate = false;

  const place = new Vector3();
  const rotation = new Quaternion();
  const along = new Vector3();
  const own = new Vector3();
  const swing = new Quaternion();
  const helper = new Matrix4();
  const unused = new Vector3();

  return () => {
    for (const { source, target, segment, offset, restScale } of entries) {
      source.matrixWorld.decompose(place, rotation, unused);
      rotation.multiply(offset);
      let stretch = 1;
      if (segment) {
        along.setFromMatrixPosition(segment.sourceEnd.matrixWorld).sub(place);
        const length = along.length();
        if (length > 1e-6) {
          stretch = length / segment.length;
          own.copy(segment.localAxis).applyQuaternion(rotation);
          rotation.premultiply(swing.setFromUnitVectors(own, along.divideScalar(length)));
        }
      }
      target.matrix.compose(place, rotation, restScale);
      if (segment && stretch !== 1) {
        target.matrix
          .multiply(segment.axisMatrix)
          .multiply(helper.makeScale(stretch, 1, 1))
          .multiply(segment.inverseAxis);
      }
      if (target.parent) {
        target.parent.updateWorldMatrix(true, false);
        target.matrix.premultiply(helper.copy(target.parent.matrixWorld).invert());
      }
      target.matrixWorldNeedsUpdate = true;
    }
  };
}
