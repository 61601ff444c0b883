/*
 * Chooses the nodes that are treated as bones, in three attempts. Real bone objects win; without
 * them, the tree below the first node with the canonical name "pelvis" is taken; without a pelvis,
 * single nodes are picked by known name.
 */
import { Camera, Light, Mesh, type Object3D } from 'three';
import { listBones } from '#board-kit/rig/cloneModel.ts';
import { discoveryExtras, knownRigBones, normalizeRigBoneName } from '../skeleton/boneNames.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import type { BoneNode } from '../state.ts';

const canonicalNameOf = (node: Object3D) => normalizeRigBoneName(nodeNameOf(node));

function collectFrom(node: Object3D, bones: BoneNode[]) {
  // Returning here also skips everything below a mesh, camera or light.
  if (node instanceof Mesh || node instanceof Camera || node instanceof Light) return;
  // An extra is left out itself, but its children are still searched.
  if (!discoveryExtras.has(canonicalNameOf(node))) bones.push(node);
  for (const child of node.children) collectFrom(child, bones);
}

/** Parents before their children. Models without bone objects use the nodes that are named like bones. */
export function discoverBones(root: Object3D): BoneNode[] {
  const bones: BoneNode[] = listBones(root);
  if (bones.length > 0) return bones;

  const nodes: Object3D[] = [];
  root.traverse((node) => {
    if (!(node instanceof Mesh)) nodes.push(node);
  });
  const pelvis = nodes.find((node) => canonicalNameOf(node) === 'pelvis');
  if (pelvis) {
    collectFrom(pelvis, bones);
    return bones;
  }
  return nodes.filter((node) => {
    const name = canonicalNameOf(node);
    // The root stays out even when its own name matches a bone.
    return node !== root && knownRigBones.has(name) && !discoveryExtras.has(name);
  });
}
