/*
 * Makes a copy of the numbered mesh, fits it to a character's rest pose and pairs it with a
 * function that lets it follow that character. The fit uses the pelvis, head and thighs, which are
 * found by names shared between both skeletons; without a pelvis or head it falls back to the
 * bounding box. `shownOverlay` holds the one overlay on stage, which the calling code sets and
 * `removeNumberedOverlay` clears.
 */
import { Box3, type Object3D, Vector3 } from 'three';
import { cloneModel, listSkinnedMeshes } from '#board-kit/rig/cloneModel.ts';
import { mapBonesByName } from '#board-kit/rig/retargetDriver.ts';
import { discoverBones } from '../loading/discoverBones.ts';
import { createOverlayPoseDriver } from '../motion/overlayPoseDriver.ts';
import { retargetBoneName } from '../skeleton/boneNames.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { type BoneNode, type RestRecord, viewerState } from '../state.ts';

/** A copy of the numbered mesh that follows a skeleton. */
interface NumberedOverlay {
  /** The character whose skeleton it follows. */
  driver: Object3D;
  root: Object3D;
  applyPose: () => void;
}

const up = new Vector3(0, 1, 0);

const nameOf = (bone: Object3D) => retargetBoneName(nodeNameOf(bone));

/**
 * Turns, scales and then moves `root` until its pelvis lies on that of the character's rest pose.
 * Returns false with `root` unchanged when either skeleton lacks a pelvis or head.
 */
function fitBySkeleton(
  root: Object3D,
  driverBones: readonly BoneNode[],
  overlayBones: readonly BoneNode[],
  rests: ReadonlyMap<BoneNode, RestRecord>,
): boolean {
  const sources = mapBonesByName(driverBones, nameOf);
  const targets = mapBonesByName(overlayBones, nameOf);
  const wanted = (name: string) => {
    const bone = sources.get(name);
    return bone && rests.get(bone)?.restWorldPos;
  };
  // Measures the live position at each call, so it includes the changes made to `root` so far.
  const current = (name: string) => targets.get(name)?.getWorldPosition(new Vector3());
  const pelvis = wanted('pelvis');
  const head = wanted('head');
  const ownPelvis = current('pelvis');
  const ownHead = current('head');
  if (!pelvis || !head || !ownPelvis || !ownHead) return false;

  const [left, right, ownLeft, ownRight] = [wanted, current].flatMap((place) => [
    place('l thigh'),
    place('r thigh'),
  ]);
  // The line from the left to the right thigh gives the heading. If it points to -x on the
  // character and to +z on the copy, the angles are -90 and 0 degrees, and the copy turns by -90.
  // Without all four thighs the heading stays as it is.
  if (left && right && ownLeft && ownRight) {
    const facing = Math.atan2(right.x - left.x, right.z - left.z);
    const ownFacing = Math.atan2(ownRight.x - ownLeft.x, ownRight.z - ownLeft.z);
    root.rotateOnWorldAxis(up, facing - ownFacing);
  }
  const ownLength = ownPelvis.distanceTo(ownHead);
  // A distance of 0.9 against 0.6 scales by 1.5. The `|| 1` keeps the size when the character's
  // pelvis and head coincide, as a scale of 0 would collapse the mesh.
  if (ownLength > 0) root.scale.multiplyScalar(pelvis.distanceTo(head) / ownLength || 1);
  // This comes last and measures the pelvis again, because turning and scaling about the root's
  // origin have moved it.
  root.position.add(pelvis).sub(current('pelvis')!);
  return true;
}

/**
 * Scales the copy to the model's height and puts the bottom center of its box at the origin. A box
 * without height counts as 1 high, which avoids a division by zero.
 */
function fitByBounds(root: Object3D) {
  const box = new Box3().setFromObject(root);
  const scale = viewerState.modelHeight / (box.max.y - box.min.y || 1);
  const floor = box.getCenter(new Vector3()).setY(box.min.y);
  root.scale.multiplyScalar(scale);
  // The offset is scaled as well: with the root at 0, a bottom center at (2, 1, 0) and a scale of
  // 0.5, the root goes to (-1, -0.5, 0).
  root.position.sub(floor).multiplyScalar(scale);
}

export function createNumberedOverlay(
  source: Object3D,
  driver: Object3D,
  driverBones: readonly BoneNode[],
  rests: ReadonlyMap<BoneNode, RestRecord>,
): NumberedOverlay {
  const root = cloneModel(source);
  root.updateWorldMatrix(true, true);
  const bones = discoverBones(root);
  if (!fitBySkeleton(root, driverBones, bones, rests)) fitByBounds(root);
  // The fit has changed `root`, so the world matrices of its bones are renewed before the pose
  // driver is created from them.
  root.updateWorldMatrix(true, true);
  return { driver, root, applyPose: createOverlayPoseDriver(driverBones, bones, rests, nameOf) };
}

/** The overlay on stage. */
export const shownOverlay: { current: NumberedOverlay | null } = { current: null };

export function removeNumberedOverlay() {
  const overlay = shownOverlay.current;
  if (!overlay) return;
  overlay.root.removeFromParent();
  // Frees the bone textures of the copy's skeletons; geometries and materials are left alone here.
  for (const { skeleton } of listSkinnedMeshes(overlay.root)) skeleton.dispose();
  shownOverlay.current = null;
}
