/*
 * Matches the nodes of an unskinned model with the bones of a base skeleton and computes how to
 * move the model onto the base body. Each node is looked up by its compacted name, first in the
 * table and then directly among the skeleton's bones. The pairs found give the positions of arms,
 * head and pelvis in both bodies, from which one rotation, scale and shift is derived. The source
 * positions are then moved by it, so that both sets of positions can be compared.
 */
import { Matrix4, type Object3D, type SkinnedMesh, Vector3 } from 'three';
import { compactBoneName } from './boneNames.ts';

/**
 * Keys are compacted, so each lookup must compact its name too.
 */
const compactKeys = (names: Record<string, string>) =>
  new Map(Object.entries(names).map(([name, bone]) => [compactBoneName(name), bone]));

/** Base bones by node name of an unskinned model. */
const autoSkinBoneMap = compactKeys({
  pelvis: ' Pelvis',
  spine: ' Spine',
  spine1: 'chest',
  chest: 'chest',
  neck: ' Neck',
  head: 'head',
  'bip01 l clavicle': 'Bip01 L Clavicle',
  'l upperarm': ' L UpperArm',
  'l forearm': ' L ForeArm',
  'l hand': ' L Hand',
  'l finger': ' L Finger',
  'l finger01': ' L Finger',
  'bip01 r clavicle': 'Bip01 R Clavicle',
  'r upperarm': ' R UpperArm',
  'r forearm': ' R ForeArm',
  'r hand': 'hand_right',
  hand_right: 'hand_right',
  'r finger': ' R Finger',
  'r finger01': ' R Finger',
  'l thigh': ' L Thigh',
  'l calf': ' L Calf',
  'l foot': ' L Foot',
  'l toe0': ' L Toe0',
  'r thigh': ' R Thigh',
  'r calf': ' R Calf',
  'r foot': ' R Foot',
  'r toe0': ' R Toe0',
});

/** By base bone: the bone at its other end. */
export const autoSkinChildMap = compactKeys({
  ' Pelvis': ' Spine',
  ' Spine': 'chest',
  chest: ' Neck',
  ' Neck': 'head',
  'Bip01 L Clavicle': ' L UpperArm',
  ' L UpperArm': ' L ForeArm',
  ' L ForeArm': ' L Hand',
  ' L Hand': ' L Finger',
  'Bip01 R Clavicle': ' R UpperArm',
  ' R UpperArm': ' R ForeArm',
  ' R ForeArm': 'hand_right',
  hand_right: ' R Finger',
  ' L Thigh': ' L Calf',
  ' L Calf': ' L Foot',
  ' L Foot': ' L Toe0',
  ' R Thigh': ' R Calf',
  ' R Calf': ' R Foot',
  ' R Foot': ' R Toe0',
});

/**
 * These nodes, and those starting with "node", only bypass the table. They are still mapped if the
 * skeleton has a bone of the same name.
 */
const autoSkinIgnoredNodes = new Set(
  [
    '',
    'root',
    'frame_0',
    '__ped_display_orientation__',
    'sketchfab_model',
    'chair',
    'chair.fbx',
    'rootnode',
    'belly',
    'l breast',
    'r breast',
    'jaw',
    'l brow',
    'r brow',
  ].map(compactBoneName),
);

export interface MappedBone {
  /**
   * Name of the base bone, not of the skin's node.
   */
  name: string;
  /** Index in the base skeleton. */
  index: number;
  /** In the coordinates of the base model. */
  sourceHead: Vector3;
  /**
   * World position of the base bone.
   */
  targetHead: Vector3;
}

/** Transforms points of the skin to the position of the base body. */
type Alignment = (point: Vector3) => Vector3;

/** Axes of a body: to its left, up, forward. */
function bodyFrame(leftArm: Vector3, rightArm: Vector3, head: Vector3, pelvis: Vector3): Matrix4 {
  const left = leftArm.clone().sub(rightArm).normalize();
  // The line from pelvis to head need not be at a right angle to the shoulders; `up` is therefore
  // derived again from the other two axes. The matrix stays a pure rotation, whose transpose is
  // its inverse.
  const forward = left.clone().cross(head.clone().sub(pelvis).normalize()).normalize();
  const up = forward.clone().cross(left).normalize();
  return new Matrix4().makeBasis(left, up, forward);
}

/**
 * Null unless both upper arms, the head and the pelvis are mapped.
 */
function alignBodies(bones: readonly MappedBone[]): Alignment | null {
  const find = (name: string) => bones.find((bone) => compactBoneName(bone.name) === name);
  const left = find('lupperarm');
  const right = find('rupperarm');
  const head = find('head');
  const pelvis = find('pelvis');
  if (!left || !right || !head || !pelvis) return null;
  const turn = bodyFrame(left.targetHead, right.targetHead, head.targetHead, pelvis.targetHead).multiply(
    bodyFrame(left.sourceHead, right.sourceHead, head.sourceHead, pelvis.sourceHead).transpose(),
  );
  // A copy is needed: the caller later runs the alignment on the `sourceHead` vectors themselves,
  // and the pelvis is one of them.
  const origin = pelvis.sourceHead.clone();
  const height = head.sourceHead.distanceTo(origin);
  // A skin with 60 units from pelvis to head on a base with 0.6 is scaled by 0.01. If the two
  // points coincide, the size is kept.
  const scale = height > 1e-8 ? head.targetHead.distanceTo(pelvis.targetHead) / height : 1;
  // Changes the given point in place; the skin's pelvis lands exactly on that of the base.
  return (point) => point.sub(origin).applyMatrix4(turn).multiplyScalar(scale).add(pelvis.targetHead);
}

/** Finds the base bone for each node of the skin. */
export function mapSkinToBaseBones(
  { skeleton }: SkinnedMesh,
  skinRoot: Object3D,
): { bones: MappedBone[]; align: Alignment | null } {
  skinRoot.updateWorldMatrix(true, true);
  for (const bone of skeleton.bones) bone.updateWorldMatrix(true, false);
  const names = skeleton.bones.map(({ name }) => name);
  const compactNames = names.map(compactBoneName);
  // An exact name wins over a compacted one; -1 if neither exists.
  const placeOf = (name: string) => {
    const exact = names.indexOf(name);
    return exact < 0 ? compactNames.indexOf(compactBoneName(name)) : exact;
  };

  const bones = new Map<number, MappedBone>();
  skinRoot.traverse((node) => {
    const compact = compactBoneName(node.name);
    if (!compact) return;
    const isIgnored = autoSkinIgnoredNodes.has(compact) || compact.startsWith('node');
    const mappedName = isIgnored ? undefined : autoSkinBoneMap.get(compact);
    const mapped = mappedName ? placeOf(mappedName) : -1;
    const index = mapped < 0 ? placeOf(node.name) : mapped;
    const bone = skeleton.bones[index];
    // Parents are visited before their children and the first node keeps the bone: with both
    // `spine1` and `chest` in a model, only the one met first supplies the position.
    if (!bone || bones.has(index)) return;
    bones.set(index, {
      name: bone.name,
      index,
      sourceHead: node.getWorldPosition(new Vector3()),
      targetHead: bone.getWorldPosition(new Vector3()),
    });
  });
  const found = [...bones.values()];
  const align = alignBodies(found);
  // Without an alignment the source positions stay in the skin's own world coordinates.
  if (align) for (const { sourceHead } of found) align(sourceHead);
  return { bones: found, align };
}
