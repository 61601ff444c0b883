/*
 * Draws the skeleton over the model as a sphere per joint and a pyramid from each bone's drawn
 * parent to the bone. Building creates the meshes once for a model and stores them in viewerState,
 * where bone picking finds the joints too. Updating then only moves, scales and recolours them,
 * and has to run again after the pose, the selection or the bone size changes. Root-like bones get
 * neither joint nor shape.
 */
import {
  ConeGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  Object3D,
  SphereGeometry,
  Vector3,
} from 'three';
import { controls } from '../page/controls.ts';
import { scene } from '../stage/stage.ts';
import { type BoneNode, viewerState } from '../state.ts';
import { findBoneByRole, isRootLikeBone } from './bones.ts';

const jointRadius = 0.018;
/**
 * Without a depth test the mesh drawn later covers the other, so the higher order keeps joints on
 * top of the bone shapes.
 */
const jointOrder = 1000;
const shapeOrder = 999;

/** A material that is drawn over the model. */
const seenThrough = (parameters: MeshBasicMaterialParameters) =>
  new MeshBasicMaterial({ transparent: true, depthTest: false, depthWrite: false, ...parameters });

/**
 * Has radius 1, so a joint's scale is its radius.
 */
const jointGeometry = new SphereGeometry(1, 12, 10);
const jointMaterial = seenThrough({ color: 0xe87d0d, opacity: 0.95 });
const selectedJointMaterial = seenThrough({ color: 0x4772b3 });

/** A pyramid from the origin to (0, 0, 1). */
const shapeGeometry = new ConeGeometry(1, 1, 4).translate(0, 0.5, 0).rotateX(Math.PI / 2);
const shapeMaterial = seenThrough({ color: 0x7ec8ff, opacity: 0.55, side: DoubleSide });
const edgeMaterial = seenThrough({ color: 0xffffff, opacity: 0.5, wireframe: true });

function makeShape(): Mesh {
  const shape = new Mesh(shapeGeometry, shapeMaterial);
  const edges = new Mesh(shapeGeometry, edgeMaterial);
  shape.renderOrder = shapeOrder;
  edges.renderOrder = shapeOrder;
  // As a child the wireframe takes over the place and scale of the shape. The render order is not
  // inherited, hence both are set.
  return shape.add(edges);
}

/** The bone at which the shape of a bone starts. */
function drawnParentOf(bone: BoneNode): BoneNode | null {
  const parentOf = (node: BoneNode) => viewerState.boneInfo.get(node)?.parentBone ?? null;
  let parent = parentOf(bone);
  // A thigh below the pelvis finds no drawn ancestor, so its shape starts at the spine. The spine
  // itself gets null there, as it cannot start at its own joint.
  while (parent && isRootLikeBone(parent)) parent = parentOf(parent);
  const spine = findBoneByRole('spine');
  return parent ?? (spine === bone ? null : spine);
}

/** Draws joints and bones of the new model. */
export function buildSkeletonOverlay() {
  const group = new Object3D();
  viewerState.jointMeshes = [];
  viewerState.boneShapes = [];
  for (const bone of viewerState.bones) {
    if (isRootLikeBone(bone)) continue;
    const joint = new Mesh(jointGeometry, jointMaterial);
    joint.renderOrder = jointOrder;
    viewerState.jointMeshes.push({ joint, bone });
    group.add(joint);
    const from = drawnParentOf(bone);
    // Such a bone keeps its joint, so it can still be picked.
    if (!from) continue;
    const shape = makeShape();
    viewerState.boneShapes.push({ shape, from, to: bone });
    group.add(shape);
  }
  viewerState.skeletonGroup = group;
  // The group stays untransformed directly in the scene, so world positions can be used as the
  // local positions of its meshes.
  scene.add(group);
  updateSkeletonOverlay();
}

/**
 * Reused for each shape to avoid a new vector per bone and update.
 */
const end = new Vector3();

/** Places joints and bones at the model's current pose. */
export function updateSkeletonOverlay() {
  const { skeletonGroup, jointMeshes, boneShapes, selectedBone } = viewerState;
  if (!skeletonGroup) return;
  const size = controls.boneSize.valueAsNumber * jointRadius;
  for (const { joint, bone } of jointMeshes) {
    // Reads the world matrix as it stands; after a change of pose the matrices must be updated
    // before this runs.
    joint.position.setFromMatrixPosition(bone.matrixWorld);
    joint.scale.setScalar(size);
    joint.material = bone === selectedBone ? selectedJointMaterial : jointMaterial;
  }
  for (const { shape, from, to } of boneShapes) {
    shape.position.setFromMatrixPosition(from.matrixWorld);
    const length = shape.position.distanceTo(end.setFromMatrixPosition(to.matrixWorld));
    // Bones at the same place give no direction to look in, and a length of 0 would flatten the
    // shape to a matrix without inverse.
    shape.visible = length > 1e-6;
    if (!shape.visible) continue;
    // For meshes lookAt turns the positive z axis to the target. The pyramid is 1 long on that
    // axis, so scaling z by the length puts its tip exactly on the joint.
    shape.lookAt(end);
    shape.scale.set(0.9 * size, 0.9 * size, length);
  }
}
